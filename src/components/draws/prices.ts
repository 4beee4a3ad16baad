import type { OrderCheck, OrderCheckGroup } from '@/api/checkout'
import type { DrawSale } from '@/api/teams'
import { askedPrice, firstBuySaving, usesFirstBuy } from '@/components/checkout/prices'
import { add, money, sub } from '@/utils/money'

type Priced = Pick<DrawSale, 'price' | 'is_first_buy' | 'first_buy_price'>

/**
 * What the server has checked. Draws have one seller, whose part of the order carries the whole price from here on, also
 * when another coupon is put in. Undefined when the server has named no price.
 */
export function checkedEntry(check: OrderCheck): OrderCheckGroup | undefined {
  const [entry] = check.order
  const price = askedPrice(check)
  if (!entry || price === undefined) return undefined
  const total_price = add(price, entry.order.coupon_price ?? 0)
  return { ...entry, order: { ...entry.order, pay_price: money(price), total_price } }
}

export const savingOf = (entry: OrderCheckGroup, sale: Priced): number =>
  usesFirstBuy(sale, entry) ? firstBuySaving(sale.price, sale.first_buy_price) : 0

export const drawsTotal = (entry: OrderCheckGroup, sale: Priced): number =>
  Math.max(0, sub(entry.order.pay_price, savingOf(entry, sale)))

/** After the discount that the server has drawn by chance for this purchase. */
export const amountToPay = (total: number, discount: number): number => Math.max(0, sub(total, discount))
