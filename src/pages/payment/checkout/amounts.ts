import type { CartGoods, OrderCheck, OrderCheckGroup } from '@/api/checkout'
import { PRESELL_TYPE, PRODUCT_TYPE } from '@/api/codes'
import type { Amount } from '@/api/endpoint'
import type { CouponUserRecord } from '@/api/shared'
import { askedPrice, withCoupon } from '@/components/checkout/prices'
import { add, sub } from '@/utils/money'
import { datetime_to_unix } from '@/utils/time'
import { isOn, sameId } from '@/utils/values'

/** One merchant's part: sent to the buyer, or fetched by him. */
export const amountOf = ({ isTake, order }: OrderCheckGroup): Amount =>
  isOn(isTake) ? (order.org_price ?? order.pay_price) : order.pay_price

/** Of such a part only the deposit is paid now, whatever is chosen. */
const asksDeposit = ({ order_type }: OrderCheck, group?: OrderCheckGroup): boolean =>
  Number(order_type) === PRODUCT_TYPE.presale && group?.list[0]?.productPresell?.presell_type === PRESELL_TYPE.deposit

/** The buyer must agree that a deposit isn't paid back. */
export const hasDeposit = (check: OrderCheck): boolean => asksDeposit(check, check.order[0])

/** What the server asks for, and what the buyer's choices have changed since. */
export function totalOf(check: OrderCheck, groups: OrderCheckGroup[]): number | undefined {
  const asked = askedPrice(check)
  if (asked === undefined) return undefined
  const changes = groups.map((group, index) =>
    asksDeposit(check, group) ? 0 : sub(amountOf(group), check.order[index]!.order.pay_price),
  )
  return changes.reduce((sum, change) => add(sum, change), asked)
}

const isOver = ({ end_time }: CouponUserRecord, now: number) =>
  /^\d{4}-/.test(end_time ?? '') && datetime_to_unix(end_time) < now

/** The server may have put in a coupon that has run out since: it goes, and what it took off comes back. */
export function withoutExpired(group: OrderCheckGroup, now = Math.floor(Date.now() / 1000)): OrderCheckGroup {
  const expired = (group.coupon ?? []).filter((coupon) => isOver(coupon, now))
  if (!expired.length) return group
  const used = Object.values(group.order.use_coupon_product ?? {})
  const isUsed = ({ checked, coupon_user_id }: CouponUserRecord) =>
    checked || used.some((id) => sameId(id, coupon_user_id))
  const left = { ...group, coupon: group.coupon.filter((coupon) => !expired.includes(coupon)) }
  return expired.some(isUsed) ? withCoupon(left) : left
}

/** The odds of a box: "隐藏款：0.5%; ". The server counts in tenths of a percent. */
export const ratesOf = ({ product }: CartGoods): string =>
  (product.manghe_rate?.level ?? [])
    .filter(({ probability }) => probability > 0)
    .map(({ name, probability }) => `${name}：${probability / 10}%; `)
    .join('')
