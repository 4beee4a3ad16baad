import { computed, ref, shallowRef } from 'vue'
import { changeCartNum, type OrderCheck, type OrderCheckGroup, orderConfirm } from '@/api/checkout'
import type { Amount, Id } from '@/api/endpoint'
import { withCoupon } from '@/components/checkout/prices'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { hasNoReply } from '@/platform/http'
import { useLeave } from '@/platform/pages'
import { newestOnly } from '@/utils/newest'
import { readOrders } from '@/utils/orderCodes'
import { failureText, isOn, sameId } from '@/utils/values'
import { ratesOf, totalOf, withoutExpired } from './amounts'
import { useAddress } from './useAddress'

const CARD_BAG_LIMIT = 20
/** What the buyer has chosen for one merchant's part; it outlives a new price. */
interface Pick {
  coupon?: { id?: Id }
  isTake?: 0 | 1
}

/** What is bought and what it costs, as the server reckons it and the buyer's choices change it. */
export function usePurchase(query: Record<string, string>) {
  const { cartId = '', product_key = 'no', is_manghe, card_bag_product_id } = query
  const mode: 'mall' | 'pickup' | 'box' = isOn(is_manghe) ? 'box' : query.payType === 'storeItem' ? 'pickup' : 'mall'
  const cart_id = cartId.split(',')
  const leave = useLeave()

  const check = shallowRef<OrderCheck>()
  const groups = shallowRef<OrderCheckGroup[]>([])
  const isChecking = ref(false)
  /** A change didn't reach the server: nobody knows the price now. */
  const isStale = ref(false)
  const picks = new Map<string, Pick>()
  const begin = newestOnly()

  const delivery = useAddress(query, confirm)
  const first = computed(() => groups.value[0]?.list[0])
  const total = computed(() => (check.value && !isStale.value ? totalOf(check.value, groups.value) : undefined))
  /** Of goods that are the buyer's own only the postage is paid. */
  const isPostageOnly = product_key !== 'no'
  const rates = computed(() => groups.value.reduce((text, { list }) => (list[0] ? ratesOf(list[0]) : '') || text, ''))

  function picked(group: OrderCheckGroup): OrderCheckGroup {
    const { coupon, isTake = 0 } = picks.get(String(group.mer_id)) ?? {}
    const isThere = ({ id }: { id?: Id }) =>
      id === undefined || group.coupon?.some((row) => sameId(row.coupon_user_id, id) && isOn(row.can_use))
    return { ...(coupon && isThere(coupon) ? withCoupon(group, coupon.id) : group), isTake }
  }

  async function confirm(): Promise<void> {
    const isNewest = begin()
    isChecking.value = true
    const address_id = mode === 'box' ? 0 : (delivery.address.value?.address_id ?? 0)
    try {
      const reply = await orderConfirm({ cart_id, address_id, pay_type: mode === 'pickup' ? 'storeItem' : '' })
      if (!isNewest()) return
      const data = readOrders(reply.data)
      isStale.value = false
      check.value = data
      groups.value = data.order.map((group) => picked(withoutExpired(group)))
    } catch (error) {
      if (!isNewest()) return
      if (check.value && hasNoReply(error)) {
        isStale.value = true
        return void toast('网络异常，价格未更新')
      }
      await toast(failureText(error))
      if (isNewest()) void leave()
    } finally {
      if (isNewest()) isChecking.value = false
    }
  }

  function change(group: OrderCheckGroup, pick: Pick) {
    const id = String(group.mer_id)
    picks.set(id, { ...picks.get(id), ...pick })
    groups.value = groups.value.map((one) => (sameId(one.mer_id, id) ? group : one))
  }
  const takeCoupon = (group: OrderCheckGroup) =>
    change(group, { coupon: { id: group.coupon.find(({ checked }) => checked)?.coupon_user_id } })
  const takeDelivery = (group: OrderCheckGroup, isTake: 0 | 1) => change({ ...group, isTake }, { isTake })

  const { busy: isChanging, run: setCount } = useSend(async (cart_num: number) => {
    try {
      await changeCartNum(cartId, { cart_num })
    } finally {
      await confirm() // without an answer it may have changed all the same
    }
  })

  return {
    mode,
    cart_id,
    product_key,
    check,
    groups,
    first,
    total,
    isPostageOnly,
    /** What is to pay before points: the server's word, undefined until it has come. */
    due: computed((): Amount | undefined =>
      isPostageOnly && !isStale.value ? check.value?.postage_price : total.value,
    ),
    rates,
    isChecking: computed(() => isChecking.value || isChanging.value),
    /** Several carts have a count each, which only their own pages change. */
    canCount: cart_id.length === 1 && mode !== 'pickup',
    most: Number(card_bag_product_id) ? CARD_BAG_LIMIT : Number.POSITIVE_INFINITY,
    delivery,
    confirm,
    leave,
    takeCoupon,
    takeDelivery,
    setCount,
  }
}
export type Purchase = ReturnType<typeof usePurchase>
