/*
 * Offers the ways to pay an unpaid checkout, and the facts that go with its payment. Channels and
 * balance are fetched at each show and shared by all orders; the function returned then fits them
 * to one order by setting payStatus. Both that function and `payFacts` judge a checkout by its
 * first goods alone.
 */
import { ref } from 'vue'
import { getUserInfo } from '@/api/account'
import { getconfigPayChannel } from '@/api/checkout'
import type { Amount } from '@/api/endpoint'
import type { GroupOrderRecord } from '@/api/orders'
import type { PayChannel } from '@/api/shared'
import type { MallOrder } from '@/components/checkout/mallOrder'
import { onShow } from '@/platform/pages'
import { isLogin } from '@/store/app'
import { isOn } from '@/utils/values'

/**
 * Undefined when there is no order or no goods in it; the callers must bear that.
 */
const firstRow = ({ orderList }: GroupOrderRecord) => orderList?.[0]?.orderProduct?.[0]

/** A blind box that "talks" can't be paid with the balance. */
function takesBalance(order: GroupOrderRecord): boolean {
  const { is_manghe, manghe_rate } = firstRow(order)?.cart_info.product ?? {}
  // Both conditions are needed to rule the balance out, so a checkout without goods counts as
  // taking it.
  return !(isOn(is_manghe) && manghe_rate?.data?.manghe_label === 'talk')
}

/** The ways to pay an unpaid checkout, with the user's balance. */
export function usePayChannels() {
  const named = ref<PayChannel[]>([])
  const balance = ref<Amount>()
  onShow(async () => {
    if (!isLogin.value) return
    // Settled apart, so that one failure doesn't spoil the other's result; what failed keeps its
    // former value.
    const [channels, user] = await Promise.allSettled([getconfigPayChannel(), getUserInfo()])
    if (channels.status === 'fulfilled') named.value = channels.value.data
    if (user.status === 'fulfilled') balance.value = user.value.data.now_money
  })

  return (order: GroupOrderRecord): PayChannel[] =>
    named.value.map((channel) => {
      // Each order gets copies, or the payStatus of one would land in the shared channels.
      // 'storeItem' is off for every order.
      if (channel.value !== 'balance') return { ...channel, payStatus: channel.value === 'storeItem' ? 0 : 1 }
      return { ...channel, payStatus: takesBalance(order) ? 1 : 0, number: balance.value }
    })
}

/** What the payment tells of the checkout's first goods. */
export function payFacts(order: GroupOrderRecord): MallOrder {
  // What is paid is the whole group, hence its group_order_id in the place of order_id.
  const row = firstRow(order)
  const { product_type, store_name, product_id, is_manghe, erp_product_id } = row?.cart_info.product ?? {}
  return {
    order_id: order.group_order_id,
    product_type,
    product_name: store_name,
    product_id,
    product_num: row?.product_num,
    is_manghe,
    erp_product_id: erp_product_id === undefined ? undefined : String(erp_product_id),
  }
}
