import { onScopeDispose, ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { useCountdown } from '@/composables/useCountdown'
import { toast } from '@/platform/dialogs'
import { onShow, openPage, redirectPage, topPage, usePage } from '@/platform/pages'
import { paymentView } from '@/services/paymentView'
import { sameId } from '@/utils/values'
import { type Asking, inquire, ORDER_STATUS, type OrderWord } from './asking'
import { openOrders } from './openOrders'
import type { CheckoutSettings, CheckoutState, Closing, Open } from './settings'

export interface Order {
  order_id: Id
  /** What pays and cancels it, once the server has named it. */
  group_order_id?: Id
  channel?: string
  note?: unknown
}

const FIRST_LOOK = 5000

/** What is known of a page's order, from the moment it exists until it is paid or closed. Only the server's word counts. */
export function useOrderWatch<Note>(settings: CheckoutSettings<Note>) {
  const { records, purchase, asks = ORDER_STATUS } = settings
  const page = usePage()
  const state = ref<CheckoutState>('choosing')
  const { left, start, stop } = useCountdown(() => void expired())
  const done = new Set<Id>()
  let current: Order | undefined
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let nextLook = FIRST_LOOK

  /** The buyer goes to a payment channel. */
  function launch(order: Order) {
    current = order
    state.value = 'outside'
    const { order_id, note } = order
    if (purchase && order_id) openOrders.keep({ purchase, order_id, records, note })
  }

  async function confirm(order: Order, times = asks.times): Promise<void> {
    if (isGone) return look(order)
    const word = await ask(order, { ...asks, times })
    if (!word || word.isPaid || isGone) return
    nextLook = FIRST_LOOK
    wait(order, word)
    if (settings.unpaid) void settings.unpaid(told(order), open)
    else void toast('支付失败')
  }

  async function ask(order: Order, asking: Asking) {
    current = order
    state.value = 'asking'
    const word = await inquire(asking, order.order_id, () => isGone)
    if (!word) state.value = 'unsure'
    if (word?.isPaid) succeed(order, word.message)
    return word
  }

  /** There is an order that isn't paid. Its time is the server's, whatever the phone's clock says. */
  function wait(order: Order, word: OrderWord, why: Closing = 'expired') {
    const { group_order_id = order.group_order_id, left: seconds } = word
    const isOver = seconds !== undefined && seconds <= 0
    if (isOver && order.group_order_id !== undefined) return void close(why)
    stop()
    current = { ...order, group_order_id }
    state.value = isOver ? 'choosing' : 'waiting'
    if (isOver) return openOrders.drop(purchase)
    if (seconds) start(seconds)
    lookLater()
  }

  /** Asks without a word to the buyer: a payment can arrive after he has said that he hasn't paid. */
  async function look(order = current, why?: Closing): Promise<void> {
    const before = current
    if (!order?.order_id) return
    const word = await asks.ask(order.order_id).catch(() => undefined)
    if (word?.isPaid) return succeed(order, word.message)
    if (isGone || current !== before || ['outside', 'asking', 'paid'].includes(state.value)) return
    if (word) wait(order, word, why)
    else if (state.value === 'waiting') lookLater()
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
    if (word && !word.isPaid && !isGone) wait(order, word)
  }

  async function close(why: Closing) {
    stop()
    state.value = 'choosing'
    current = undefined
    openOrders.drop(purchase)
    await settings.closed?.(why)
  }

  const told = ({ order_id, channel, note }: Order) => ({ order_id, channel, note: note as Note | undefined })

  function succeed(order: Order, message?: string) {
    const { order_id } = order
    if (order_id && done.has(order_id)) return
    done.add(order_id)
    stop()
    state.value = 'paid'
    openOrders.drop(purchase)
    if (sameId(paymentView.value?.order_id ?? order_id, order_id)) paymentView.value = undefined
    void toast(message && message !== 'success' ? message : '购买成功！')
    void settings.paid(told(order), open)
  }

  const open: Open = (...to) => (topPage.value === page ? redirectPage : openPage)(...to)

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

  return {
    state,
    /** Seconds until an unpaid order is closed. */
    left,
    current: () => current,
    isGone: () => isGone,
    launch,
    confirm,
    look,
    succeed,
    close,
    open,
  }
}
