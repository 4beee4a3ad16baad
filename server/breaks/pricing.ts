import { offOf } from '../core/coupons.ts'
import { sum } from '../core/money.ts'
import type { Price } from '../core/orders.ts'

/**
 * What a purchase costs, in whole cents. These sums are the server's own: the app works its totals out by itself, and
 * an order whose two totals differ is refused.
 */

/** Shares of one price: a team's, or all of a break that has one price. */
export interface Line {
  price: number
  num: number
}

/** "满 total 减 price" */
export interface FullReduction {
  total: number
  price: number
}

export interface Terms {
  lines: Line[]
  /** The price of a buyer's first share, while this buyer still has it. */
  firstPrice?: number
  reductions?: FullReduction[]
  coupon?: { price: number; threshold: number }
}

export const goodsOf = (lines: Line[]): number => sum(lines.map(({ price, num }) => price * num))

/** The best full reduction that a goods amount reaches. */
export const reductionFor = (goods: number, reductions: FullReduction[] = []): number =>
  Math.max(0, ...reductions.filter(({ total }) => goods >= total).map(({ price }) => price))

/**
 * The first-buy price goes with nothing else: choosing a coupon gives it up, and keeping it gives up the full reduction.
 * It lowers one share, the first of the first line.
 */
export function priceOf({ lines, firstPrice, reductions, coupon }: Terms): Price {
  const goods = goodsOf(lines)
  if (firstPrice !== undefined && !coupon) {
    const first = Math.max(0, (lines[0]?.price ?? 0) - firstPrice)
    return { goods, first, reduction: 0, coupon: 0, pay: goods - first }
  }
  const reduction = reductionFor(goods, reductions)
  const off = offOf(coupon, goods)
  return { goods, first: 0, reduction, coupon: off, pay: Math.max(0, goods - reduction - off) }
}

/** Points are whole: `rate` of them make one yuan, and a part of a point counts as one. */
export const pointsFor = (goods: number, rate: number): number => Math.ceil((goods * rate) / 100)
