import { watch } from 'vue'
import type { OrderPayResult } from '@/api/checkout'
import { HTTP_REQUEST_URL } from '@/config/app'
import { KEYS } from '@/config/keys'
import { pageUrl, parseUrl } from '@/platform/address'
import { cache } from '@/platform/cache'
import { hideLoading, loading, modal, toast } from '@/platform/dialogs'
import { callPlugin, platform, plugin } from '@/platform/native'
import { inFront } from '@/platform/pages'
import { launchMiniProgram, type MiniProgram } from '@/platform/share'
import { requestPayment } from '@/platform/wallet'
import { token, uid } from '@/store/app'
import { globalData } from '@/store/global'
import { NSLog } from './deviceBridge'
import { paymentView } from './paymentView'

/**
 * Brings a buyer to the one outside channel that the server's reply names. What the channel itself says is never believed:
 * the buyer is asked whether he has paid, and then `check` asks the server.
 */
type Result = NonNullable<OrderPayResult['result']>
/** Hears whether the buyer has paid as far as he or his wallet knows. */
type Check = (saysPaid: boolean) => void

const filled = (value: unknown): value is string => typeof value === 'string' && value !== ''
const record = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** False when the reply names no channel: then its `status` says what became of the order. */
export function payUnion(result: Result = {}, check: Check = () => {}): boolean {
  for (const [matches, launch] of CHANNELS) {
    if (!matches(result)) continue
    launch(result, once(check))
    return true
  }
  return false
}

const once = (run: Check): Check => {
  let ran = false
  return (saysPaid) => {
    if (!ran) run(saysPaid)
    ran = true
  }
}

const PAUSE = 3000
const CHANNELS: [matches: (result: Result) => boolean, launch: (result: Result, check: Check) => void][] = [
  [
    (r) => filled(r.mp_payurl),
    (r, check) => {
      loading('正在支付')
      payInMiniProgram('epPay', { payUrl: r.mp_payurl }, askOnReturn(check), check)
    },
  ],
  [(r) => filled(r.payurl), payOnWebsite],
  [(r) => filled(r.payhtml), showForm],
  [
    (r) => filled(r.config) && r.paytype !== 'YeeWxApp',
    (r, check) => {
      askLater(check, 2000, '正在支付')
      requestPayment('alipay', r.config).catch((error) => {
        hideLoading()
        NSLog('支付错误', error)
      })
    },
  ],
  [
    (r) => record(r.args),
    async (r, check) => {
      hideLoading()
      const isPaid = await requestPayment('wxpay', r.args).then(
        () => true,
        () => false,
      )
      if (!isPaid) await modal({ content: '支付失败', showCancel: false })
      check(isPaid)
    },
  ],
  [
    (r) => filled(r.pay_ysf_tn),
    (r, check) => {
      askLater(check, PAUSE, '跳转中...')
      const tn = platform() === 'ios' ? JSON.stringify({ tn: r.pay_ysf_tn }) : r.pay_ysf_tn
      callPlugin(basic(), 'ysfPayByTn', { tn })
    },
  ],
  [
    (r) => record(r.alipay_mini_data),
    (r, check) => {
      const close = loading('跳转中...')
      requestPayment('alipay-mini', { tradeNO: r.alipay_mini_data!.trade_no })
        .finally(close)
        .then(
          () => check(true),
          () => refuse('支付失败，请重新下单', check),
        )
    },
  ],
  [
    (r) => record(r.pay_ylsw_ali),
    (r, check) => {
      askLater(check, PAUSE, '跳转中...')
      const appPayRequest = JSON.stringify(r.pay_ylsw_ali!.appPayRequest)
      callPlugin(basic(), 'ysfPayByWX', { appPayRequest, channel: 'ali_mini' })
    },
  ],
  [
    (r) => record(r.pay_ylsw_wx),
    (r, check) => {
      const stop = askLater(check, PAUSE, '正在支付')
      if (!HTTP_REQUEST_URL.includes('https')) return void toast('请使用https')
      const { recharge_type, order_type, order_id, request = `/api/order/payYlswWxMq/${order_id}` } = r.pay_ylsw_wx!
      const payData = {
        type: recharge_type ?? order_type,
        token: token.value,
        request_url: BRIDGE + request,
        uid: r.pay_ylsw_wx!.uid ?? uid.value ?? undefined,
      }
      payInMiniProgram('ylshPay', { payData }, stop, check)
    },
  ],
  [(r) => record(r.pay_hlb_wx), (r, check) => payWithToken('hlbpay', 'payHlbWxApplet', r.pay_hlb_wx!, check)],
  [(r) => record(r.pay_yee_wx), (r, check) => payWithToken('yeepay', 'payYeeWxApp', r.pay_yee_wx!, check)],
  [
    (r) => record(r.pay_hfb_wx),
    (r, check) => {
      const { timeStamp, nonceStr, package: order, signType, paySign } = r.pay_hfb_wx!
      if (![timeStamp, nonceStr, order, signType, paySign].every(Boolean))
        return void refuse('缺少必要参数，请重新下单', check)
      askLater(check, PAUSE, '支付中，请稍后')
      requestPayment('wxpay-mini', r.pay_hfb_wx).then(
        () => toast('支付成功', { icon: 'success', duration: 2000 }),
        () => {},
      )
    },
  ],
  [
    (r) => r.paytype === 'YeeWxApp' && record(r.config),
    (r, check) => {
      const stop = askLater(check, PAUSE, '正在支付')
      const { miniProgramOrgId, prePayTn } = r.config as Record<string, string>
      openMiniProgram({ id: miniProgramOrgId ?? '', path: prePayTn ?? '', type: 0 }, stop, check)
    },
  ],
]

const BRIDGE = import.meta.env.VITE_PAY_BRIDGE || ''
const basic = () => plugin(platform() === 'ios' ? 'TrackingUniPlugin-BasicFunctionModule' : 'BasicFunctionModule')
const refuse = (content: string, check: Check) =>
  modal({ title: '提示', content, showCancel: false }).then(() => check(false))

/** Both answers lead to the server's word. */
async function ask(check: Check) {
  hideLoading()
  check(await modal({ content: '是否支付完成' }))
}

/** Gives the step that ends the wait without a question. */
function askLater(check: Check, pause: number, text: string) {
  loading(text)
  const timer = setTimeout(() => void ask(check), pause)
  return () => clearTimeout(timer)
}

/** For channels that take the buyer out of the app for as long as he likes. Some never do, and then the mask must go. */
function askOnReturn(check: Check) {
  const end = () => {
    stop()
    clearTimeout(timer)
  }
  const back = () => {
    if (!inFront.value) return
    end()
    void ask(check)
  }
  const stop = watch(inFront, back)
  const timer = setTimeout(back, PAUSE)
  return end
}

/** Secure addresses, and this app's own server, where payments are played on one's own machine. */
export const isPayAddress = (address: string): boolean => {
  const url = parseUrl(address, location.href)
  if (!url) return false
  return url.protocol === 'https:' || (url.protocol === 'http:' && url.origin === new URL(HTTP_REQUEST_URL).origin)
}

function payOnWebsite({ payurl = '', referer, paytype, order_id }: Result, check: Check) {
  if (!isPayAddress(payurl)) return void refuse('支付地址有误，请重新下单', check)
  const shell = platform() === 'ios' ? basic() : undefined
  if (shell?.sxyAliLifePay) {
    askLater(check, 2000, '跳转中...')
    callPlugin(shell, 'sxyAliLifePay', { urlStr: payurl, ...(paytype !== 'YeeUnified' && { referer }) })
    return
  }
  // Opened empty and cut loose first, so that the checkout page never holds this window.
  const tab = window.open('', '_blank')
  if (!tab) {
    paymentView.value = { link: payurl, order_id, close: () => closeView(check) }
    return
  }
  tab.opener = null
  tab.location.href = new URL(payurl, location.href).href
  askLater(check, 2000, '跳转中...')
}

/** Seconds in which the form's page may send it; the order has run out by then. */
const FORM_LIFE = 3600

function showForm({ payhtml, order_id }: Result, check: Check) {
  hideLoading()
  cache.set(KEYS.PAY_FORM, payhtml, FORM_LIFE)
  paymentView.value = { form: payhtml, order_id, close: () => closeView(check) }
}

/** Closes the form or link, by the buyer or because the order is paid: who has been there may have paid. */
function closeView(check: Check) {
  paymentView.value = undefined
  check(true)
}

type Payload = Record<string, unknown>

/** The mini program sends the login back to the server; it travels to WeChat only, never into a browser's address. */
function payInMiniProgram(
  action: string,
  { payUrl, payData }: { payUrl?: string; payData?: Payload },
  stopWaiting: () => void,
  check: Check,
) {
  const query = payUrl ? `payUrl=${payUrl}` : `payData=${JSON.stringify(payData).replaceAll('=', '*')}`
  const path = `pages/directPay/directPay?action=${action}&${query}`
  const program = { id: globalData.minipro_initid, path, type: globalData.miniProgramType }
  void openMiniProgram(program, stopWaiting, check)
}

function payWithToken(action: string, endpoint: string, order: Payload, check: Check) {
  const stop = askLater(check, PAUSE, '正在支付')
  const request_url = `${HTTP_REQUEST_URL}/api/order/${endpoint}/${order.order_id}`
  payInMiniProgram(action, { payData: { ...order, token: token.value, request_url } }, stop, check)
}

/** Who could not go anywhere isn't asked whether he has paid; the server is. */
async function openMiniProgram(program: MiniProgram, stopWaiting: () => void, check: Check) {
  try {
    await launchMiniProgram(program)
  } catch {
    stopWaiting()
    hideLoading() // it would lie over the notice
    await modal({ content: '当前环境不支持微信操作!', showCancel: false })
    check(false)
  }
}

export const payFormPage = (form: string) => pageUrl('static/pay_html/index.html', { htmls: form })
