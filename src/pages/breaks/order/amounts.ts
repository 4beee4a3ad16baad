import type { OrderCheck, OrderCheckGroup } from '@/api/checkout'
import type { Amount, Switch } from '@/api/endpoint'
import { askedPrice, firstBuySaving, hasCoupon, usesFirstBuy } from '@/components/checkout/prices'
import { add, fits, money, sub, times } from '@/utils/money'
import { isOn } from '@/utils/values'

/** What the price rules read of the break. */
export interface PricedBreak {
  price?: Amount
  is_first_buy?: Switch
  first_buy_price?: Amount
  have_original_coupon?: number | string
  team_info?: { secret_price?: Amount }[]
}

const cents = (amount: Amount) => Number(money(amount))

/** What a first purchase saves: on one share, of the first team where teams are chosen. */
export const savingOf = (item: PricedBreak, byTeam: boolean): number =>
  firstBuySaving(byTeam ? item.team_info?.[0]?.secret_price : item.price, item.first_buy_price)

/**
 * For the server a first purchase is used up by its own order, paid or not. That nothing else made this order cheaper, by
 * just as much, tells that it was one.
 */
export function wasFirstBuy({ first_buy_price }: PricedBreak, check: OrderCheck | undefined, saving: number): boolean {
  if (!check || !first_buy_price || saving <= 0 || check.order.some(hasCoupon)) return false
  return !Number(check.full_reduction_amount) && sub(check.total_price ?? 0, askedPrice(check) ?? 0) === saving
}

/** How many shares a coupon pays for, where the coupon decides the count; never fewer than one. */
export function couponCount(entry: OrderCheckGroup, price: Amount): number {
  if (!hasCoupon(entry)) return 1
  const threshold = Number(entry.order.use_min_price)
  const whole = fits(threshold > 0 ? threshold : (entry.order.coupon_old_price ?? 0), price)
  const isShort = threshold > 0 && times(whole, price) < threshold
  return Math.max(1, isShort ? whole + 1 : whole)
}

export interface Totals {
  entries: OrderCheckGroup[]
  /** Undefined when the server's figures can't be read: then nothing may be ordered. */
  total?: number
}

/** The amounts after the server's order check. First-buy takes the place of the full reduction. */
export function checkedTotals(reply: OrderCheck, item: PricedBreak, byTeam: boolean, isFree: boolean): Totals {
  const price = askedPrice(reply)
  if (price === undefined) return { entries: reply.order }
  if (!isOn(item.is_first_buy)) return { entries: reply.order, total: cents(price) }
  const [first, ...others] = reply.order
  if (!first) return { entries: [], total: cents(price) }
  const afterCoupon = cents(sub(price, first.order.coupon_price ?? 0))
  const entries = [
    { ...first, order: { ...first.order, pay_price: money(afterCoupon), total_price: price } },
    ...others,
  ]
  if (isFree || !usesFirstBuy(item, entries[0])) return { entries, total: afterCoupon }
  const goods = add(price, reply.full_reduction_amount ?? 0)
  return { entries, total: cents(sub(goods, savingOf(item, byTeam))) }
}

/** The amounts after the buyer has chosen another coupon, or none. */
export function chosenTotals(
  entries: OrderCheckGroup[],
  reply: OrderCheck,
  item: PricedBreak,
  byTeam: boolean,
  isFree: boolean,
): Totals {
  if (!isFree && usesFirstBuy(item, entries[0])) {
    return { entries, total: cents(sub(reply.total_price ?? 0, savingOf(item, byTeam))) }
  }
  const sum = entries.reduce((total, { order }) => add(total, order.pay_price ?? 0), 0)
  const reduction = isOn(item.is_first_buy) ? 0 : (reply.full_reduction_amount ?? 0)
  return { entries, total: Math.max(0, cents(sub(sum, reduction))) }
}
