import type { Address } from '../core/addresses.ts'
import { type Coupon, canUse, couponOf, couponsFor, type Holding, offOf } from '../core/coupons.ts'
import { refuse } from '../core/endpoints.ts'
import { sum } from '../core/money.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import type { Goods, Variant } from './goods.ts'

/** What a purchase for money costs, in whole cents. The app's sums are its own. */

export interface Line {
  goods: Goods
  key: string
  variant: Variant
  num: number
}

/** One merchant's part of a purchase. */
export interface Part {
  mer_id: number
  lines: Line[]
  goods: number
  postage: number
  coupon: number
  holding?: Holding
  /** Sent, and fetched at the merchant's. */
  pay: number
  org: number
}

const POSTAGE = 800
const FREE_FROM = 9900

/** A presale asks for its deposit first. */
export const priceOf = ({ goods, variant }: Line) => goods.deposit ?? variant.price

const fitsMall = ({ type, mer_id }: Coupon, part: { mer_id: number }) => type <= 1 && mer_id === part.mer_id

/** The buyer's coupons for this merchant's goods, the best first: kinds of goods or listed ones, nothing else. */
export function couponsOf(world: World, { uid }: User, mer_id: number, lines: Line[]): Holding[] {
  const found = lines.flatMap(({ goods }) => couponsFor(world, goods, uid))
  return [...new Set(found)].filter((one) => fitsMall(couponOf(world, one), { mer_id }))
}

/** `wanted` is the coupon that the buyer names; without a word the best one pays. */
export function partOf(world: World, user: User, mer_id: number, lines: Line[], wanted?: number): Part {
  const goods = sum(lines.map((line) => priceOf(line) * line.num))
  const isBox = lines.every((line) => line.goods.isBox)
  const isPresale = lines.some((line) => line.goods.deposit)
  const postage = isBox || isPresale || goods >= FREE_FROM ? 0 : POSTAGE
  const usable = isPresale ? [] : couponsOf(world, user, mer_id, lines).filter(canUse(world, goods))
  const holding = wanted === undefined ? usable[0] : usable.find(({ coupon_user_id }) => coupon_user_id === wanted)
  if (wanted && !holding) throw refuse(400, '优惠券不可用，请重新选择')
  const coupon = offOf(holding && couponOf(world, holding), goods)
  return { mer_id, lines, goods, postage, coupon, holding, pay: goods - coupon + postage, org: goods - coupon }
}

export const byMerchant = (lines: Line[]): [mer_id: number, lines: Line[]][] =>
  [...new Set(lines.map(({ goods }) => goods.mer_id))].map((mer_id) => [
    mer_id,
    lines.filter(({ goods }) => goods.mer_id === mer_id),
  ])

export const isReached = ({ goods }: Line, address?: Address) => !goods.notTo.includes(address?.province ?? '')

/** What so many points take off: whole cents only. `hundredths` of a point, so that nothing is lost. */
export const worthOf = (hundredths: number, rate: number) => Math.floor(hundredths / rate)
