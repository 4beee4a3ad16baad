// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import type { Break } from '../../server/breaks/records.ts'
import { breaks } from '../../server/breaks/state.ts'
import { addCoupon, give, holdings } from '../../server/core/coupons.ts'
import { PHONES, userOfPhone, users } from '../../server/core/users.ts'
import { resetWorld, type World, worldOf } from '../../server/core/world.ts'
import { editAddress, getAddressList } from '../../src/api/account.ts'
import {
  bindFissionSpread,
  getOpenCardBuyHistory,
  getTeamList,
  openCardDetail,
  openCardNumInfo,
} from '../../src/api/breaks.ts'
import {
  buyStoreItemNoVerify,
  type CartCreateRequest,
  changeCartNum,
  checkOrder,
  getPayOrder,
  groupOrderCheck,
  type OrderCreateRequest,
  orderCancel,
  orderCreateNoVerify,
  postCartAddNoVerify,
  queryOrderStatus,
} from '../../src/api/checkout.ts'
import { openCardRecordListApi, rubbingOpenCardInfo } from '../../src/api/records.ts'
import { browser } from './browser.ts'

const WORLD = 'breaks'
/**
 * `world.ahead` is moved in seconds, whereas `world.now()` and the `ends` of a break are in
 * milliseconds.
 */
const MINUTE = 60
/**
 * These three are replaced before each test; helpers such as `counters` and `answerPage` read them
 * when called.
 */
let world: World
let ann: Buyer
let bob: Buyer

/**
 * Logs in, saves an address and adds its id to the browser, together with the server's own user
 * record. That record is live: tests read balances from it after a purchase, and may set them.
 * `Object.assign` extends the same object, so the token stays in use.
 */
async function buyer(phone: string) {
  const person = browser(WORLD)
  await person.logIn(phone)
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  await person.call(editAddress, { real_name: '阿树', phone: PHONES.secondBuyer, ...place })
  const [address] = (await person.call(getAddressList)).data.list
  return Object.assign(person, { user: userOfPhone(world, phone)!, address_id: address!.address_id })
}
type Buyer = Awaited<ReturnType<typeof buyer>>

beforeEach(async () => {
  // The order matters: `world` has to be fetched after the reset, and `buyer` looks its user up in
  // `world`.
  resetWorld(WORLD)
  world = worldOf(WORLD)
  ann = await buyer('13800000000')
  bob = await buyer(PHONES.secondBuyer)
})

/**
 * Takes the first break with status 1 that fits. The `!` only quiets the compiler: when nothing
 * fits, the test fails later, on reading a field of undefined.
 */
const find = (test: (product: Break) => boolean) =>
  breaks(world).find((product) => product.status === 1 && test(product))!
/**
 * Leaves out breaks with a condition, a limit or a first price, so that nothing but the tested
 * rule can refuse a purchase. `from` is in hundredths: 3000 means 30.00 of a buyer's money.
 */
const plainShare = (from = 0) =>
  find(
    ({ way, asks, limit, firstPrice, price }) =>
      way === 'share' && !asks && !limit && firstPrice === undefined && price >= from,
  )

/**
 * Boxes are numbered from 1 up to the number of keys, and a key with a sale takes its box away.
 * With three keys, one of them sold in box 2, the result is `[1, 3]`.
 */
const freeBoxes = ({ keys }: Break) => {
  const sold = keys.filter(({ sale }) => sale).map(({ box }) => box)
  return keys.map((_, index) => index + 1).filter((box) => !sold.includes(box))
}

/**
 * `choice` overrides the defaults. Taking `call` out of the buyer is harmless, because it reads
 * its browser from the closure and not from `this`.
 */
const putInCart = ({ call }: Buyer, { product_id }: Break, choice: Partial<CartCreateRequest> = {}) =>
  call(postCartAddNoVerify, {
    product_id: String(product_id),
    product_type: 9,
    product_attr_unique: '',
    cart_num: 1,
    is_new: 1,
    ...choice,
  })
type Cart = Awaited<ReturnType<typeof putInCart>>

/**
 * The default `pay_type` leaves the order unpaid, with a `payurl` to answer; tests pass `balance`
 * to pay at once.
 */
const order = ({ call, address_id }: Buyer, { data }: Cart, more: Partial<OrderCreateRequest> = {}) =>
  call(orderCreateNoVerify, {
    cart_id: [data.cart_id],
    address_id,
    coupon: {},
    pay_type: 'KjAliWap',
    mark: {},
    order_type: 0,
    take: [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0,
    ...more,
  })

/**
 * Returns the reply to the order only. Tests that need the cart's status or id go through
 * `putInCart` and `order` themselves.
 */
const buy = async (who: Buyer, product: Break, choice = {}, more = {}) =>
  order(who, await putInCart(who, product, choice), more)

const counters = async ({ product_id }: Break) => (await ann.call(openCardNumInfo.cardKey, product_id)).data
/**
 * Has to be asked as the buyer, since the server refuses this question to others.
 */
const isPaid = async (who: Buyer, id: unknown) =>
  (await who.call(queryOrderStatus, id as number)).data.orderList[0]!.paid === 1

/** Answers on the payment page as its form does. */
const answerPage = (payurl: string, answer: string, secret = new URL(payurl).searchParams.get('k')!) =>
  ann.request(new URL(payurl).pathname, { method: 'POST', body: new URLSearchParams({ k: secret, answer }) })

test('a choice of teams is paid outside, and its keys are drawn from these teams', async () => {
  const product = find(({ way, mer_id }) => way === 'teams' && mer_id === 65)
  const before = await counters(product)
  const [first, second] = (await ann.call(getTeamList, product.product_id, '')).data
  const team_info = [
    { team_id: first!.team_id, num: 1 },
    { team_id: second!.team_id, num: 2 },
  ]

  // `cart_num` stays at its default of 1; the quantity comes from `team_info`, where 1 and 2 make
  // 3.
  const created = await buy(ann, product, { team_info })
  const { order_id, payurl = '' } = created.data.result
  // The three shares leave the stock as soon as they are ordered and count as waiting until they
  // are paid.
  expect(await counters(product)).toMatchObject({ surplus_num: before.surplus_num - 3, wait_pay_count: 3 })

  // The third argument replaces the key taken from `payurl`, which must be enough to have the
  // answer refused and the order left unpaid.
  expect((await answerPage(payurl, 'paid', 'forged')).status).toBe(403)
  expect(await isPaid(ann, order_id)).toBe(false)
  await answerPage(payurl, 'paid')
  expect(await isPaid(ann, order_id)).toBe(true)

  const query = { product_id: product.product_id, num: 3, order_id, page: 1, limit: 10 }
  const won = (await ann.call(rubbingOpenCardInfo.cardKey, query)).data
  // The second team stands here twice because two of its shares were bought. Both lists are
  // sorted, as the order of the draw is open.
  const names = [first, second, second].map((team) => team!.team_name)
  expect(won.carmi_list.map(({ team_name }) => team_name).sort()).toEqual(names.sort())
  expect((await bob.call(rubbingOpenCardInfo.cardKey, query)).status).not.toBe(200)

  // A browser without a login may read the history of purchases.
  const [latest] = (await browser(WORLD).call(getOpenCardBuyHistory, product.product_id)).data
  expect(latest).toMatchObject({ user: { nickname: ann.user.nickname }, buy_num: 3 })
  // Payment moves the shares out of waiting without taking them from the stock a second time.
  expect(await counters(product)).toMatchObject({ surplus_num: before.surplus_num - 3, wait_pay_count: 0 })
})

test.each([
  ['asked about', queryOrderStatus],
  ['looked up', groupOrderCheck],
  ['shown', getPayOrder],
  ['cancelled', orderCancel],
])('an order is %s by its buyer alone', async (_, endpoint) => {
  // Bob is the one who orders; Ann is logged in but a stranger to the order, and the new browser
  // has no login. Bob asks last, because the `cancelled` row changes the order.
  const { order_id } = (await buy(bob, plainShare())).data.result
  expect((await ann.call(endpoint, order_id!)).status).toBe(400)
  expect((await browser(WORLD).call(endpoint, order_id!)).status).toBe(410000)
  expect((await bob.call(endpoint, order_id!)).status).toBe(200)
})

// `%j` keeps `''` and null visible in the titles. `1e9` is whole and positive, so its size alone
// has to get it refused.
test.each([-1, 0, 1.5, 1e9, '', 'many', null])('%j is no count', async (cart_num) => {
  expect((await putInCart(bob, plainShare(), { cart_num: cart_num as number })).status).toBe(400)
})

test('the payment page takes one answer', async () => {
  const { order_id, payurl = '' } = (await buy(ann, plainShare())).data.result
  await answerPage(payurl, 'cancelled')
  // Comes after a cancellation, so it must change nothing, although the key is right.
  await answerPage(payurl, 'paid')
  expect(await isPaid(ann, order_id)).toBe(false)
})

test('the last share goes to one of two buyers, and comes back when it is not paid', async () => {
  const product = plainShare()
  await ann.post('/control/fill', { product_id: product.product_id, left: 1 })
  // Both carts exist before either order is sent, so the last share is decided between the orders.
  const carts = [await putInCart(ann, product), await putInCart(bob, product)] as const
  const [first, second] = await Promise.all([order(ann, carts[0]), order(bob, carts[1])])
  // Either buyer may win, hence the sorting. The default sort compares as text, which puts `200`
  // before `230803` too.
  expect([first.status, second.status].sort()).toEqual([200, 230803])

  const [winner, loser] = first.status === 200 ? [ann, bob] : [bob, ann]
  const { order_id } = (first.status === 200 ? first : second).data.result
  // Cancelling has to put the share back at once: the loser then buys it through a new cart,
  // without the clock moving.
  await winner.call(orderCancel, order_id!)
  expect((await buy(loser, product)).status).toBe(200)
})

test('boxes are held for a cart and for an order, as long as their time runs', async () => {
  const product = find(
    ({ way, limit, keys }) => way === 'boxes' && !limit && keys.filter(({ sale }) => !sale).length > 5,
  )
  const asBobSeesIt = async () => (await bob.call(openCardDetail, product.product_id, 0)).data
  const select_number = freeBoxes(product).slice(0, 2)
  // Only the second of Ann's two boxes, so a partial overlap is already enough for a refusal.
  const wanted = { select_number: [select_number[1]!] }

  const cart = await putInCart(ann, product, { cart_num: 2, select_number })
  expect((await asBobSeesIt()).original_box_wait_pay_list).toEqual(select_number)
  expect((await putInCart(bob, product, wanted)).status).toBe(230803)
  // Six minutes outlast the hold of a cart, and the boxes show as free again.
  world.ahead += 6 * MINUTE
  expect((await asBobSeesIt()).original_box_wait_pay_list).toEqual([])

  // The cart itself outlives its hold: it can still be ordered as long as nobody else took the
  // boxes, and the order then holds them anew.
  const { order_id, payurl = '' } = (await order(ann, cart)).data.result
  expect((await putInCart(bob, product, wanted)).status).toBe(230803)
  // Eleven more minutes outlast the time to pay. A payment that arrives now must not count,
  // because the box is open to Bob again.
  world.ahead += 11 * MINUTE
  expect((await ann.call(queryOrderStatus, order_id!)).data.count_down_pay).toBe(0)
  await answerPage(payurl, 'paid')
  expect(await isPaid(ann, order_id)).toBe(false)
  expect((await putInCart(bob, product, wanted)).status).toBe(200)
})

test('the cart of one break says nothing about another', async () => {
  // Filters the list itself, since `find` would return the same break twice.
  const [one, other] = breaks(world).filter(({ way, status }) => way === 'teams' && status === 1)
  const { data } = await putInCart(ann, one!, { team_info: [{ team_id: one!.teams[0]!.team_id, num: 1 }] })
  // The cart id is real and belongs to Ann, but to the first break, so the choice stored in it
  // must not show up on the second.
  expect((await ann.call(openCardDetail, other!.product_id, data.cart_id)).data.team_info).toBeUndefined()
})

test('a box that its buyer also has in a later cart is sold, not held', async () => {
  const product = find(({ way, limit, keys }) => way === 'boxes' && !limit && keys.some(({ sale }) => !sale))
  // With one box left, `freeBoxes` returns exactly that box, and a single purchase sells the break
  // out.
  await ann.post('/control/fill', { product_id: product.product_id, left: 1 })
  const select_number = freeBoxes(product)
  const cart = await putInCart(ann, product, { select_number })
  // Nobody else's hold is in the way, so the same buyer may choose the box again. Paying for the
  // first cart must also end the hold of this second one.
  await putInCart(ann, product, { select_number })
  await order(ann, cart, { pay_type: 'balance' })
  const { data } = await bob.call(openCardDetail, product.product_id, 0)
  expect(data).toMatchObject({ surplus_num: 0, original_box_wait_pay_list: [] })
})

test('points buy the boxes that the request names, and a refusal holds none', async () => {
  const product = find(({ mer_id, way }) => mer_id === 65 && way === 'boxes')
  const [first, second] = freeBoxes(product)
  const wanted = await putInCart(ann, product, { select_number: [first!] })
  // Bob's cart holds the second box while his request names the first, which Ann holds. The
  // request decides, so he is refused instead of being sold the box in his cart.
  await putInCart(bob, product, { select_number: [second!] })
  const { product_id } = product
  const request = { product_id, num: 1, select_number: [first!], address_id: bob.address_id }
  expect((await bob.call(buyStoreItemNoVerify, request)).status).toBe(230726)
  // Shows that the refused request took nothing: Ann's box is still hers to order.
  expect((await order(ann, wanted)).status).toBe(200)
})

test('two phones of one buyer pay for a box each with points, and a lost reply buys nothing twice', async () => {
  const product = find(
    ({ mer_id, way, keys }) => mer_id === 65 && way === 'boxes' && keys.filter(({ sale }) => !sale).length > 2,
  )
  const { product_id, price } = product
  const [first, second] = freeBoxes(product)
  // One cart for each box, as if chosen on two phones with the same login.
  for (const box of [first!, second!]) await putInCart(ann, product, { select_number: [box] })
  // Copied as a number before paying, because `ann.user` changes with each purchase.
  const points = ann.user.total_point
  const pay = async (box: number) =>
    (await ann.call(buyStoreItemNoVerify, { product_id, num: 1, select_number: [box], address_id: ann.address_id }))
      .data.order_id
  // The third request repeats the first, as a phone does when the reply was lost. It must return
  // the first order's id, so three requests cost two prices.
  const ids = [await pay(first!), await pay(second!), await pay(first!)]
  expect([ids[2] === ids[0], ids[1] === ids[0]]).toEqual([true, false])
  expect(ann.user.total_point).toBe(points - 2 * price)
  expect(freeBoxes(product).filter((box) => [first, second].includes(box))).toEqual([])
})

test('lucky boxes that were taken meanwhile can be swapped for any others', async () => {
  const product = find(({ product_type, keys }) => product_type === 11 && keys.filter(({ sale }) => !sale).length > 5)
  const select_number = freeBoxes(product).slice(0, 2)
  const cart = await putInCart(ann, product, { cart_num: 2, select_number })
  // Ann's hold runs out, and Bob's order then takes one of her two boxes.
  world.ahead += 6 * MINUTE
  await buy(bob, product, { select_number: [select_number[0]!] })

  expect((await order(ann, cart)).status).toBe(230726)
  // With this flag the server may replace the boxes that are gone, and the order still has to
  // contain two.
  const { order_id } = (await order(ann, cart, { is_random_select_fu_box: 1, pay_type: 'balance' })).data.result
  const query = { product_id: product.product_id, num: 2, order_id, page: 1, limit: 10 }
  expect((await ann.call(rubbingOpenCardInfo.luckyBox, query)).data.carmi_num).toBe(2)
})

test('the same cart gives the same order, however often it is sent', async () => {
  const product = plainShare()
  const money = Number(bob.user.now_money)
  const cart = await putInCart(bob, product)
  // Sent together, not one after another, so the orders meet while the first may still be in
  // progress. One id and one price taken from the balance are the proof.
  const replies = await Promise.all([1, 2, 3, 4, 5].map(() => order(bob, cart, { pay_type: 'balance' })))
  expect(new Set(replies.map(({ data }) => data.result.order_id)).size).toBe(1)
  expect(replies.every(({ data }) => data.status === 'success')).toBe(true)
  // Balances are decimal texts and prices whole hundredths, so the comparison allows for rounding
  // in floating point.
  expect(Number(bob.user.now_money)).toBeCloseTo(money - product.price / 100, 5)
})

test('nobody pays another amount than the one they saw', async () => {
  const product = plainShare()
  const cart = await putInCart(bob, product)
  // A refusal over the amount must leave the cart usable; the same cart is ordered below with the
  // right one.
  expect((await order(bob, cart, { real_name_price: 0.01 })).status).toBe(400)
  const seen = { real_name_price: product.price / 100 }
  expect((await order(bob, cart, seen)).status).toBe(200)

  // Once ordered, the cart stays what it is.
  expect((await bob.call(changeCartNum, cart.data.cart_id, { cart_num: 2 })).status).toBe(400)
  // Repeating an ordered cart normally returns its order, but the amount is checked even then.
  expect((await order(bob, cart, { real_name_price: 0.01 })).status).toBe(400)
  expect((await order(bob, cart, seen)).status).toBe(200)
})

test('a coupon pays once, and only for its owner', async () => {
  const product = plainShare(3000)
  const cart = await putInCart(ann, product)
  const check = (await ann.call(checkOrder, { cart_id: [cart.data.cart_id], pay_type: '' })).data
  // `coupon_user_id` names one user's copy of a coupon, not the kind of coupon, which is why it
  // can belong to Ann alone.
  const general = check.order[0]!.coupon.find(({ checked }) => checked)!.coupon_user_id
  const coupon = { [product.mer_id]: { product: [] as never[], general } }
  expect((await buy(bob, product, {}, { coupon })).status).toBe(400)

  const paid = await order(ann, cart, { coupon, pay_type: 'balance' })
  expect(paid.data.result.pay_price).toBe(check.order_price)
  // Without this, a coupon that was accepted but took nothing off would pass as well.
  expect(Number(check.order_price)).toBeLessThan(Number(check.total_price))
  // Even the owner is refused once the copy has been used.
  expect((await buy(ann, product, {}, { coupon })).status).toBe(400)
})

test.each([
  ['follow', 460],
  ['realName', 450],
  ['pause', 700],
])('%s stands before a purchase', async (obstacle, status) => {
  // A pause is a flag of the break itself, while the other two obstacles are named in `asks`.
  const product = find(({ asks, isPaused }) => (obstacle === 'pause' ? isPaused === true : asks === obstacle))
  const team_info = [{ team_id: product.teams[0]!.team_id, num: 1 }]
  // The obstacle already shows at the cart, before there is an order.
  expect((await putInCart(bob, product, { team_info })).status).toBe(status)
})

test('an unpaid order comes first, among breaks of its kind', async () => {
  await buy(bob, plainShare())
  expect((await putInCart(bob, plainShare())).status).toBe(230823)
  // Another `product_type`, so the unpaid share does not stand in its way. Without a limit, no
  // other rule can refuse the cart.
  const luckyBox = find(({ product_type, limit }) => product_type === 11 && !limit)
  expect((await putInCart(bob, luckyBox, { select_number: freeBoxes(luckyBox).slice(0, 1) })).status).toBe(200)
})

test('a timed limit lets one share through in its hours', async () => {
  const timed = find(({ limit }) => Boolean(limit?.hours))
  // Written straight into the server's record, so that a lack of money cannot be the reason for a
  // refusal.
  ann.user.now_money = '9999.00'
  // Two at once exceed the limit before anything has been bought; further down, one is too many
  // after a purchase.
  expect((await putInCart(ann, timed, { cart_num: 2 })).message).toContain('限购')
  expect((await buy(ann, timed, {}, { pay_type: 'balance' })).data.status).toBe('success')
  expect((await putInCart(ann, timed)).message).toBe('24小时内限购1份')
  // The break has to outlive the jump of 25 hours, or it would be over before the limit could
  // expire.
  timed.ends += 48 * 3_600_000
  world.ahead += 25 * 60 * MINUTE
  expect((await putInCart(ann, timed)).status).toBe(200)
})

test('points pay the plain price, once', async () => {
  const product = find(({ mer_id, way }) => mer_id === 65 && way === 'teams')
  // The price is that of the team, not of the break.
  const { team_id, price } = product.teams[0]!
  const team_info = [{ team_id, num: 1 }]
  await putInCart(ann, product, { team_info })
  const points = ann.user.total_point
  const request = { product_id: product.product_id, num: 1, team_info, address_id: ann.address_id }
  const [first, again] = [await ann.call(buyStoreItemNoVerify, request), await ann.call(buyStoreItemNoVerify, request)]
  expect(again.data.order_id).toBe(first.data.order_id)
  expect(ann.user.total_point).toBe(points - price)

  // A second login of the same user with a cart of its own. The very same request is a new
  // purchase here, whereas its repetition above returned the first order.
  const otherPhone = await buyer(ann.user.phone) // chooses the same
  await putInCart(otherPhone, product, { team_info })
  expect((await otherPhone.call(buyStoreItemNoVerify, request)).data.order_id).not.toBe(first.data.order_id)
  expect(ann.user.total_point).toBe(points - 2 * price)
})

test('a friend who buys enough brings the inviter a free share, once', async () => {
  const product = find(({ inviteGoal }) => Boolean(inviteGoal))
  const invitation = async () => (await bob.call(openCardDetail, product.product_id, 0)).data.fission!
  // `buy_count_limit` is the number of shares the friend has to buy, so Ann buys exactly that
  // many.
  const { id: act_id, buy_count_limit: cart_num } = await invitation()
  const free = { act_id, is_free: 1 as const }
  // Nothing has been earned yet, so a free share is refused at the cart.
  expect((await putInCart(bob, product, free)).status).toBe(400)

  // Has to come before the purchase, which would otherwise not be credited to Bob.
  await ann.call(bindFissionSpread, { activity_id: act_id, invite_uid: bob.user.uid })
  await buy(ann, product, { cart_num }, { pay_type: 'balance' })
  expect(await invitation()).toMatchObject({ user_type: 2, surplus_reward_num: 1, invite_num: 1 })

  const money = bob.user.now_money
  // One free share is available, but a cart for two must not pass on the strength of it.
  expect((await putInCart(bob, product, { ...free, cart_num: 2 })).status).toBe(400)
  // Both carts get in on a single reward. It is spent by the first order, and the second order has
  // to fail.
  const [cart, second] = [await putInCart(bob, product, free), await putInCart(bob, product, free)]
  const taken = await order(bob, cart, { pay_type: 'balance', real_name_price: 0, act_id })
  expect(taken.data.status).toBe('success')
  expect(bob.user.now_money).toBe(money)
  expect((await order(bob, second, { pay_type: 'balance', act_id })).status).toBe(400)
  expect((await invitation()).surplus_reward_num).toBe(0)
})

test('a group that does not fill is paid back, with the coupon, and takes no more payments', async () => {
  const product = plainShare(3000)
  const money = bob.user.now_money
  // Hands the coupon to Bob directly in the world, without a request.
  const { coupon_user_id: general } = give(world, addCoupon(world).coupon_id, bob.user.uid)
  const coupon = { [product.mer_id]: { product: [] as never[], general } }
  await buy(bob, product, {}, { pay_type: 'balance', coupon })
  expect(bob.user.now_money).not.toBe(money)
  const late = (await buy(ann, product)).data.result

  // Ends the break now, with Bob's order paid, Ann's unpaid and shares left over.
  product.ends = world.now()
  await answerPage(late.payurl!, 'paid')
  expect(await isPaid(ann, late.order_id)).toBe(false)
  // Ann's order no longer counts as waiting; if it did, this cart would be refused with 230823.
  expect((await putInCart(ann, plainShare())).status).toBe(200)
  const { list } = (await bob.call(openCardRecordListApi.cardKey, { page: 1, limit: 20, status: 0 })).data
  expect(list[0]).toMatchObject({ product_id: product.product_id, status: 5 })
  // Compared as text with the balance from the start: the refund must equal what was paid, no more
  // and no less.
  expect(bob.user.now_money).toBe(money)
  expect(holdings(world)[general]!.isUsed).toBe(false)
})

test('the last share is paid for, though an earlier buyer has closed the account', async () => {
  const product = plainShare()
  await buy(ann, product, {}, { pay_type: 'balance' })
  // Removes the user record but leaves the paid share behind, so completing the break meets a
  // buyer who can no longer be looked up.
  delete users(world)[ann.user.uid]
  await bob.post('/control/fill', { product_id: product.product_id, left: 1 })
  const money = Number(bob.user.now_money)
  expect((await buy(bob, product, {}, { pay_type: 'balance' })).data.status).toBe('success')
  // Bob pays for one share, once, although the other buyer is gone.
  expect(Number(bob.user.now_money)).toBeCloseTo(money - product.price / 100, 5)
})
