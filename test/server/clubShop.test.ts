// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { shareGain } from '../../server/club/invitations.ts'
import { coupons } from '../../server/core/coupons.ts'
import { balance, earn } from '../../server/core/money.ts'
import { markPaid, type Order, payable, payBack, placeOrder } from '../../server/core/orders.ts'
import { PHONES, type User, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { starBuyStoreItem } from '../../src/api/checkout.ts'
import {
  bindUser,
  darwConsumePlayerAllTask,
  darwConsumePlayerTask,
  getConsumePlayerTaskList,
  getPointLst,
  getRankLst,
  inviteTotal,
  starCouponList,
  starProductList,
  starReceiveCoupon,
} from '../../src/api/club.ts'
import { couponCenterList, UseCode } from '../../src/api/coupons.ts'
import { browser } from './browser.ts'

/**
 * Covers what members earn in the club and what they can do with it: weekly tasks, shares from
 * invitations, the shop for star value and the weekly ranking. One session logs in as different
 * people, while orders, earnings and time are set directly in the world. Orders are of a kind
 * registered here, so the tasks are tested without any real sales area.
 */
const WORLD = 'club'
const WEEK = 7 * 86_400
let world: World
const person = browser(WORLD)
/**
 * Looks in `world` at the time of the call. A user object kept from one test to the next would
 * belong to a world that has been replaced.
 */
const userOf = (phone: string) => userOfPhone(world, phone)!

beforeEach(() => {
  world = resetWorld(WORLD)
})

// Registered once, when the module loads, for all the tests. `paid` does nothing, because the
// tests care about the payment itself and not about what was bought.
payable<Order>('lesson', {
  paid: () => {},
  about: () => ({ shop: '球馆', title: '训练课', num: 1, product_id: 1 }),
})
/**
 * Places an order and marks it as paid at once, without a payment page. Amounts are in hundredths,
 * so 10,000 shows as 100.00. `more` comes last and can replace any field of the price.
 */
function pay(user: User, amount: number, more: Partial<Order> = {}) {
  const price = { goods: amount, first: 0, reduction: 0, coupon: 0, pay: amount }
  const order = placeOrder('lesson', world, user, { ...price, ...more })
  markPaid(world, order)
  return order
}

test('a task counts what was paid in money and kept, and is claimed once a week', async () => {
  const buyer = userOf(PHONES.secondEditor) // he has bought nothing yet
  await person.logIn(PHONES.secondEditor)
  const first = async () => (await person.call(getConsumePlayerTaskList, { task_type: 2 })).data.taskList[0]!
  const claim = async (task_type: 1 | 2 = 2) => (await person.call(darwConsumePlayerTask, 1, { task_type })).status

  // This order is covered by points in full and must not count. Of the next one, 10,000 less the 1
  // paid back leaves 9,999, shown as 99.99 and just short of the 100.00 that the task needs. The
  // payment of 1 afterwards closes the gap.
  pay(buyer, 50_000, { points: 50_000 })
  const order = pay(buyer, 10_000)
  payBack(world, order, 1)
  expect(await first()).toMatchObject({ pay_price: '99.99', task_status: 0 })
  expect(await claim()).toBe(400)
  pay(buyer, 1)
  expect(await first()).toMatchObject({ pay_price: '100.00', task_status: 1 })
  // The claims run one after the other, as each `await` ends before the next begins. The wrong
  // task type is refused, the right one works, and its repetition fails.
  expect([await claim(1), await claim(), await claim()]).toEqual([400, 200, 400])
  expect((await person.call(darwConsumePlayerAllTask, { task_type: 2 })).status).toBe(400)
  expect(balance(buyer, 'players')).toBe(50)

  world.ahead = WEEK
  expect(await first()).toMatchObject({ pay_price: '0.00', task_status: 0 })
})

test('a training brings its share to whoever invited, and to who invited him', async () => {
  // The chain built below is ann, who invited bob, who invited cid.
  const [ann, bob, cid] = [PHONES.thirdBuyer, PHONES.fourthBuyer, PHONES.merchant].map(userOf) as [User, User, User]
  const bind = async (phone: string, { user_random_id }: User) => {
    await person.logIn(phone)
    // The space before the code is there on purpose: a pasted code with a blank in front has to
    // work.
    return (await person.call(bindUser, { code: ` ${user_random_id}` })).status
  }
  expect(await bind(PHONES.fourthBuyer, ann)).toBe(200)
  expect(await bind(PHONES.merchant, bob)).toBe(200)
  expect(await bind(PHONES.merchant, ann), 'has one already').toBe(400)
  // Cid already stands below ann by way of bob. With him above her, the chain would have no end.
  expect(await bind(PHONES.thirdBuyer, cid), 'would close a circle').toBe(400)
  expect(await bind(PHONES.thirdBuyer, ann), 'is himself').toBe(400)

  // Ann's 5 percent of 99 is 4.95 and is booked as 4, so fractions are dropped. Bob, who is one
  // step nearer, gets 9, and cid gets nothing from sharing his own gain.
  shareGain(world, cid, 99)
  expect([ann, bob, cid].map((user) => balance(user, 'stars'))).toEqual([4, 9, 0])
  await person.logIn(PHONES.fourthBuyer)
  expect((await person.call(inviteTotal)).data).toMatchObject({ total_bind_num: 1, total_activation_num: 1 })
  await person.logIn(PHONES.thirdBuyer)
  const { data } = (await person.call(getPointLst, { type: 2, page: 1, limit: 20 })).data
  expect(data).toMatchObject([{ nickname: cid.nickname, star_point: 4, status: 2, ratio: 5 }])
  // Ann invited bob herself, and he has not trained. The share that reached her from cid does not
  // make bob count as active.
  expect((await person.call(inviteTotal)).data.total_activation_num).toBe(0)
})

test('star value buys only what is open, left and allowed, and what it buys is free nowhere', async () => {
  const buyer = userOf(PHONES.thirdBuyer)
  await person.logIn(PHONES.thirdBuyer)
  const { list } = (await person.call(starCouponList, { type: 0, sort: 5, page: 1, limit: 100 })).data
  const idOf = (name: string) => list.find(({ coupon_name }) => coupon_name.includes(name))!.coupon_config_id
  const take = async (name: string) => (await person.call(starReceiveCoupon, idOf(name))).message
  expect(await take('老友券')).toBe('您当前剩余的球星值不足')
  earn(world, buyer, 'stars', 1000, '球员训练')
  // Both are awaited in turn, so the second meets the limit that the first has used up.
  expect([await take('老友券'), await take('老友券')]).toEqual(['兑换成功', '已达到兑换上限'])
  expect(await take('元旦狂欢夜')).toBe('还未到兑换时间')
  expect(await take('昨日秒空')).toBe('优惠券已兑完')
  // One coupon for 50 was taken from the 1000. The refused attempts cost nothing.
  expect(balance(buyer, 'stars')).toBe(950)

  // A coupon sold for star value has an exchange code too. The code must neither be redeemable for
  // free nor appear in the public coupon centre.
  const { code } = coupons(world)[Number(idOf('全场券'))]!
  expect((await person.call(UseCode, { code })).status).toBe(400)
  const free = (await person.call(couponCenterList, { page: 1, limit: 100 })).data.list
  expect(free.some(({ exchange_code }) => exchange_code === code)).toBe(false)

  const goods = (await person.call(starProductList, { cate_id: '', sort: 5, page: 1, limit: 100 })).data.list
  const buy = async (name: string, num: number) => {
    const { product_id } = goods.find(({ store_name }) => store_name.includes(name))!
    return (await person.call(starBuyStoreItem, { product_id, num })).status
  }
  // All five requests are started before any is awaited. Ten sticker packs use up the limit, so
  // one more is refused, and a negative number must not pay star value back. Just the first costs
  // anything: 950 less 10 × 50 is 450.
  const tries = [buy('贴纸包', 10), buy('贴纸包', 1), buy('冠军徽章', 1), buy('运动水壶', 1), buy('密封袋', -1)]
  expect(await Promise.all(tries)).toEqual([200, 400, 400, 400, 400])
  expect(balance(buyer, 'stars')).toBe(450)
})

test('players won this week give a place, and last week keeps its own', async () => {
  await person.logIn(PHONES.thirdBuyer)
  const rank = async () => (await person.call(getRankLst, { type: 1, page: 1, limit: 15 })).data
  // Status 1 goes with having no place yet, and 3 with having one.
  expect((await rank()).my_info).toMatchObject({ rank_status: 1, player_num: '0.00' })
  // 99,900 hundredths are the 999.00 players of the list, enough for the first place.
  earn(world, userOf(PHONES.thirdBuyer), 'players', 99_900, '消费任务')
  expect(await rank()).toMatchObject({
    my_info: { rank_status: 3, rank: 1 },
    rank_list: expect.arrayContaining([expect.objectContaining({ rank: 1, player_num: '999.00' })]),
  })
  // In the new week the member has no place again, and the old result moves to the list of last
  // week.
  world.ahead = WEEK
  const next = await rank()
  expect(next.my_info!.rank_status).toBe(1)
  expect(next.last_rank_list[0]!.player_num).toBe('999.00')
})
