import type { Id } from '@/api/endpoint'
import type { OrderCheckGroup } from '@/api/order'
import { money, sub } from './money'
import { sameId } from './values'

/** The coupons of an order as its creation wants them: one for the shop or the platform, or one for the product. */
export function couponMap(entries: OrderCheckGroup[], productId: Id) {
  return Object.fromEntries(
    entries.map(({ mer_id, coupon = [] }) => {
      const checked = coupon.filter((row) => row.checked)
      const general = checked.find((row) => Number(row.coupon?.type) !== 1)?.coupon_user_id
      const own = checked.find((row) => Number(row.coupon?.type) === 1)?.coupon_user_id
      return [mer_id, { product: own && !general ? { [productId]: own } : [], general: general ?? '' }]
    }),
  )
}

/** The merchant's part of an order with another coupon, or with none. */
export function withCoupon(entry: OrderCheckGroup, chosenId?: Id): OrderCheckGroup {
  const coupon = (entry.coupon ?? []).map((row) => ({ ...row, checked: sameId(row.coupon_user_id, chosenId) }))
  const chosen = coupon.find((row) => row.checked)
  const total = entry.order.total_price ?? 0
  const value = Math.min(Number(chosen?.coupon_price ?? 0), Number(total))
  return {
    ...entry,
    coupon,
    order: {
      ...entry.order,
      coupon_price: value,
      coupon_old_price: chosen?.coupon_price ?? 0,
      use_min_price: chosen?.use_min_price ?? 0,
      use_store_coupon: chosen && value > 0 ? chosen.coupon_user_id : 0,
      pay_price: money(sub(total, value)),
    },
  }
}
