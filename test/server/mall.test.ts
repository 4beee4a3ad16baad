// @vitest-environment node
import { expect, test } from 'vitest'
import { configuration } from '../../server/core/config.ts'
import { addCoupon, give, holdings } from '../../server/core/coupons.ts'
import { entriesOf } from '../../server/core/holdings.ts'
import { STAFFED_SHOP } from '../../server/core/merchants.ts'
import { cents } from '../../server/core/money.ts'
import { findOrder } from '../../server/core/orders.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, worldOf } from '../../server/core/world.ts'
import { BOX, findGoods, mallGoods, stockOf } from '../../server/mall/goods.ts'
import type { GoodsOrder } from '../../server/orders/records.ts'
import { getAddressList } from '../../src/api/account.ts'
import { openOwnManghe } from '../../src/api/activities.ts'
import {
  buyStoreItem,
  checkOrder,
  getPayOrder,
  orderCreateNoVerify,
  orderRepay,
  postCartAddNoVerify,
  unOrderCancel,
} from '../../src/api/checkout.ts'
import { collectAdd, getCollectUserList, getUserRelations } from '../../src/api/favourites.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { applyRefund, getOrderDetail, getOrderList, groupOrderList, refundable } from '../../src/api/orders.ts'
import { refundShopOrder } from '../../src/api/shopOrders.ts'
import { exchangePiece, getStoreList } from '../../src/api/warehouse.ts'
import { mallCouponMap, withCoupon } from '../../src/components/checkout/prices.ts'
import { totalOf, withoutExpired } from '../../src/pages/payment/checkout/amounts.ts'
import { lessPoints, pointsFor } from '../../src/pages/payment/checkout/points.ts'
import { browser } from './browser.ts'

/**
 * Runs the client's API functions and the checkout page's price arithmetic against the mall
 * server, and compares the answers with the server's own state. The tests begin with shopper,
 * which resets the world named 'mall', logs the buyer in and returns that world beside a call
 * function. Tests then change prices, points or coupons directly in the world, fill a cart, check
 * it out, create an order and look at stock, points, money or warehouse. Prices and coupons must
 * be set before the checkout is read. As the tests share one world name, they depend on that reset
 * and must run one after another.
 */
const SOFT_SLEEVES = 8004
const BOX_OF_ANOTHER_SHOP = 8002

/**
 * The reset comes before everything else, because the login, the address and the user record must
 * belong to the fresh world. The returned world is the live state behind the API, so a change to
 * it shows in the next call.
 */
async function shopper() {
  resetWorld('mall')
  const world = worldOf('mall')
  const { call, logIn, request } = browser('mall')
  await logIn(PHONES.buyer)
  const user = userOfPhone(world, PHONES.buyer)!
  const address_id = (await call(getAddressList, { page: 1, limit: 1 })).data.list[0]!.address_id
  // Takes the first variant of the goods, looked up at the time of the call. Tests that need a
  // certain price therefore set it on that variant, or on all of them.
  const cart = async (product_id: number, cart_num = 1) => {
    const { unique } = Object.values(findGoods(world, product_id)!.variants)[0]!
    const entry = { product_id, cart_num, product_attr_unique: unique, product_type: 0, is_new: 1 as const }
    return (await call(postCartAddNoVerify, entry)).data.cart_id
  }
  return { world, call, request, user, address_id, cart }
}

/**
 * One row of the table below. Amounts are in yuan and become cents only when they are written into
 * the world; the optional fields left out mean no coupon, goods that are sent, and no points.
 */
interface Case {
  of: string
  /** Two entries are two merchants. */
  goods: [price: number, num: number][]
  /**
   * The type defaults to 0 and applies to whatever is bought; type 1 is limited to listed goods. A
   * threshold of 0 asks for no minimum.
   */
  coupon?: [price: number, threshold: number, type?: 0 | 1]
  /** The buyer takes the coupon off again, or has it put in while it was still good. */
  coupons?: 'declined' | 'expired'
  fetched?: true
  /** How many the buyer has; with `part` they may pay less than everything. */
  points?: [own: number, part?: 'part', typed?: number]
  /**
   * The amount due after postage, coupon and points, for all merchants together.
   */
  pay: number
  /** What is left of the points. */
  left?: number
}

/** Worked out by hand: postage is 8 below 99, and 500 points are worth 1. The page shows these amounts, and the server charges them. */
// biome-ignore format: a table
const CASES: Case[] = [
  { of: 'one thing with its postage', goods: [[9.9, 1]], pay: 17.9 },
  { of: 'cents that floats lose', goods: [[0.1, 3]], pay: 8.3 },
  { of: 'no postage from 99 on', goods: [[33, 3]], pay: 99 },
  { of: 'two merchants, one of whom asks for postage', goods: [[19.99, 3], [128, 1]], pay: 195.97 },
  { of: 'a coupon, which leaves the postage free of charge as it was', goods: [[50, 2]], coupon: [10, 50], pay: 90 },
  { of: 'a coupon for listed goods', goods: [[168, 1]], coupon: [15, 0, 1], pay: 153 },
  { of: 'a coupon taken off again', goods: [[50, 2]], coupon: [10, 50], coupons: 'declined', pay: 100 },
  { of: 'a coupon missed by a cent', goods: [[49.99, 1]], coupon: [10, 50], pay: 57.99 },
  { of: 'a coupon worth more than the goods: the postage stays', goods: [[5, 1]], coupon: [10, 0], pay: 8 },
  { of: 'a coupon that ran out on the way', goods: [[50, 2]], coupon: [10, 50], coupons: 'expired', pay: 100 },
  { of: 'goods that are fetched', goods: [[9.9, 1]], fetched: true, pay: 9.9 },
  { of: 'goods that are fetched, with a coupon', goods: [[50, 1]], coupon: [10, 50], fetched: true, pay: 40 },
  { of: 'points that pay all of it, to the cent', goods: [[2.01, 1]], fetched: true, points: [1005], pay: 0, left: 0 },
  { of: 'one point too few to pay all of it', goods: [[2.01, 1]], fetched: true, points: [1004], pay: 2.01, left: 1004 },
  { of: 'points that pay a part, cut down to whole cents', goods: [[10, 1]], fetched: true, points: [777, 'part'], pay: 8.45, left: 2 },
  { of: 'typed points', goods: [[10, 1]], fetched: true, points: [9000, 'part', 1500], pay: 7, left: 7500 },
  { of: 'points after a coupon, over two merchants', goods: [[60, 1], [3, 1]], coupon: [10, 50], points: [30000, 'part'], pay: 9, left: 0 },
]

// Each case is calculated twice. First the page's functions turn the checkout reply into an amount
// due, which must equal pay; then the server gets the same choices and must ask for that amount on
// its payment page. For 19.99 × 3 and 128 this is 59.97 + 8 + 128 = 195.97, since postage is
// counted for each merchant separately.
test.each(CASES)('$of', async ({ goods, coupon, coupons: used, fetched, points, pay, left }) => {
  const { world, call, request, user, address_id, cart } = await shopper()
  // The first entry of goods goes to the sleeves and the second, if there is one, to the box,
  // whose merchant is another. The index ties ids and goods together from here on.
  const ids = [SOFT_SLEEVES, BOX_OF_ANOTHER_SHOP].slice(0, goods.length)
  for (const [index, id] of ids.entries()) {
    const known = findGoods(world, id)!
    known.most = 0
    for (const variant of Object.values(known.variants)) variant.price = cents(goods[index]![0])
  }
  // Coupons that the world starts with would lower the price as well, so they are all removed and
  // the case's own coupon is the one that counts.
  for (const id of Object.keys(holdings(world))) delete holdings(world)[Number(id)]
  if (coupon) {
    const [price, threshold, type = 0] = coupon
    // The listed product matters to type 1; the type 0 rows pass it along too.
    const fits = { type, range: '5', products: [SOFT_SLEEVES] }
    const { coupon_id } = addCoupon(world, { price: cents(price), threshold: cents(threshold), ...fits })
    give(world, coupon_id, user.uid)
  }
  const [own = 0, part, typed] = points ?? []
  user.total_point = own
  // The server's switch and isPartial below must agree, or page and server would follow different
  // rules about paying a part with points.
  configuration(world).div_power_list[0]!.point_buy_zuhe_switch = part ? 1 : 0

  const cart_id = await Promise.all(ids.map((id, index) => cart(id, goods[index]![1])))
  const check = (await call(checkOrder, { cart_id, address_id, pay_type: '' })).data
  // Changes the reply and not the world: the coupon is still good on the server, and it is the
  // page's withoutExpired that has to drop it. The total then has to be 100 again instead of 90.
  if (used === 'expired') for (const row of check.order[0]!.coupon) row.end_time = '2020-01-01 00:00:00'
  const groups = check.order
    .map((group) => withoutExpired(group))
    .map((group) => (used === 'declined' ? withCoupon(group) : group))
    .map((group) => ({ ...group, isTake: fetched ? (1 as const) : (0 as const) }))
  // The steps build on each other: expired coupons go first, then a declined one, then the way of
  // delivery is set, and the total is taken from the groups that result. Fetched goods cost no
  // postage, so 9.90 stays 9.90 instead of becoming 17.90.
  const total = totalOf(check, groups)!
  const rules = { isOn: true, isPartial: Boolean(part), rate: 500 }
  // Points come after the coupon and are cut down to whole cents. At 500 points for 1.00 a cent
  // costs 5 points, so 777 points pay 1.55 with 775 of them and 2 are left. Without isPartial it
  // is all or nothing: 1004 points do not cover 2.01, which costs 1005, and none are spent.
  const point = points ? pointsFor(total, own, rules, typed) : 0
  const due = lessPoints(total, point, rules.rate)
  expect(due).toBe(pay)

  // The coupon map comes from the adjusted groups, so a coupon that was dropped or declined is not
  // sent. With nothing due there is no payment page to visit, and the order is settled at once as
  // 'balance'.
  const created = await call(orderCreateNoVerify, {
    cart_id,
    address_id,
    coupon: mallCouponMap(groups),
    pay_type: due ? 'KjAliWap' : 'balance',
    mark: {},
    order_type: 0,
    take: fetched ? groups.map(({ mer_id }) => mer_id) : [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0,
    point,
    real_name_price: due,
  })
  expect(created.message).toBe(due ? '请完成支付' : '购买成功！')
  if (due) {
    const address = new URL(created.data.result.payurl!)
    // The page shows two decimals, so a due amount of 17.9 is looked for as 17.90. The closing tag
    // after it keeps a longer number from matching.
    expect(await (await request(address.pathname + address.search)).text()).toContain(`</small>${pay.toFixed(2)}</p>`)
  }
  // Cases without points start at 0 and must end there.
  expect(user.total_point).toBe(left ?? 0)
})

// A deposit and ordinary goods share one checkout here. The sleeves cost 2 × 50 = 100, which is
// free of postage, and the deposit makes up the other 200. The coupon of 10 is applied by default,
// hence 290, and taking it off gives 300.
test('beside a deposit, another merchant’s coupon can be taken off', async () => {
  const { world, call, user, address_id, cart } = await shopper()
  const { coupon_id } = addCoupon(world, { price: cents(10), threshold: cents(50), type: 0, range: '5' })
  give(world, coupon_id, user.uid)
  // Any presale goods will do, but the expected totals hold for the first one found, whose deposit
  // is 200.
  const presale = mallGoods(world).find(({ deposit }) => deposit)!
  Object.values(findGoods(world, SOFT_SLEEVES)!.variants)[0]!.price = cents(50)
  const cart_id = [await cart(presale.product_id), await cart(SOFT_SLEEVES, 2)]
  const check = (await call(checkOrder, { cart_id, address_id, pay_type: '' })).data
  // Calling withCoupon without a coupon clears the choice. This runs over the presale group too,
  // which must come through it unchanged.
  const groups = check.order.map((group) => withCoupon(group))
  expect([totalOf(check, check.order), totalOf(check, groups)]).toEqual([290, 300])
  const { message } = await call(orderCreateNoVerify, {
    ...{ cart_id, address_id, coupon: mallCouponMap(groups), pay_type: 'KjAliWap', is_fast_group: 0 },
    ...{ mark: {}, order_type: 2, take: [], receipt_data: {}, product_key: 'no', real_name_price: 300 },
  })
  expect(message).toBe('请完成支付')
})

// Stock and points are taken when the order is created, not when it is paid, so cancelling has to
// return both. The second order is paid instead, and its cart entries are then used up.
test('a cancelled order gives back goods, coupon and points; a paid one is with its merchant', async () => {
  const { world, call, user, address_id, cart } = await shopper()
  // The 500 points pay just 1.00 of the order, which needs paying in part to be switched on.
  configuration(world).div_power_list[0]!.point_buy_zuhe_switch = 1
  const stock = () => stockOf(findGoods(world, SOFT_SLEEVES)!)
  const before = [stock(), user.total_point]
  // Adds a new cart entry for two sleeves to the ones passed in. That lets the last step mix
  // entries that were already ordered with a good one.
  const order = async (...carts: number[]) => {
    const request = { mark: { 65: '轻拿轻放' }, order_type: 0, take: [], receipt_data: {}, product_key: 'no' }
    const cart_id = [...carts, await cart(SOFT_SLEEVES, 2)]
    return call(orderCreateNoVerify, {
      cart_id,
      address_id,
      coupon: {},
      pay_type: 'KjAliWap',
      is_fast_group: 0,
      point: 500,
      ...request,
    })
  }
  const first = (await order()).data.result.order_id!
  expect([stock(), user.total_point]).toEqual([before[0]! - 2, before[1]! - 500])
  await call(unOrderCancel, first)
  expect([stock(), user.total_point]).toEqual(before)

  const second = (await order()).data.result.order_id!
  await call(orderRepay, second, { type: 'balance' })
  // The list of payments and the merchants' parts have separate ids. For this order with one
  // merchant, the part's id directly follows that of the payment.
  const { data } = await call(getOrderDetail, Number(second) + 1)
  // 2 × 9.90 + 8.00 postage − 1.00 in points makes 26.80. The note passed in the mark map comes
  // back as plain text.
  expect(data).toMatchObject({ status: 0, mark: '轻拿轻放', total_num: 2, pay_price: '26.80' })
  expect(user.now_money).toBe('2861.20')
  // One used entry is enough to refuse the whole order, even though the newly added one is fine.
  expect((await order(...findOrder(world, second)!.carts)).message).toBe('部分商品已下单，请重新选择')
})

test.each([
  { of: 'before it is shipped, the goods are on sale again and the coupon is free', isShipped: false },
  { of: 'afterwards they are gone, and so is the coupon', isShipped: true },
])('a whole order paid back: $of', async ({ isShipped }) => {
  const { world, call, user, address_id, cart } = await shopper()
  // The coupon belongs to the staffed shop and covers the box, so the sleeves of the other
  // merchant are bought at full price.
  const { coupon_id } = addCoupon(world, { type: 1, products: [BOX_OF_ANOTHER_SHOP], mer_id: STAFFED_SHOP })
  const coupon = give(world, coupon_id, user.uid)
  const stock = () => stockOf(findGoods(world, BOX_OF_ANOTHER_SHOP)!)
  const [before, money] = [stock(), user.now_money]
  const cart_id = [await cart(SOFT_SLEEVES), await cart(BOX_OF_ANOTHER_SHOP)]
  // What is sent is the id of the buyer's own copy of the coupon, not the id of the coupon it was
  // given from.
  const choice = { product: [] as never[], store: coupon.coupon_user_id }
  const paid = await call(orderCreateNoVerify, {
    ...{ cart_id, address_id, coupon: { [STAFFED_SHOP]: choice }, pay_type: 'balance' },
    ...{ mark: {}, order_type: 0, take: [], receipt_data: {}, product_key: 'no', is_fast_group: 0 },
  })
  // One payment covers both merchants, but shipping and refunds work on one merchant's part, so
  // that part's own order_id is picked out.
  const { shops } = findOrder(world, paid.data.result.order_id) as GoodsOrder
  const { order_id } = shops.find(({ mer_id }) => mer_id === STAFFED_SHOP)!
  expect([stock(), coupon.isUsed]).toEqual([before - 1, true])

  const staff = browser('mall')
  await staff.logIn(PHONES.merchant)
  // Shipping has to happen before the refund is asked for, as it decides whether stock and coupon
  // are given back.
  if (isShipped) await staff.post('/control/ship', { order_id })
  const { refund_price } = (await call(refundable, order_id)).data
  await call(applyRefund, order_id, { refund_type: 1, refund_price, refund_message: '其他原因', mark: '' })
  await staff.call(refundShopOrder, order_id, { refund_price })
  expect([stock(), coupon.isUsed]).toEqual(isShipped ? [before - 1, true] : [before, false])
  // In both cases the sleeves stay paid: 9.90 + 8.00 postage, or 1790 cents. The box has come back
  // in full.
  expect(cents(money) - cents(user.now_money), 'the other shop’s sleeves').toBe(1790)
})

test('what points have paid comes back in points', async () => {
  const { world, call, user, address_id, cart } = await shopper()
  const [goods] = Object.values(findGoods(world, BOX_OF_ANOTHER_SHOP)!.variants)
  // At 99.00 there is no postage, so the price is exactly 99 × 500 = 49,500 points, and 500 of the
  // 50,000 remain.
  goods!.price = 9900
  user.total_point = 50_000
  const paid = await call(orderCreateNoVerify, {
    ...{ cart_id: [await cart(BOX_OF_ANOTHER_SHOP)], address_id, coupon: {}, pay_type: 'balance', point: 49_500 },
    ...{ mark: {}, order_type: 0, take: [], receipt_data: {}, product_key: 'no', is_fast_group: 0 },
  })
  const { order_id } = findOrder(world, paid.data.result.order_id)!
  expect(user.total_point).toBe(500)
  expect((await call(getOrderDetail, order_id)).data).toMatchObject({ pay_price: '0.00', point_price: '99.00' })

  const { refund_price, total_point } = (await call(refundable, order_id)).data
  // No money was paid, so the refundable amount is zero, and the points are reported beside it.
  expect([refund_price, total_point]).toEqual(['0.00', 49_500])
  const request = { refund_type: 1, refund_message: '其他原因', mark: '' } as const
  // A zero refund is valid for such an order, but a negative one is still refused.
  expect((await call(applyRefund, order_id, { ...request, refund_price: '-1' })).status).toBe(400)
  expect((await call(applyRefund, order_id, { ...request, refund_price })).status).toBe(200)
  const staff = browser('mall')
  await staff.logIn(PHONES.merchant)
  await staff.call(refundShopOrder, order_id, { refund_price })
  expect(user.total_point).toBe(50_000)
  expect((await call(getOrderDetail, order_id)).data.status).toBe(-1)
})

test('an order that the balance cannot pay waits among the unpaid ones, and its payment says why', async () => {
  const { call, user, cart } = await shopper()
  // Less than the 17.90 that the sleeves cost with postage, so paying from the balance must fail.
  user.now_money = '1.00'
  const { address_id } = (await call(getAddressList, { page: 1, limit: 1 })).data.list[0]!
  const { data } = await call(orderCreateNoVerify, {
    ...{ cart_id: [await cart(SOFT_SLEEVES)], address_id, coupon: {}, pay_type: 'balance', is_fast_group: 0 },
    ...{ mark: {}, order_type: 0, take: [], receipt_data: {}, product_key: 'no' },
  })
  // The order is created all the same, and its id comes back with the error, so the buyer can pay
  // later.
  expect(data.status).toBe('PAY_ERROR')
  const id = data.result.order_id!
  expect((await call(getPayOrder, id)).data).toMatchObject({ paid: 0, pay_type: 0 })
  // Asking for a single row works because the newest unpaid order is listed first.
  expect((await call(groupOrderList, { page: 1, limit: 1 })).data.list).toMatchObject([{ group_order_id: id }])
  expect(user.now_money).toBe('1.00')
})

// The boxes are ordered for payment by 'KjAliWap' and then paid from the balance, to see the order
// both while it waits and after it is settled. No address is needed, since the contents go to the
// warehouse.
test('a blind box is among the unpaid orders, then its contents are in the warehouse, new once, and nothing is sent', async () => {
  const { world, call, user, cart } = await shopper()
  const cart_id = [await cart(BOX, 2)]
  const { data } = await call(orderCreateNoVerify, {
    cart_id,
    address_id: 0,
    coupon: {},
    pay_type: 'KjAliWap',
    is_fast_group: 0,
    mark: {},
    order_type: 0,
    take: [],
    receipt_data: {},
    product_key: 'no',
  })
  const paging = { page: 1, limit: 20 }
  const id = data.result.order_id!
  const listed = async () => (await call(groupOrderList, paging)).data.list.map(({ group_order_id }) => group_order_id)
  expect(await listed()).toContain(id)
  await call(orderRepay, id, { type: 'balance' })
  expect(await listed()).not.toContain(id)
  // An entry counts as new contents as long as it carries a box_level; undefined is the sign that
  // it does not.
  const contents = async () =>
    (await call(getStoreList, { storeType: 1 })).data.filter(({ box_level }) => box_level !== undefined)
  // Two boxes give two entries. After the first is opened the other must be left exactly as it
  // was.
  const [first, ...others] = await contents()
  expect(others).toHaveLength(1)
  // What the buyer owns is what was inside; the box itself must not turn up among it.
  expect(entriesOf(world, user.uid).map(({ product_id }) => product_id)).not.toContain(BOX)
  await call(openOwnManghe, first!.id, {})
  expect(await contents()).toEqual(others)
  const toBeSent = (await call(getOrderList, { status: 0, ...paging })).data.list
  expect(toBeSent.map(({ group_order_id }) => group_order_id)).not.toContain(id)
})

// Two sleeves cost 990 points each and three medals 2 pieces each, which leaves 10,620 points and
// 26 pieces for the refusals below.
test('what points or pieces buy lies in the warehouse, and what is short or sold out is refused', async () => {
  const { world, call, user } = await shopper()
  const [MEDAL, SOLD_OUT] = [8012, 8015]
  expect((await call(buyStoreItem, { product_id: SOFT_SLEEVES, num: 2 })).status).toBe(200)
  expect((await call(exchangePiece, { product_id: MEDAL, num: 3 })).status).toBe(200)
  expect([user.total_point, user.own.pieces]).toEqual([12600 - 1980, 32 - 6])
  // The buyer may own other things from the start, so entries are limited to product ids above
  // 8000. The ids are converted first because they need not be numbers.
  const owned = () => entriesOf(world, user.uid).filter(({ product_id }) => Number(product_id) > 8000)
  expect(owned()).toMatchObject([{ num: 2 }, { num: 3 }])

  // These run in turn against what is left. The fourth asks for none, and the last wants 14 × 2 =
  // 28 pieces when there are 26.
  const refusals = [
    await call(buyStoreItem, { product_id: SOLD_OUT, num: 1 }),
    await call(buyStoreItem, { product_id: 8020, num: 2 }),
    await call(buyStoreItem, { product_id: MEDAL, num: 1 }),
    await call(exchangePiece, { product_id: MEDAL, num: 0 }),
    await call(exchangePiece, { product_id: MEDAL, num: 14 }),
  ]
  const told = ['对不起，库存不够！', '积分不足', '该商品不支持积分兑换', '兑换数量有误', '碎片不足']
  expect(refusals.map(({ message }) => message)).toEqual(told)
  expect(owned()).toHaveLength(2)
})

test('a size that is gone is refused, and who owns another has no other sent', async () => {
  const { world, call, user } = await shopper()
  const shirt = findGoods(world, 8020)!
  // The M variant is kept in a variable, because it is deleted from the goods and put back later.
  const { '墨黑,M': M, '墨黑,XL': XL } = shirt.variants
  const exchange = (product_attr_unique: string) =>
    call(buyStoreItem, { product_id: 8020, num: 1, product_attr_unique })
  user.total_point = 30_000
  delete shirt.variants['墨黑,M']
  // An id that no longer exists is refused, and so is an empty one: the server must not pick some
  // other size by itself. The points staying at 30,000 show that nothing was charged.
  expect([await exchange(M!.unique), await exchange('')].map(({ status }) => status)).toEqual([400, 400])
  expect(user.total_point).toBe(30_000)
  // With M on sale again, the refusal at the end can only be about what the buyer owns and not
  // about the size being gone.
  shirt.variants['墨黑,M'] = M!

  expect(await exchange(XL!.unique)).toMatchObject({ status: 200 })
  // Goes through cart and checkout as 'storeItem', which sends goods already owned. A refused
  // checkout has no data, so the result is undefined.
  const pick = async (product_id: number, product_attr_unique: string) => {
    const entry = { product_id, product_attr_unique, cart_num: 1, product_type: 0, is_new: 1 as const }
    const { cart_id } = (await call(postCartAddNoVerify, entry)).data
    return (await call(checkOrder, { cart_id: [cart_id], address_id: 0, pay_type: 'storeItem' })).data?.order
  }
  const { product_id } = entriesOf(world, user.uid).find(({ product }) => product.store_name.endsWith('墨黑 XL'))!
  // The owned entry has a product id of its own. Its size is already settled, so its page offers
  // no choice, and its one sku stands under the empty key.
  const { attr, sku } = (await call(getProductDetail, product_id)).data
  expect(attr).toEqual([])
  expect(await pick(Number(product_id), sku['']!.unique)).toMatchObject([{ list: [{ product_id }] }])
  expect(await pick(8020, M!.unique)).toBeUndefined()
})

test('kept goods stand in both lists of favourites, and a kind of which nothing is kept is an empty list', async () => {
  const { call } = await shopper()
  await call(collectAdd, { type: 1, type_id: SOFT_SLEEVES })
  const page = { page: 1, limit: 8 }
  // Both lists must describe the kept goods in the same form, so one expectation serves them both.
  const kept = [{ type_id: SOFT_SLEEVES, product: { product_id: SOFT_SLEEVES } }]
  expect((await call(getCollectUserList, page)).data.list).toMatchObject(kept)
  expect((await call(getUserRelations, { type: 1, relation_type: 0, ...page })).data).toMatchObject({
    list: kept,
    count: 1,
  })
  // A kind without favourites must still succeed with a list, so callers can loop over it without
  // a check.
  expect(await call(getUserRelations, { type: 13, relation_type: 0, ...page })).toMatchObject({
    status: 200,
    data: { list: [] },
  })
})
