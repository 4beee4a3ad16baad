import type { CouponChoice, OrderCheck, OrderCheckAmounts, OrderCheckGroup, ProductCoupons } from '@/api/checkout'
import { COUPON_TYPE } from '@/api/codes'
import type { Amount, Id, Switch } from '@/api/endpoint'
import type { CouponUserRecord } from '@/api/shared'
import { add, money, sub, times } from '@/utils/money'
import { isOn, sameId } from '@/utils/values'

/** What holds for the price of every order. The server reckons it; the app only adds what the buyer has changed since. */

/** What the server asks for. Undefined when that can't be read: then nothing may be ordered. */
export function askedPrice({ order_price }: Pick<OrderCheck, 'order_price'>): number | undefined {
  const price = Number(order_price)
  return order_price === '' || order_price === null || !Number.isFinite(price) ? undefined : price
}

export const hasCoupon = (entry?: OrderCheckGroup) => Number(entry?.order.use_store_coupon) > 0

/** The first-buy price never goes together with a coupon. */
export const usesFirstBuy = (sale: { is_first_buy?: Switch }, entry?: OrderCheckGroup) =>
  isOn(sale.is_first_buy) && !hasCoupon(entry)

/** A first purchase saves this once, whatever its count. What costs less anyway stays as it is. */
export const firstBuySaving = (price: Amount = 0, firstPrice: Amount = 0): number => Math.max(0, sub(price, firstPrice))

/** Points for a purchase, rounded down. */
export const giftPoints = (rate: Amount = 0, paid: Amount = 0): number => Math.floor(times(rate, paid))

/** The coupons of an order as its creation wants them: one for the shop or the platform, or one for the product. */
export function couponMap(entries: OrderCheckGroup[], productId: Id) {
  return Object.fromEntries(
    entries.map(({ mer_id, coupon = [] }) => {
      const checked = coupon.filter((row) => row.checked)
      const general = checked.findLast((row) => Number(row.coupon?.type) !== COUPON_TYPE.goods)?.coupon_user_id
      const own = checked.findLast((row) => Number(row.coupon?.type) === COUPON_TYPE.goods)?.coupon_user_id
      return [mer_id, { product: own && !general ? { [productId]: own } : [], general: general ?? '' }]
    }),
  )
}

/** The same for the mall's checkout, which names the coupons for single products as the server has put them in. */
export const mallCouponMap = (entries: OrderCheckGroup[]): Record<string, CouponChoice> =>
  Object.fromEntries(
    entries.map(({ mer_id, order, coupon = [] }) => {
      const store = coupon.findLast(
        (row) => row.checked && Number(row.coupon?.type) === COUPON_TYPE.families,
      )?.coupon_user_id
      return [mer_id, { product: order.use_coupon_product ?? [], store: store ?? '' }]
    }),
  )

/** What a merchant's part costs without its coupon. Below zero the server writes 0, so there it is added up anew. */
function withoutCoupon({ pay_price, coupon_price, total_price, postage_price, purchase_discount }: OrderCheckAmounts) {
  if (Number(pay_price) > 0) return add(pay_price, coupon_price ?? 0)
  return sub(add(total_price ?? 0, postage_price ?? 0), purchase_discount ?? 0)
}

/** What the server has put in by itself stays; of those to choose from a coupon for listed goods pays for the first of them. */
function productCoupons({ list = [], coupon = [], order }: OrderCheckGroup, chosen?: CouponUserRecord): ProductCoupons {
  const isOffered = (id: unknown) => coupon.some(({ coupon_user_id }) => sameId(coupon_user_id, id))
  const kept = Object.entries(order.use_coupon_product ?? {}).filter(([, id]) => !isOffered(id))
  if (Number(chosen?.coupon?.type) === COUPON_TYPE.goods) {
    const isListed = (id: Id) => chosen!.product?.some(({ product_id }) => sameId(product_id, id))
    const line = list.find(({ product_id }) => isListed(product_id)) ?? list[0]
    if (line) kept.push([String(line.product_id), chosen!.coupon_user_id])
  }
  return kept.length ? Object.fromEntries(kept) : []
}

/** The merchant's part of an order with another coupon, or with none. */
export function withCoupon(entry: OrderCheckGroup, chosenId?: Id): OrderCheckGroup {
  const coupon = (entry.coupon ?? []).map((row) => ({ ...row, checked: sameId(row.coupon_user_id, chosenId) }))
  const chosen = coupon.find((row) => row.checked)
  const total = entry.order.total_price ?? 0
  const value = Math.min(Number(chosen?.coupon_price ?? 0), Number(total))
  const pay = sub(withoutCoupon(entry.order), value)
  return {
    ...entry,
    coupon,
    order: {
      ...entry.order,
      coupon_price: value,
      coupon_old_price: chosen?.coupon_price ?? 0,
      use_min_price: chosen?.use_min_price ?? 0,
      use_store_coupon: chosen && value > 0 ? chosen.coupon_user_id : 0,
      use_coupon_product: productCoupons(entry, chosen),
      pay_price: money(Math.max(0, pay)),
      org_price: money(Math.max(0, sub(pay, entry.order.postage_price ?? 0))),
    },
  }
}
