/*
 * Starts one payment as soon as it is called and shows the outcome as a title. The query names the
 * action; askServer trades a login code for the payment fields, and pay checks them and passes
 * them to the host. A refusal, a missing answer or an exception all end in the failed state, and
 * nothing is tried again.
 */
import { computed, ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { HTTP_REQUEST_URL, TRUSTED_HOSTS } from '@/config/app'
import { parseUrl } from '@/platform/address'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { http } from '@/platform/http'
import { platform } from '@/platform/native'
import { baseDecode } from '@/utils/text'
import { parseJson } from '@/utils/values'

/** What the page needs of the mini program around it. Elsewhere there is none, and every payment fails. */
export interface MiniProgram {
  login: () => Promise<string>
  requestPayment: (payment: PaymentRequest) => Promise<void>
}

interface PaymentRequest {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

interface Payload {
  type?: string
  order_type?: string
  uid?: Id
  token?: string
  request_url?: string
}

type Path = string[]
/**
 * For each action: where the payment fields lie in the reply, which field of the payload is sent
 * as type, and the text shown while waiting.
 */
const ACTIONS: Record<string, { path: Path; type: (payload: Payload) => unknown; text: string }> = {
  ylshPay: { path: ['data', 'result', 'pay_ylsw_wx', 'miniPayRequest'], type: ({ type }) => type, text: '登录中' },
  hlbpay: {
    path: ['data', 'result', 'pay_hlb_wx', 'rt10_payInfo'],
    type: ({ order_type }) => order_type,
    text: '请稍后',
  },
  yeepay: { path: ['data', 'result', 'payurl'], type: ({ order_type }) => order_type, text: '请稍后' },
}
const FIELDS = ['timeStamp', 'nonceStr', 'package', 'signType', 'paySign'] as const
/**
 * Unset addresses are dropped first, because new URL would throw on them while the module loads. A
 * host includes its port, so another port doesn't match.
 */
const HOSTS = [HTTP_REQUEST_URL, import.meta.env.VITE_PAY_BRIDGE]
  .filter(Boolean)
  .map((address) => new URL(address).host)
  .concat(TRUSTED_HOSTS)

/** The login code opens the buyer's wallet: it goes to the servers that the build names only. */
function isOperator(address: string): boolean {
  const url = parseUrl(address)
  // The host must match exactly. Anything but https is accepted only where the address begins with
  // the configured request URL.
  return (
    url !== undefined && HOSTS.includes(url.host) && (url.protocol === 'https:' || address.startsWith(HTTP_REQUEST_URL))
  )
}

/** Completes a payment inside the operator's mini program: 0 under way, 1 paid, 2 failed. */
export function useMiniProgramPay(query: Record<string, string>, host?: MiniProgram) {
  const payState = ref<0 | 1 | 2>(0)
  const title = computed(() => ['立即支付完成订单', '支付成功', '支付失败'][payState.value])
  // Returns undefined, so that askServer can show a message and answer with no payment in one
  // statement.
  const refuse = (content: string) => void modal({ title: '提示', content, showCancel: false })

  async function askServer(login: MiniProgram['login']): Promise<unknown> {
    if (query.action === 'epPay') {
      const address = decodeURIComponent(baseDecode(query.payUrl ?? ''))
      if (!address) return refuse('缺少必要参数')
      if (!isOperator(address)) return undefined
      // The code is fetched only after the address has passed, and is encoded because it travels
      // in the query string.
      const code = encodeURIComponent(await login())
      const headers = { 'Content-Type': 'application/json;charset=utf-8' }
      const reply = await http({ method: 'GET', url: `${address}?miniPayCode=${code}`, headers })
      return reply.body
    }
    // The action is certain to exist here: pay has turned down unknown names before.
    const action = ACTIONS[query.action ?? '']!
    // Stars stand for equals signs in payData, so a token written ab** is read as ab==. A real
    // star can't get through.
    const payload = parseJson<Payload>((query.payData ?? '').replaceAll('*', '='))
    if (!payload) return refuse('缺少必要参数')
    if (!payload.request_url || !isOperator(payload.request_url)) return undefined
    const uid = query.action === 'ylshPay' && payload.uid ? { uid: payload.uid } : {}
    const { body } = await http({
      method: 'POST',
      url: payload.request_url,
      headers: { 'x-token': payload.token ?? '', 'X-Platform': platform() },
      data: { code: await login(), type: action.type(payload), ...uid },
    })
    // Walks down the reply key by key; a missing step gives undefined instead of throwing, and pay
    // takes that for a failure.
    return action.path.reduce<unknown>((part, key) => (part as Record<string, unknown> | undefined)?.[key], body)
  }

  async function pay(): Promise<boolean> {
    // hasOwn keeps inherited names such as toString from passing for an action.
    const isKnown = query.action === 'epPay' || Object.hasOwn(ACTIONS, query.action ?? '')
    if (!isKnown) refuse('不支持的支付方式')
    // Without a mini program around the page a known action fails too, but without a message.
    if (!isKnown || !host) return false
    const text = ACTIONS[query.action ?? '']?.text ?? '登录中'
    const payment = (await whileLoading(async () => askServer(host.login), text)) as Partial<PaymentRequest> | undefined
    if (!payment) return false
    // An empty string counts as missing, so the host is called only with all five fields filled.
    if (!FIELDS.every((field) => payment[field])) {
      refuse('缺少必要参数，请重新下单')
      return false
    }
    // If the host rejects, the exception skips the success message and reaches the catch below.
    await whileLoading(() => host.requestPayment(payment as PaymentRequest), '支付中，请稍后')
    void toast('支付成功', { icon: 'success', duration: 2000 })
    return true
  }

  // catch stands before then, so a rejection becomes false and still sets the state; until that
  // moment the title asks for payment.
  void pay()
    .catch(() => false)
    .then((isPaid) => {
      payState.value = isPaid ? 1 : 2
    })
  return { title }
}
