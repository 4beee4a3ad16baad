import { computed, ref } from 'vue'
import { queryOrderStatus } from '@/api/checkout'
import type { Id } from '@/api/endpoint'
import { givingUp } from '@/components/checkout/givingUp'
import { waitIfPaid } from '@/components/checkout/saysPaid'
import { useCheckout } from '@/components/checkout/useCheckout'
import { useCountdown } from '@/composables/useCountdown'
import { useDeed } from '@/composables/useDeed'
import { usePoll } from '@/composables/usePoll'
import { modal, whileLoading } from '@/platform/dialogs'
import { redirectPage, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { isOn } from '@/utils/values'
import { leaveToWarehouse } from '../leaving'
import { POSTAGE_STATUS, timeToPay } from './postageStatus'

type State = 'asking' | 'unknown' | 'paid' | 'unpaid' | 'closed'

/** What has become of a pickup's postage. An unpaid one can be paid again for a while; then its goods go back. */
export function usePickupResult() {
  const { orderid = '', truePayType = '' } = usePage().query
  const state = ref<State>('asking')
  const facts = ref({ time: '', number: '' })
  const { left, start, stop } = useCountdown(() => void load())
  let payment: Id = orderid
  let isCancelled = false

  const load = () => whileLoading(() => ask().catch(failed), '请稍等')
  function failed(error: unknown) {
    tellFailure(error)
    if (state.value === 'asking') state.value = 'unknown'
  }
  async function ask() {
    const { data } = await queryOrderStatus(orderid)
    const [first] = data.orderList
    const isPaid = isOn(first?.paid)
    const number = data.orderList.length > 1 ? data.group_order_sn : first?.order_sn
    facts.value = { time: (isPaid ? first?.pay_time : first?.create_time) ?? '', number: number ?? '' }
    payment = data.group_order_id ?? orderid // named only where there are several orders
    const rest = isCancelled ? 0 : timeToPay(data)
    state.value = isPaid ? 'paid' : rest > 0 ? 'unpaid' : 'closed'
    if (state.value === 'unpaid') start(rest)
    else stop()
  }
  void load()

  const checkout = useCheckout({
    records: 'pages/users/order_list/index',
    order: () => orderid,
    asks: POSTAGE_STATUS,
    paid: load,
    unpaid: load,
    closed: load,
  })
  /** A bank may report a payment after its buyer has come back; while he is there, the checkout asks. */
  const isOpen = () => ['unpaid', 'unknown'].includes(state.value) && checkout.state !== 'outside'
  usePoll(() => (isOpen() ? ask() : undefined), 5000)
  /** The goods are back in the warehouse at once, not only when the time is over. */
  const { run: giveUp } = useDeed({
    ...givingUp(POSTAGE_STATUS),
    mask: '请稍等',
    ends() {
      isCancelled = true
    },
    renew: load,
  })
  async function cancel() {
    const caution = waitIfPaid(orderid, payment)
    if (!caution || (await modal({ title: '提示', content: `${caution}是否取消此订单？` }))) await giveUp(payment)
  }

  const action = computed(() => {
    if (state.value === 'unpaid') return { title: '重新支付', run: () => checkout.pay(truePayType) }
    if (state.value !== 'paid') return { title: '返回', run: () => leaveToWarehouse() }
    return { title: '查看订单', run: () => redirectPage('pages/users/order_list/index', { status: -1 }) }
  })
  return { state, facts, left, action, cancel }
}
