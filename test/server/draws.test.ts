// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { addCoupon, give, holdings } from '../../server/core/coupons.ts'
import { entriesOf } from '../../server/core/holdings.ts'
import { cents } from '../../server/core/money.ts'
import { PHONES, userOfPhone, users } from '../../server/core/users.ts'
import { resetWorld, type World, worldOf } from '../../server/core/world.ts'
import { type Pool, pools } from '../../server/draws/pools.ts'
import {
  buyStoreItemNoVerify,
  changeCartNum,
  getcartRandom,
  orderConfirm,
  orderCreateNoVerify,
  postCartAddNoVerify,
} from '../../src/api/checkout.ts'
import {
  FanDetail,
  FanLog,
  FanOpen,
  FanTry,
  getCardBookCategory,
  getprogress,
  getStoreCardBookDetail,
  giftStoreProduct,
  NewOpenFleetAward,
  repeatExchangePoints,
} from '../../src/api/draws.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { getStoreList, receiveGiftStoreProduct } from '../../src/api/warehouse.ts'
import { couponMap, withCoupon } from '../../src/components/checkout/prices.ts'
import { amountToPay, checkedEntry, drawsTotal } from '../../src/components/draws/prices.ts'
import { browser } from './browser.ts'

/**
 * Buys draws from a pool through the app's own api functions and checks what they cost, when they
 * open and who ends up with the prizes. A purchase runs from the cart through `price`, which works
 * out the amount the button would show, to `order`, which sends that amount along with the order;
 * `open` then fetches what was won. `world` and `pool` are set anew before each test along with
 * two logged-in buyers, and some tests write straight into the pool's record before they buy.
 * Amounts in the api are in yuan, while the pool and the coupons keep cents.
 */
const WORLD = 'draws'
let world: World
let pool: Pool
const ann = browser(WORLD)
const bob = browser(WORLD)
type Person = typeof ann

beforeEach(async () => {
  resetWorld(WORLD)
  world = worldOf(WORLD)
  // Fetched after the reset, so that it is the record the server reads in this test: setting
  // `limit` or `firstPrice` on it takes effect at once.
  pool = pools(world)[3501]!
  await ann.logIn(PHONES.buyer)
  await bob.logIn(PHONES.secondBuyer)
})

/**
 * The default for the third argument is read at the time of the call, so a test that puts another
 * pool into `pool` buys from that one.
 */
const putInCart = ({ call }: Person, num: number, { product_id } = pool) =>
  call(postCartAddNoVerify, { product_id, product_type: 7, product_attr_unique: '', cart_num: num, is_new: 1 })

/** As the purchase sheet does it; `chosen` is the place of a coupon among those that fit, -1 for none. */
async function price(who: Person, cart_id: number | string, num: number, chosen?: number) {
  const sale = (await who.call(FanDetail, pool.product_id)).data
  let entry = checkedEntry((await who.call(orderConfirm, { cart_id: [cart_id], address_id: 0, pay_type: '' })).data)!
  // With -1 there is no such element, so `withCoupon` gets undefined and no coupon stays chosen.
  // Leaving `chosen` out skips this step and keeps the coupon that came checked with the confirmed
  // order.
  if (chosen !== undefined) entry = withCoupon(entry, entry.coupon[chosen]?.coupon_user_id)
  // 0 stands for no coupon in the question about the discount below.
  const coupon_id = entry.coupon.find(({ checked }) => checked)?.coupon_id ?? 0
  const asked = { product_id: pool.product_id, num, coupon_id, fleet_schedule_id: 0 }
  // Asked for last, because the question names the number of draws and the coupon, and both have
  // to be settled by then.
  const discount = Number((await who.call(getcartRandom, asked)).data.randomAmout)
  // The total comes first, with coupon or first price taken into account, and the discount goes
  // off that total.
  return { entry, discount, pay: amountToPay(drawsTotal(entry, sale), discount) }
}

const order = async (who: Person, cart_id: number | string, num: number, pay_type = 'balance', chosen?: number) => {
  // Prices the cart afresh, so a test that has already called `price` asks for the discount twice.
  // Both answers have to agree, or the amount sent here would differ from the one the test
  // compares with.
  const { entry, pay } = await price(who, cart_id, num, chosen)
  // `real_name_price` carries the amount shown to the buyer, and `coupon` the choice it was worked
  // out with; the two must come from the same `entry`.
  return who.call(orderCreateNoVerify, {
    cart_id: [cart_id],
    address_id: 0,
    coupon: couponMap([entry], pool.product_id),
    pay_type,
    mark: {},
    order_type: 0,
    take: [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0,
    real_name_price: pay,
  })
}
/**
 * Pays from the balance, so the draws can be opened right after this without a separate payment
 * step.
 */
const buy = async (who: Person, num: number) => order(who, (await putInCart(who, num)).data.cart_id, num)
/**
 * Gives an empty list, not an error, when this person has no paid draws waiting.
 */
const open = async (who: Person) => (await who.call(NewOpenFleetAward, pool.product_id)).data.product_list

/** Worked out by hand: the button shows these amounts, and the server charges them. */
// biome-ignore format: a table
const PRICES: { of: string; draws: [price: number, num: number]; first?: number; coupon?: [price: number, threshold: number]; declined?: true; lucky?: true; pay: number }[] = [
  { of: 'one draw', draws: [39, 1], pay: 39 },
  { of: 'cents that floats lose', draws: [19.99, 10], pay: 199.9 },
  { of: 'a first draw', draws: [59, 1], first: 9.9, pay: 9.9 },
  { of: 'the first of ten draws', draws: [59, 10], first: 9.9, pay: 540.9 },
  { of: 'a first draw for nothing', draws: [59, 1], first: 0, pay: 0 },
  { of: 'the coupon that the server has put in', draws: [39, 10], coupon: [20, 199], pay: 370 },
  { of: 'a coupon taken off', draws: [39, 10], coupon: [20, 199], declined: true, pay: 390 },
  { of: 'a coupon in place of the first-buy price', draws: [59, 5], first: 9.9, coupon: [20, 199], pay: 275 },
  { of: 'a coupon that gives way to the first-buy price', draws: [59, 5], first: 9.9, coupon: [20, 199], declined: true, pay: 245.9 },
  { of: 'a coupon worth more than the draw', draws: [9.9, 1], coupon: [10, 0], pay: 0 },
  { of: 'a lucky discount on top of a coupon', draws: [39, 10], coupon: [20, 199], lucky: true, pay: 370 },
  { of: 'a lucky discount of a draw that costs next to nothing', draws: [0.01, 1], lucky: true, pay: 0.01 },
]

test.each(PRICES)('$of', async ({ draws: [each, num], first, coupon, declined, lucky, pay }) => {
  const { uid } = userOfPhone(world, PHONES.buyer)!
  // An undefined `firstPrice` is still copied by `Object.assign`, so it clears a first price that
  // the pool may have of its own.
  const change = { price: cents(each), firstPrice: first === undefined ? undefined : cents(first) }
  Object.assign(pool, { ...change, luckyDiscount: lucky && 300 })
  // Coupons held from before could fit the order too and change the amount. After this, the one
  // given below is the only one, so place 0 in `entry.coupon` must be it.
  for (const id of Object.keys(holdings(world))) delete holdings(world)[Number(id)]
  if (coupon) {
    const { coupon_id } = addCoupon(world, { price: cents(coupon[0]), threshold: cents(coupon[1]) })
    give(world, coupon_id, uid)
  }
  const { cart_id } = (await putInCart(ann, num)).data
  // Three cases: -1 takes the coupon off, 0 picks it although a first price applies, undefined
  // leaves the server's choice. For five draws at 59 with a first price of 9.9, a coupon of 20
  // gives 295 - 20 = 275, and without it the price is 9.9 + 4 × 59 = 245.9.
  const chosen = declined ? -1 : coupon && first !== undefined ? 0 : undefined
  const shown = await price(ann, cart_id, num, chosen)
  // `pay` in the table is the amount before a lucky discount, whose size is known only from the
  // answer. The sum is done in cents, so that floats can't shift it: 370 less a discount of 1.5 is
  // (37000 - 150) / 100 = 368.5. It stops at 0 when the discount is larger than the price.
  expect(shown.pay).toBe(Math.max(0, cents(pay) - cents(shown.discount)) / 100)
  expect(shown.discount > 0).toBe(Boolean(lucky))

  // `order` asks for the discount again, so this also shows that a lucky discount stays the same
  // for one cart between looking and paying.
  const { message, data } = await order(ann, cart_id, num, 'alipayWap', chosen)
  // A reply that mentions the price would mean that the amount sent along was not accepted.
  expect(message).not.toContain('价格')
  expect(Number(data.result.pay_price)).toBe(shown.pay)
})

test('draws that were paid open once, whoever asks', async () => {
  const left = Number((await ann.call(FanDetail, pool.product_id)).data.surplus_num)
  expect((await buy(ann, 5)).data.status).toBe('success')
  expect(await open(bob)).toEqual([])
  const second = browser(WORLD) // the same buyer on another phone
  await second.logIn(PHONES.buyer)
  // Both requests are under way before either is answered, and either may win. Sorting the lengths
  // makes the check independent of which one does.
  const told = await Promise.all([open(ann), open(second)])
  expect(told.map((list) => list.length).sort()).toEqual([0, 5])

  // Entries without a positive product id are left out, as there is no product to look for among
  // the buyer's holdings.
  const won = told.flat().filter(({ product_id }) => product_id > 0)
  const { uid } = userOfPhone(world, PHONES.buyer)!
  const stored = entriesOf(world, uid).map(({ product_id }) => product_id)
  for (const { product_id } of won) expect(stored).toContain(product_id)
  expect(Number((await ann.call(FanDetail, pool.product_id)).data.surplus_num)).toBe(left - 5)
  expect((await ann.call(FanLog, pool.product_id)).data[0]).toMatchObject({ nickname: '拆卡的小满' })

  // It was the tenth draw since the last progress prize.
  expect((await ann.call(getprogress, pool.product_id)).data.store_name).toBeTruthy()
  // The first reading has handed the prize over, so the second finds none.
  expect((await ann.call(getprogress, pool.product_id)).data.store_name).toBeUndefined()
})

test('owned draws open one by one, and a trial keeps nothing', async () => {
  const owned = async () =>
    (await ann.call(getStoreList, { storeType: 3 })).data.find(({ product_id }) => product_id === pool.product_id)?.num
  await ann.call(FanTry, pool.product_id)
  expect(await owned()).toBe(3)
  // When the last draw is opened the row itself leaves the list, so the count ends at undefined
  // and not at 0.
  for (const rest of [2, 1, undefined]) {
    expect((await ann.call(FanOpen, pool.product_id)).status).toBe(200)
    expect(await owned()).toBe(rest)
  }
  expect((await ann.call(FanOpen, pool.product_id)).status).toBe(400)
  expect((await bob.call(FanOpen, pool.product_id)).status).toBe(400)
})

test('nobody buys more than there is, than he may, or with another cart', async () => {
  pool.limit = 6
  // The limit is checked when the cart is filled: 10 is more than 6, while the 5 below fit.
  expect((await putInCart(ann, 10)).message).toBe('超出限购数量')
  const { cart_id } = (await putInCart(ann, 5)).data
  expect((await bob.call(changeCartNum, cart_id, { cart_num: 1 })).status).toBe(400)
  expect((await order(ann, cart_id, 5, 'alipayWap')).status).toBe(200)
  // The five ordered draws count although the test takes no payment step: 5 + 5 = 10 exceeds 6.
  expect((await putInCart(ann, 5)).message).toBe('超出限购数量')
  expect((await putInCart(bob, 1, { ...pool, product_id: 1 })).status).toBe(400)
})

test('points buy draws of the official shop', async () => {
  const user = users(world)[userOfPhone(world, PHONES.buyer)!.uid]!
  // `user` is the stored record itself and changes with the purchase, so the old number has to be
  // noted first.
  const before = user.total_point
  const { sell_price } = (await ann.call(getProductDetail, pool.product_id)).data
  await putInCart(ann, 1)
  const purchase = { product_id: pool.product_id, num: 1, schedule_id: '' }
  // Both taps get 200, so the status can't tell whether something was bought; the points and the
  // opened draws below do.
  for (const _ of [1, 2]) expect((await ann.call(buyStoreItemNoVerify, purchase)).status).toBe(200)
  expect(user.total_point).toBe(before - Number(sell_price)) // the second tap has bought nothing
  expect(await open(ann)).toHaveLength(1)
})

test('on two phones of one buyer, points buy what was chosen on each', async () => {
  const phones = [ann, browser(WORLD)]
  await phones[1]!.logIn(PHONES.buyer)
  // Each phone fills a cart before either buys. The two purchases below are identical in content,
  // yet both must count, unlike the second tap in the test above.
  for (const phone of phones) await putInCart(phone, 1)
  const purchase = { product_id: pool.product_id, num: 1, schedule_id: '' }
  for (const phone of phones) expect((await phone.call(buyStoreItemNoVerify, purchase)).status).toBe(200)
  expect(await open(ann)).toHaveLength(2)
})

test('a card book: repeated cards become points, and a friend takes a card', async () => {
  // From here on `buy` and `open` work on the card book.
  pool = pools(world)[3505]!
  await buy(ann, 10)
  await buy(ann, 10)
  await open(ann)
  const id = (await ann.call(getCardBookCategory, pool.product_id)).data[0]!.card_book_id
  const read = async (who = ann) => (await who.call(getStoreCardBookDetail, id)).data
  const { collectProductList: cards } = await read()
  expect(cards.some(({ product_num }) => product_num > 1)).toBe(true)
  expect((await ann.call(repeatExchangePoints, id)).status).toBe(200)
  // The exchange leaves one copy of each card that was owned, so the highest count is exactly 1.
  expect(Math.max(...(await read()).collectProductList.map(({ product_num }) => product_num))).toBe(1)

  // Taken from the list read before the exchange; the card is still owned, because one copy stays.
  const card = cards.find(({ product_num }) => product_num > 0)!.award_product_id
  const countOf = async (who: Person) =>
    (await read(who)).collectProductList.find(({ award_product_id }) => award_product_id === card)!.product_num
  const gift = await ann.call(giftStoreProduct, { productId: pool.product_id, awardProductIdList: [card] })
  // Offering a card doesn't move it: Ann's count drops only once the friend has accepted.
  expect(await countOf(ann)).toBe(1)
  const friend = browser(WORLD)
  await friend.logIn(PHONES.thirdBuyer)
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  await friend.post('/api/user/address/create', { real_name: '橘子', phone: PHONES.thirdBuyer, ...place })
  // The reply to the gift carries its code in `message`, and that code is what the friend redeems.
  expect((await friend.call(receiveGiftStoreProduct, gift.message)).message).toBe('已放入您的卡册')
  expect([await countOf(ann), await countOf(friend)]).toEqual([0, 1])
})
