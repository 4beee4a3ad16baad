import { computed, reactive, ref, watch } from 'vue'
import { type OrderPayResult, orderPay, unOrderCancel } from '@/api/checkout'
import type { Envelope, Id } from '@/api/endpoint'
import type { Answer } from '@/api/request'
import { useOnce } from '@/composables/useOnce'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { networkType } from '@/platform/network'
import { openPage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { payUnion } from '@/services/payment'
import { uid } from '@/store/app'
import { sameId } from '@/utils/values'
import { payAnswer } from './answers'
import { lateOrder, type OpenOrder, openOrders, underWay } from './openOrders'
import { leadOn } from './refusals'
import { keepSaysPaid, waitIfPaid } from './saysPaid'
import type { CheckoutSettings } from './settings'
import { type Order, useOrderWatch } from './useOrderWatch'

const REFUSALS = ['error', 'PAY_ERROR', 'ORDER_EXIST', 'EXTEND_ORDER']
const BALANCE = 'balance'
const SDKS = ['wechat', 'alipay'] // the server chooses their channel by itself
const UNSETTLED = ['outside', 'asking', 'unsure']

/**
 * Paying, from the tap on a channel to what follows. Only the server says "paid": whatever else happens, it is asked. One
 * payment runs at a time in the whole app, an order under way survives a reload, and a creation that was never answered
 * leads to the buyer's records, not to a second purchase. The page keeps its prices and choices:
 *
 *     const checkout = useCheckout({
 *       purchase: cart_id,
 *       records: 'pages/users/order_list/index',
 *       create: (pay_type) => orderCreateNoVerify.answer({ ...order.value, pay_type }),
 *       paid: ({ order_id }, open) => open('pages/order_details/index', { order_id }),
 *     })
 *
 *     <PayBar :checkout="checkout" :total="total" @press="checkout.choosesChannel = true" />
 *     <PayChannelSheet v-model:open="checkout.choosesChannel" :price="total" @pay="checkout.pay" />
 *
 * For an order that exists already, `order` takes the place of `purchase` and `create`.
 */
export function useCheckout<Note = unknown>(settings: CheckoutSettings<Note>) {
  const { records, recordsQuery, purchase = '', create, cancel: giveUp = unOrderCancel } = settings
  const { repay = (id: Id, type: string) => orderPay.answer(id, { type }) } = settings
  const watched = useOrderWatch(settings)
  const { state, left, confirm } = watched
  const choosesChannel = ref(false)
  watch(state, (now) => {
    if (!UNSETTLED.includes(now)) choosesChannel.value = false
  })

  const { busy, run: pay } = useOnce(async (channel: string) => {
    if (underWay.has(uid.value)) return void toast('上一笔支付正在确认，请稍候')
    if (networkType() === 'none') return void toast('网络异常，请检查网络')
    const current = watched.current()
    const given = settings.order?.()
    const isOther = given !== undefined && !sameId(given, current?.order_id)
    if (isOther) return payAgain({ order_id: given, note: settings.note?.() }, channel)
    if (current && UNSETTLED.includes(state.value)) return confirm(current, 1)
    if (current && (given !== undefined || state.value === 'waiting')) return payAgain(current, channel)
    const lost = openOrders.unanswered()
    if (lost) return tellLost(lost)
    if (lateOrder.find('') && !(await agrees('上一笔订单可能仍在提交，再次购买可能重复下单。是否继续？'))) return
    lateOrder.drop('')
    return order(channel)
  })

  async function send(task: () => Promise<Answer<OrderPayResult>>) {
    const buyer = uid.value
    underWay.add(buyer)
    try {
      return await whileLoading(() => payAnswer(task()), '订单支付中')
    } finally {
      underWay.delete(buyer)
    }
  }

  async function order(channel: string): Promise<void> {
    const note = settings.note?.()
    const entry: OpenOrder = { purchase, records, recordsQuery: recordsQuery?.(channel), note, ...settings.tells }
    const buyer = uid.value
    const forget = openOrders.keep(entry)
    const reply = await send(() => create!(channel))
    const isHere = uid.value === buyer
    if (reply && (isHere || reply.status !== 200)) forget()
    if (!isHere) return // whoever has the phone now isn't told; the buyer is sent to his records
    if (!reply) return tellLost(entry)
    if (reply.status === 200) return goOn(reply, { order_id: '', channel, note })
    if (await leadOn(reply, { records })) return
    const isSettled = await settings.refused?.(reply, channel)
    if (isSettled === 'again') return order(channel)
    if (!isSettled) void toast(reply.message || '请求失败，请稍后重试')
  }

  /** The question is over when the payment arrives meanwhile, or the time to pay has run out. */
  function agrees(content: string) {
    let stop = () => {}
    const until = new Promise((done) => {
      stop = watch(state, done)
    })
    return modal({ title: '提示', content, until }).finally(stop)
  }

  async function payAgain(known: Order, channel: string) {
    const caution = waitIfPaid(known.order_id, known.group_order_id)
    if (caution && !(await agrees(`${caution}是否再次支付？`))) return
    const type = SDKS.includes(channel) ? '' : channel
    const buyer = uid.value
    const reply = await send(() => repay(known.group_order_id ?? known.order_id, type))
    if (uid.value !== buyer) return
    if (!reply) return confirm({ ...known, channel })
    if (reply.status === 200) return goOn(reply, { ...known, channel })
    if (!(await leadOn(reply, { records }))) void toast(reply.message || '请求失败，请稍后重试')
    void watched.look(known) // refused perhaps because a payment has arrived
  }

  /**
   * Nobody here knows whether a request without an answer has bought something; the buyer's records do. Where it was another
   * purchase, what he is buying now waits beneath them.
   */
  async function tellLost(lost: OpenOrder) {
    const isOwn = lost.purchase === purchase
    const content = `${isOwn ? '网络异常，' : '上一笔'}订单可能已提交。为免重复购买，请先查看购买记录`
    if (!(await modal({ content, confirmText: '查看记录', cancelText: '关闭' }))) return
    openOrders.drop(lost.purchase)
    lateOrder.keep('', { ...lost, note: undefined })
    if (isOwn) settings.lost?.()
    const isOver = isOwn && !settings.lost
    await (isOver ? watched.open : openPage)(lost.records, lost.recordsQuery)
  }

  function goOn({ data: { status, result }, message }: Envelope<OrderPayResult>, sent: Order) {
    const order = { ...sent, order_id: result?.order_id ?? sent.order_id, channel: result?.paytype || sent.channel }
    if (REFUSALS.includes(status)) {
      void toast(message || '支付错误')
      void watched.look(order) // where there is an order, it waits for another try
    } else if (sent.channel === BALANCE && status !== BALANCE) watched.succeed(order, message)
    else {
      watched.launch(order)
      if (watched.isGone()) void tellLeft(order)
      else if (payUnion(result ?? {}, (saysPaid) => void back(order, saysPaid, sent.order_id))) return
      else if (status === 'success') watched.succeed(order, message)
      else void confirm(order)
    }
  }

  /** The order may have other numbers where he comes back to it: the one that was paid, and that of its group. */
  async function back(order: Order, saysPaid: boolean, given: Id) {
    if (saysPaid) keepSaysPaid(order.order_id, given)
    await confirm(order)
    if (saysPaid) keepSaysPaid(watched.current()?.group_order_id)
  }

  /** Who has left meanwhile isn't led to a payment channel. He hears of an order that holds his price and his shares. */
  async function tellLeft(order: Order) {
    await watched.look(order)
    if (state.value !== 'paid') void toast('订单已提交，尚未支付')
  }

  const { run: cancel } = useOnce(async () => {
    const current = watched.current()
    if (!current) return
    if (!(await agrees(`${waitIfPaid(current.order_id, current.group_order_id)}是否取消此订单？`))) return
    try {
      await whileLoading(() => giveUp(current.group_order_id ?? current.order_id))
      void watched.close('cancelled')
    } catch (error) {
      await watched.look(current, 'cancelled') // perhaps nothing but the reply got lost
      if (state.value === 'waiting') tellFailure(error)
    }
  })

  return reactive({
    state,
    /** There is an order, or there may be one: what it holds can't be changed any more. */
    isOrdered: computed(() => state.value !== 'choosing'),
    busy,
    left,
    /** For the sheet with the channels. */
    choosesChannel,
    pay,
    cancel,
    /** Asked at a tap on the address: an order goes where it was sent, also one that got no answer. */
    keepsAddress() {
      const isOrdered = state.value !== 'choosing' || openOrders.find(purchase) !== undefined
      if (isOrdered) void toast('订单提交后，收货地址不能修改')
      return isOrdered
    },
  })
}

export type Checkout = Pick<ReturnType<typeof useCheckout>, 'state' | 'left' | 'cancel'>
