// @vitest-environment node
import { expect, test } from 'vitest'
import { cents, pointsFor, priceOf, yuan } from '../../server/breaks/pricing.ts'

type Shares = [price: number, num: number][]
interface Case {
  of: string
  shares: Shares
  first?: number
  reductions?: [total: number, off: number][]
  coupon?: [price: number, threshold: number]
  pay: string
}

/** Worked out by hand. */
const CASES: Case[] = [
  { of: 'one share', shares: [[39.9, 1]], pay: '39.90' },
  {
    of: 'cents that floats lose',
    shares: [
      [0.1, 3],
      [19.99, 3],
    ],
    pay: '60.27',
  },
  {
    of: 'two teams, the full reduction that is reached',
    shares: [
      [23.9, 2],
      [103.9, 1],
    ],
    reductions: [
      [100, 8],
      [300, 30],
    ],
    pay: '143.70',
  },
  { of: 'a full reduction reached to the cent', shares: [[25, 4]], reductions: [[100, 8]], pay: '92.00' },
  { of: 'a full reduction missed by a cent', shares: [[99.99, 1]], reductions: [[100, 8]], pay: '99.99' },
  { of: 'the first-buy price', shares: [[99, 1]], first: 69, pay: '69.00' },
  {
    of: 'the first-buy price lowers one share and no more',
    shares: [[99, 3]],
    first: 69,
    reductions: [[200, 50]],
    pay: '267.00',
  },
  {
    of: 'the first-buy price lowers a share of the first team',
    shares: [
      [50, 1],
      [20, 2],
    ],
    first: 30,
    pay: '70.00',
  },
  { of: 'a first-buy price of nothing', shares: [[15, 1]], first: 0, pay: '0.00' },
  { of: 'a coupon instead of the first-buy price', shares: [[99, 3]], first: 69, coupon: [20, 199], pay: '277.00' },
  {
    of: 'a coupon on top of the full reduction',
    shares: [[99, 4]],
    reductions: [[300, 30]],
    coupon: [20, 199],
    pay: '346.00',
  },
  { of: 'a coupon below its threshold', shares: [[99, 2]], coupon: [20, 199], pay: '198.00' },
  { of: 'a coupon worth more than the goods', shares: [[9.9, 1]], coupon: [10, 0], pay: '0.00' },
]

test.each(CASES)('$of', ({ shares, first, reductions = [], coupon, pay }) => {
  const price = priceOf({
    lines: shares.map(([price, num]) => ({ price: cents(price), num })),
    firstPrice: first === undefined ? undefined : cents(first),
    reductions: reductions.map(([total, off]) => ({ total: cents(total), price: cents(off) })),
    coupon: coupon && { price: cents(coupon[0]), threshold: cents(coupon[1]) },
  })
  expect(yuan(price.pay)).toBe(pay)
  expect(price.goods - price.first - price.reduction - price.coupon).toBeLessThanOrEqual(price.pay)
})

test.each([
  [57.5, 10, 575],
  [1.1, 100, 110],
  [0.29, 10, 3],
  [39.9, 0, 0],
])('%s yuan at %s points a yuan are %s points', (amount, rate, points) => {
  expect(pointsFor(cents(amount), rate)).toBe(points)
})
