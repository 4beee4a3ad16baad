import { computed, onScopeDispose, reactive, ref } from 'vue'
import type { Envelope, Id } from '@/api/endpoint'
import { type OrderPayResult, orderPay, unOrderCancel } from '@/api/order'
import { useCountdown } from '@/composables/useCountdown'
import { useOnce } from '@/composables/useOnce'
import type { Query } from '@/platform/address'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { networkType } from '@/platform/network'
import { onShow, openPage, redirectPage, topPage, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { payUnion } from '@/services/payment'
import { paymentView } from '@/services/paymentView'
import { sameId } from '@/utils/values'
import { answerTo } from './answers'
import { type Asking, inquire, ORDER_STATUS, type OrderWord } from './asking'
import { type OpenOrder, openOrders } from './openOrders'
import { leadOn } from './refusals'

/**
 * Paying, from the tap on a channel to what follows. Only the server says "paid": whatever else happens, it is asked. One
 * payment runs at a time in the whole app, an order under way survives a reload, and a creation that was never answered
 * leads to the buyer's records, not to a second purchase. The page keeps its prices and choices:
 *
 *     const checkout = useCheckout({
 *       purchase: cart_id,
 *       records: 'pages/users/order_list/index',
 *       create: (pay_type) => orderCreateNoVerify({ ...order.value, pay_type }),
 *       paid: ({ order_id }) => ['pages/order_details/index', { order_id }],
 *     })
 *
 *     <PayBar :checkout="checkout" :total="total" @press="checkout.choosesChannel = true" />
 *     <PayChannelSheet v-model:open="checkout.choosesChannel" :price="total" @pay="checkout.pay" />
 *
 * For an order that exists already, `order` takes the place of `purchase` and `create`.
 */
export interface CheckoutSettings<Note> {
  /** Where the buyer finds his orders. */
  records: string
  /** What is bought, such as the cart's id: an open order of it is found again after a reload. */
  purchase?: string
  create?: (channel: string) => Promise<Envelope<OrderPayResult>>
  /** An order that exists already. */
  order?: () => Id | undefined
  repay?: (order_id: Id, channel: string) => Promise<Envelope<OrderPayResult>>
  cancel?: (order_id: Id) => Promise<unknown>
  asks?: Asking
  /** Kept with the order, for `paid` after a reload. */
  note?: () => Note
  /** Tells where the buyer is led; a page can also see to it by itself. */
  paid: (order: PaidOrder<Note>) => Next | Promise<Next>
  /** The server knows of no payment; it may still arrive. */
  unpaid?: (order: PaidOrder<Note>) => Next
  /** The time to pay is over, or the buyer has cancelled. */
  closed?: (why: 'expired' | 'cancelled') => unknown
  /** Deals with a refusal for which there is no known way on; false leaves the buyer with the message alone. */
  refused?: (reply: Envelope, channel: string) => boolean | Promise<boolean>
}

export interface PaidOrder<Note> {
  order_id: Id
  /** Undefined when the order was found again. */
  channel?: string
  note?: Note
}

type Next = readonly [route: string, query?: Query] | undefined

/**
 * `choosing`: nothing is ordered. `outside`: the buyer is at a payment channel. `waiting`: there is an unpaid order, to be
 * paid or cancelled. `unsure`: there is an order, and nobody has told yet what became of it.
 */
export type CheckoutState = 'choosing' | 'outside' | 'asking' | 'waiting' | 'unsure' | 'paid'

interface Order extends Partial<OrderWord> {
  order_id: Id
  channel?: string
  note?: unknown
}

const REFUSALS = ['error', 'PAY_ERROR', 'ORDER_EXIST', 'EXTEND_ORDER']
const BALANCE = 'balance'
const SDKS = ['wechat', 'alipay'] // the server chooses their channel by itself
const FIRST_LOOK = 5000
const UNSETTLED = ['outside', 'asking', 'unsure']

let isUnanswered = false // a payment was sent, by whatever page

export function useCheckout<Note = unknown>(settings: CheckoutSettings<Note>) {
  const { records, purchase, create, asks = ORDER_STATUS, cancel: give = unOrderCancel } = settings
  const { repay = (id: Id, type: string) => orderPay(id, { type: SDKS.includes(type) ? '' : type }) } = settings
  const page = usePage()
  const state = ref<CheckoutState>('choosing')
  const choosesChannel = ref(false)
  let current: Order | undefined
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let nextLook = FIRST_LOOK
  const { left, start, stop } = useCountdown(() => void expired())

  // --- The press ---

  const { busy, run: pay } = useOnce(async (channel: string) => {
    if (isUnanswered) return void toast('上一笔支付正在确认，请稍候')
    if (networkType() === 'none') return void toast('网络异常，请检查网络')
    const existing = settings.order?.()
    const known =
      existing === undefined || sameId(existing, current?.order_id)
        ? current
        : { order_id: existing, note: settings.note?.() }
    if (known && known === current && UNSETTLED.includes(state.value)) return confirm(known, 1)
    if (known && (existing !== undefined || state.value === 'waiting')) return payAgain(known, channel)
    const lost = openOrders.unanswered()
    return lost ? tellLost(lost) : order(channel)
  })

  const send = async (task: () => Promise<Envelope<OrderPayResult>>) => {
    isUnanswered = true
    try {
      return await whileLoading(() => answerTo(task), '订单支付中')
    } finally {
      isUnanswered = false
    }
  }

  async function order(channel: string) {
    const entry: OpenOrder = { purchase: purchase ?? '', records, note: settings.note?.(), time: Date.now() }
    openOrders.keep(entry)
    const reply = await send(() => create!(channel))
    if (!reply) return tellLost(entry)
    openOrders.drop(entry.purchase)
    if (reply.status === 200)
      return goOn(reply, { order_id: reply.data.result?.order_id ?? '', channel, note: entry.note })
    if ((await leadOn(reply, { records })) || (await settings.refused?.(reply, channel))) return
    void toast(reply.message || '请求失败，请稍后重试')
  }

  async function payAgain(known: Order, channel: string) {
    const reply = await send(() => repay(known.group_order_id ?? known.order_id, channel))
    if (!reply) return confirm({ ...known, channel })
    if (reply.status === 200) {
      return goOn(reply, { ...known, order_id: reply.data.result?.order_id ?? known.order_id, channel })
    }
    if (!(await leadOn(reply, { records }))) void toast(reply.message || '请求失败，请稍后重试')
    void look(known) // refused perhaps because a payment has arrived
  }

  /** Nobody here knows whether a request without an answer has bought something; the buyer's records do. */
  async function tellLost(lost: OpenOrder) {
    const content = '网络异常，订单可能已提交。为免重复购买，请先查看购买记录'
    if (!(await modal({ content, confirmText: '查看记录', cancelText: '关闭' }))) return
    openOrders.drop(lost.purchase)
    await lead([lost.records])
  }

  // --- At the channel ---

  function goOn({ data, message }: Envelope<OrderPayResult>, order: Order) {
    const { status, result } = data
    if (REFUSALS.includes(status)) {
      void toast(message || '支付错误')
      if (order.order_id) void look(order) // it waits for another try
      return
    }
    if (order.channel === BALANCE && status !== BALANCE) return succeed(order, message)
    if (isGone) return // the order waits in the buyer's records
    remember(order)
    state.value = 'outside'
    if (payUnion(result ?? {}, () => void confirm(order))) return
    if (status === 'success') succeed(order, message)
    else void confirm(order)
  }

  function remember(order: Order) {
    current = order
    const { order_id, note } = order
    if (purchase && order_id) openOrders.keep({ purchase, order_id, records, note, time: Date.now() })
  }

  // --- The server's word ---

  async function confirm(order: Order, times = asks.times): Promise<void> {
    if (isGone) return look(order)
    const word = await ask(order, { ...asks, times })
    if (!word) return
    if (word.isPaid) return succeed(order, word.message)
    if (isGone) return
    if (!settings.unpaid) void toast('支付失败')
    choosesChannel.value = false
    nextLook = FIRST_LOOK
    wait(order, word)
    void lead(settings.unpaid?.(told(order)))
  }

  async function ask(order: Order, asking: Asking) {
    current = order
    state.value = 'asking'
    const word = await inquire(asking, order.order_id, () => isGone)
    if (!word) state.value = 'unsure'
    return word
  }

  /** There is an order that isn't paid. Its time is the server's, whatever the phone's clock says. */
  function wait(order: Order, { group_order_id, left: seconds }: OrderWord) {
    current = { ...order, group_order_id: group_order_id ?? order.group_order_id }
    stop()
    if (seconds !== undefined && seconds <= 0) {
      state.value = 'choosing'
      openOrders.drop(purchase)
      return
    }
    state.value = 'waiting'
    if (seconds) start(seconds)
    lookLater()
  }

  /** Asks without a word to the buyer: a payment can arrive after he has said that he hasn't paid. */
  async function look(order = current): Promise<void> {
    if (!order?.order_id) return
    const word = await asks.ask(order.order_id).catch(() => undefined)
    if (word?.isPaid) return succeed(order, word.message)
    if (isGone || ['outside', 'asking', 'paid'].includes(state.value)) return
    const isWaiting = state.value === 'waiting'
    if (!word) return void (isWaiting && lookLater())
    if (isWaiting && word.left !== undefined && word.left <= 0) void end()
    else wait(order, word)
  }

  function lookLater() {
    clearTimeout(timer)
    timer = setTimeout(() => state.value === 'waiting' && topPage.value === page && void look(), nextLook)
    nextLook *= 2 // the longer it takes, the less likely it comes
  }

  async function expired() {
    if (topPage.value !== page || !current) return // asked when the page is in sight again
    const order = current
    const word = await ask(order, { ...asks, times: 1, pause: 0 })
    if (word?.isPaid) succeed(order, word.message)
    else if (word?.left) wait(order, word)
    else if (word) void end()
  }

  async function end(why: 'expired' | 'cancelled' = 'expired') {
    stop()
    state.value = 'choosing'
    current = undefined
    openOrders.drop(purchase)
    await settings.closed?.(why)
  }

  const { run: cancel } = useOnce(async () => {
    if (!current || !(await modal({ title: '提示', content: '是否取消此订单？' }))) return
    const { order_id, group_order_id = order_id } = current
    try {
      await whileLoading(() => give(group_order_id))
      void end('cancelled')
    } catch (error) {
      tellFailure(error)
      void look()
    }
  })

  const done = new Set<Id>()
  const told = ({ order_id, channel, note }: Order) => ({ order_id, channel, note: note as Note | undefined })
  function succeed(order: Order, message?: string) {
    const { order_id } = order
    if (order_id && done.has(order_id)) return
    done.add(order_id)
    stop()
    state.value = 'paid'
    choosesChannel.value = false
    openOrders.drop(purchase)
    paymentView.value = undefined
    void toast(message && message !== 'success' ? message : '购买成功！')
    void lead(settings.paid(told(order)))
  }

  // --- Coming and going ---

  /** In this page's place, or on top of what a buyer who has left meanwhile is looking at. */
  async function lead(to?: Next | Promise<Next>) {
    const next = await to
    if (next) await (topPage.value === page ? redirectPage : openPage)(...next)
  }

  const found = openOrders.find(purchase)
  if (found?.order_id !== undefined) {
    current = { order_id: found.order_id, note: found.note }
    state.value = 'unsure'
    void look()
  }

  onShow(() => {
    if (state.value === 'waiting') void look()
  })

  onScopeDispose(() => {
    isGone = true
    clearTimeout(timer)
  })

  return reactive({
    state,
    /** There is an order, or there may be one: what it holds can't be changed any more. */
    isOrdered: computed(() => state.value !== 'choosing'),
    busy,
    /** Seconds until an unpaid order is closed. */
    left,
    /** For the sheet with the channels. */
    choosesChannel,
    pay,
    cancel,
  })
}

export type Checkout = Pick<ReturnType<typeof useCheckout>, 'state' | 'left' | 'cancel'>
