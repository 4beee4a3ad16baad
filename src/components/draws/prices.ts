import type { OrderCheck, OrderCheckGroup } from '@/api/checkout'
import type { DrawSale } from '@/api/teams'
import { add, money, sub } from '@/utils/money'
import { isOn } from '@/utils/values'

type Priced = Pick<DrawSale, 'price' | 'is_first_buy' | 'first_buy_price'>

/**
 * What the server has checked. Draws have one seller, whose part of the order carries the whole price from here on, also
 * when another coupon is put in. Undefined when the figures can't be read: then nothing may be ordered.
 */
export function checkedEntry({ order: [entry], order_price: price }: OrderCheck): OrderCheckGroup | undefined {
  if (!entry || price === undefined || price === null || price === '' || Number.isNaN(Number(price))) return undefined
  const total_price = add(price, entry.order.coupon_price ?? 0)
  return { ...entry, order: { ...entry.order, pay_price: money(price), total_price } }
}

export const hasCoupon = (entry?: OrderCheckGroup) => Number(entry?.order.use_store_coupon) > 0

/** A first purchase is cheaper once, whatever its count, and never together with a coupon. */
export const savingOf = (entry: OrderCheckGroup, { price, first_buy_price, is_first_buy }: Priced): number =>
  isOn(is_first_buy) && !hasCoupon(entry) ? Math.max(0, sub(price, first_buy_price)) : 0

export const totalOf = (entry: OrderCheckGroup, sale: Priced): number =>
  Math.max(0, sub(entry.order.pay_price, savingOf(entry, sale)))

/** After the discount that the server has drawn by chance for this purchase. */
export const amountToPay = (total: number, discount: number): number => Math.max(0, sub(total, discount))
