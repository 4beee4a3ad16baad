// @vitest-environment node
import { expect, test } from 'vitest'
import { pointsFor } from '../../server/breaks/pricing.ts'
import { breaks } from '../../server/breaks/state.ts'
import { addCoupon, give, holdings } from '../../server/core/coupons.ts'
import { cents } from '../../server/core/money.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, worldOf } from '../../server/core/world.ts'
import { editAddress } from '../../src/api/account.ts'
import { openCardDetail } from '../../src/api/breaks.ts'
import { checkOrder, orderCreateNoVerify, postCartAddNoVerify } from '../../src/api/checkout.ts'
import { openCardOrderInfo } from '../../src/api/records.ts'
import { couponMap, withCoupon } from '../../src/components/checkout/prices.ts'
import { checkedTotals, chosenTotals, savingOf, wasFirstBuy } from '../../src/pages/breaks/order/amounts.ts'
import { browser } from './browser.ts'

interface Case {
  of: string
  /** Two entries are two teams. */
  shares: [price: number, num: number][]
  /**
   * In yuan, like the other amounts here. Left out means that the break has no first-buy price,
   * whereas 0 is a real price, so the code compares with undefined and doesn't test for truth.
   */
  first?: number
  /**
   * A total of at least the first number takes off the second: with [100, 8], four shares at 25
   * cost 92, but one at 99.99 stays at 99.99.
   */
  reductions?: [total: number, off: number][]
  /** The buyer has it, and uses it unless `declined`. */
  coupon?: [price: number, threshold: number]
  declined?: true
  /**
   * What is left after all reductions. With a first-buy price of 69, three shares at 99 cost 69 +
   * 2 * 99 = 267; with the coupon of 20 chosen in its place they cost 297 - 20 = 277.
   */
  pay: number
}

/** Worked out by hand: the order page shows these amounts, and the server charges them. */
// biome-ignore format: a table
const CASES: Case[] = [
  { of: 'one share', shares: [[39.9, 1]], pay: 39.9 },
  { of: 'cents that floats lose', shares: [[0.1, 3], [19.99, 3]], pay: 60.27 },
  { of: 'two teams and the full reduction that they reach', shares: [[23.9, 2], [103.9, 1]], reductions: [[100, 8], [300, 30]], pay: 143.7 },
  { of: 'a full reduction reached to the cent', shares: [[25, 4]], reductions: [[100, 8]], pay: 92 },
  { of: 'a full reduction missed by a cent', shares: [[99.99, 1]], reductions: [[100, 8]], pay: 99.99 },
  { of: 'the first-buy price', shares: [[99, 1]], first: 69, pay: 69 },
  { of: 'the first-buy price for one of three, without the full reduction', shares: [[99, 3]], first: 69, reductions: [[200, 50]], pay: 267 },
  { of: 'the first-buy price for a share of the first team', shares: [[50, 1], [20, 2]], first: 30, pay: 70 },
  { of: 'a first team that costs less than the first-buy price', shares: [[20, 1], [50, 1]], first: 30, pay: 70 },
  { of: 'a first purchase for nothing', shares: [[15, 1]], first: 0, pay: 0 },
  { of: 'a coupon in place of the first-buy price', shares: [[99, 3]], first: 69, coupon: [20, 199], pay: 277 },
  { of: 'a coupon in place of the first-buy price, with the full reduction', shares: [[99, 3]], first: 69, reductions: [[200, 50]], coupon: [20, 199], pay: 227 },
  { of: 'a first purchase that keeps its coupon', shares: [[99, 3]], first: 69, coupon: [20, 199], declined: true, pay: 267 },
  { of: 'a coupon on top of the full reduction', shares: [[99, 4]], reductions: [[300, 30]], coupon: [20, 199], pay: 346 },
  { of: 'a coupon taken off again', shares: [[99, 4]], reductions: [[300, 30]], coupon: [20, 199], declined: true, pay: 366 },
  { of: 'a coupon worth more than the goods', shares: [[9.9, 1]], coupon: [10, 0], pay: 0 },
  { of: 'a coupon and a reduction worth more than the goods', shares: [[50, 1]], reductions: [[50, 10]], coupon: [45, 0], pay: 0 },
]

// Every case starts from a reset world, because an order left by an earlier one could cost the
// buyer the first-buy price.
test.each(CASES)('$of', async ({ shares, first, reductions = [], coupon, declined, pay }) => {
  resetWorld('prices')
  const world = worldOf('prices')
  const { call, logIn, request } = browser('prices')
  await logIn(PHONES.secondBuyer)
  const { uid } = userOfPhone(world, PHONES.secondBuyer)!
  const address = {
    real_name: '阿树',
    phone: PHONES.secondBuyer,
    province: '上海市',
    city: '直辖区',
    district: '徐汇区',
    detail: '1 号',
  }
  const address_id = (await call(editAddress, address)).data.id

  // A case with several shares needs a break sold by teams. The flag also decides whether
  // team_info is sent and how the item is loaded.
  const byTeam = shares.length > 1
  const product = breaks(world).find(({ way, status }) => status === 1 && way === (byTeam ? 'teams' : 'share'))!
  const { product_id } = product
  // Shares and teams are paired by index, here and in team_info. The break needs a team for each
  // share, even when there is only one, or the loop below would write a price to undefined.
  const teams = product.teams.slice(0, shares.length)
  for (const [index, [price]] of shares.entries()) teams[index]!.price = cents(price)
  // Object.assign copies undefined as well, so a first-buy price or a limit that the break came
  // with is overwritten and can't leak into a case.
  Object.assign(product, {
    price: cents(shares[0]![0]),
    firstPrice: first === undefined ? undefined : cents(first),
    reductions: reductions.map(([total, price]) => ({ total: cents(total), price: cents(price) })),
    limit: undefined,
  })
  // Empties the coupon holdings, so that the coupon of the case is the only one on offer and
  // coupon[0] below is sure to be it.
  for (const id of Object.keys(holdings(world))) delete holdings(world)[Number(id)]
  if (coupon) {
    const { coupon_id } = addCoupon(world, { price: cents(coupon[0]), threshold: cents(coupon[1]) })
    give(world, coupon_id, uid)
  }

  const team_info = teams.map(({ team_id }, index) => ({ team_id, num: shares[index]![1] }))
  const entry = { product_id, product_type: 9, product_attr_unique: '', is_new: 1 as const }
  // For teams the counts that matter are in team_info, and cart_num just repeats the first of
  // them. Spreading false adds no field, so a plain share is sent without team_info.
  const { cart_id } = (
    await call(postCartAddNoVerify, { ...entry, cart_num: shares[0]![1], ...(byTeam && { team_info }) })
  ).data
  const item = (await call(openCardDetail, product_id, byTeam ? cart_id : 0)).data
  const check = (await call(checkOrder, { cart_id: [cart_id], pay_type: '' })).data

  // The amounts as the page first shows them, before the buyer has chosen anything.
  let shown = checkedTotals(check, item, byTeam, false)
  const [part] = shown.entries
  // Without a first-buy price the page starts with the coupon applied, with one it starts without.
  // Only a case that ends differently needs a choice: taking the coupon although there is a
  // first-buy price, or declining it although there is none. The other two keep the totals from
  // above.
  if (coupon && (first !== undefined) !== Boolean(declined)) {
    const id = declined ? undefined : part!.coupon[0]!.coupon_user_id
    shown = chosenTotals([withCoupon(part!, id)], check, item, byTeam, false)
  }
  // Compared exactly, so the page must not show float leftovers: 3 * 0.1 + 3 * 19.99 has to be
  // 60.27 itself.
  expect(shown.total).toBe(pay)

  // Sends the shown total along as real_name_price. An order that costs nothing is paid from the
  // balance, as there is nothing to pay elsewhere.
  const created = await call(orderCreateNoVerify, {
    cart_id: [cart_id],
    address_id,
    coupon: couponMap(shown.entries, product_id),
    pay_type: pay ? 'KjAliWap' : 'balance',
    mark: {},
    order_type: 0,
    take: [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0,
    real_name_price: shown.total,
  })
  // 价格 means price: a message with this word would say that the server disagrees with the total
  // sent.
  expect(created.message).not.toContain('价格')
  const { order_id, pay_price, payurl } = created.data.result
  expect(Number(pay_price)).toBe(pay)

  // The payment page and the purchase records say the same.
  if (payurl)
    expect(await (await request(payurl.replace('http://localhost', ''))).text()).toContain(`</small>${pay_price}<`)
  const { order_info } = (await call(openCardOrderInfo.cardKey, { order_id: order_id!, pay_type: 1 })).data
  const { total_price, first_reduce_amount, coupon_price, full_reduction_amount } = order_info
  // Added up in cents, so that the sum is exact. The result is held at 0 because reductions can
  // exceed the goods: 50 less 10 and 45 would be -5.
  const off = cents(first_reduce_amount) + cents(coupon_price) + cents(full_reduction_amount)
  expect(order_info.pay_price).toBe(pay_price)
  expect(Math.max(0, cents(total_price) - off)).toBe(cents(pay))

  // So does the order's own page, when it is loaded anew.
  const later = (await call(openCardDetail, product_id, byTeam ? cart_id : 0)).data
  const ordered = (await call(checkOrder, { cart_id: [cart_id], pay_type: '' })).data
  // The page has to work out from the replies alone whether the first-buy price was used, and
  // agree with the order's record. Having a first-buy price isn't enough: a first team at 20 with
  // a first-buy price of 30 pays the plain 20 + 50.
  expect(wasFirstBuy(later, ordered, savingOf(later, byTeam))).toBe(Number(first_reduce_amount) > 0)
})

// Amount in yuan, points for each yuan, points expected. 0.29 * 10 is 2.9 and has to give 3, so
// the fraction isn't simply cut off; 1.1 * 100 is slightly above 110 in floats and must not give
// 111.
test.each([
  [57.5, 10, 575],
  [1.1, 100, 110],
  [0.29, 10, 3],
  [39.9, 0, 0],
])('%s yuan at %s points a yuan are %s points', (amount, rate, points) => {
  expect(pointsFor(cents(amount), rate)).toBe(points)
})
