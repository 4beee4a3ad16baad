// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { entriesOf } from '../../server/core/holdings.ts'
import { PHONES } from '../../server/core/users.ts'
import { resetWorld, worldOf } from '../../server/core/world.ts'
import { type Team, teams } from '../../server/teams/state.ts'
import { getUserInfo } from '../../src/api/account.ts'
import { buyStoreItemNoVerify, orderCreateNoVerify, postCartAddNoVerify } from '../../src/api/checkout.ts'
import { collectAdd, collectDel, getUserRelations } from '../../src/api/favourites.ts'
import { getCarList } from '../../src/api/home.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { pointLog } from '../../src/api/points.ts'
import {
  CarDetail,
  CarLog,
  getMyFleetEndList,
  getMyFleetOnList,
  openFleetAward,
  SchHistory,
  SelectPit,
} from '../../src/api/teams.ts'
import { browser } from './browser.ts'

/**
 * The browsers and the direct calls to worldOf use the same name, so the state a test touches
 * belongs to the world its requests reach.
 */
const WORLD = 'teams'
const [ann, bob, guest] = [browser(WORLD), browser(WORLD), browser(WORLD)]
type Person = typeof ann
let team: Team

// The reset comes first, so that the team is looked up and both logins happen in the fresh world.
// guest never logs in.
beforeEach(async () => {
  resetWorld(WORLD)
  team = teams(worldOf(WORLD))[3601]! // six boxes, three of them sold
  await ann.logIn(PHONES.buyer)
  await bob.logIn(PHONES.secondBuyer)
})

/**
 * Asks anew on each call, because schedule_id changes as soon as the next period begins.
 */
const read = async (who: Person = ann) => (await who.call(CarDetail, team.product_id)).data
const waitFor = (ahead: number) => ann.post('/control/clock', { ahead })

/**
 * Gives back one word to compare: the message if the cart refuses, the message of the purchase for
 * 'jifen', otherwise the status of the order. 'success' means paid, while 'pay' means that the
 * order still waits for its money.
 */
async function buy(who: Person, num: number, pay_type = 'balance') {
  const { schedule_id } = await read(who)
  const wanted = {
    product_id: team.product_id,
    product_type: 6,
    product_attr_unique: '',
    is_new: 1,
    schedule_id,
  } as const
  const { status, message, data } = await who.call(postCartAddNoVerify, { ...wanted, cart_num: num })
  if (status !== 200) return message
  // This way passes through the cart as well, so it meets the same refusals, but the purchase then
  // names product, number and period instead of the cart_id.
  if (pay_type === 'jifen') {
    const { product_id } = team
    return (await who.call(buyStoreItemNoVerify, { product_id, num, schedule_id: String(schedule_id) })).message
  }
  const request = { cart_id: [data.cart_id], address_id: 0, coupon: {}, pay_type, mark: {}, order_type: 0 }
  const rest = { take: [] as string[], receipt_data: {}, product_key: 'no', is_fast_group: 0 as const }
  return (await who.call(orderCreateNoVerify, { ...request, ...rest })).data.status
}

/**
 * Returns the whole reply, since some callers check the status and others the message.
 */
async function choose(who: Person, select_number: number[]) {
  const { schedule_id } = await read(who)
  return who.call(SelectPit, { select_number, schedule_id, product_id: team.product_id })
}
/**
 * Boxes are numbered from 1, and a ticket whose box isn't chosen yet has select_number 0, which
 * blocks nothing. With six boxes and tickets at 2, 0 and 5, the result is 1, 3, 4 and 6.
 */
const freeBoxes = async () => {
  const { fleetProductBuyList: tickets, total_num } = await read()
  return Array.from({ length: total_num }, (_, at) => at + 1).filter(
    (box) => !tickets.some(({ select_number }) => select_number === box),
  )
}
/**
 * Gives one number for each ticket of this person, 0 where no box is chosen yet.
 */
const boxesOf = async (who: Person) => {
  const { uid } = (await who.call(getUserInfo)).data
  const { fleetProductBuyList: tickets } = await read()
  return tickets.filter(({ user_id }) => user_id === uid).map(({ select_number }) => select_number)
}

test('a period fills, is drawn once, and the next begins', async () => {
  team.firstPrice = 100
  const { schedule_id, schedule_number } = await read()
  // Three of six boxes are sold beforehand, so ann's two and bob's one fill the period, and the
  // next purchase finds no stock.
  expect(await buy(ann, 2)).toBe('success')
  expect(await buy(bob, 1)).toBe('success')
  expect(await buy(bob, 1)).toBe('库存不足')
  // The full period starts the time for choosing; the wait of 121 further down goes past it.
  expect((await read()).select_number_time).toBeGreaterThan(100)

  // The earlier buyers have their boxes, while the three new tickets still stand at 0, so exactly
  // three numbers are free.
  const [first, second, third] = await freeBoxes()
  const taken = [1, 2, 3, 4, 5, 6].find((box) => ![first, second, third].includes(box))!
  // The lists are empty, outside 1 to 6, not whole, already taken, partly taken, or longer than
  // ann's two tickets.
  for (const wrong of [[], [7], [0], [1.5], [taken], [first!, taken], [first!, second!, third!]])
    expect((await choose(ann, wrong)).status).toBe(400)
  // A refused list must leave no trace: [first, taken] may not place the free box before it fails
  // on the other.
  expect(await boxesOf(ann)).toEqual([0, 0])
  expect((await choose(ann, [second!, first!])).status).toBe(200)
  expect((await choose(bob, [first!])).message).toContain('已被选走')

  await waitFor(121) // bob has missed his time
  expect(await boxesOf(bob)).toEqual([third])
  // The ended period stays on show for a moment with the same schedule_id. It isn't drawn yet, so
  // ann has nothing to open.
  expect(await read()).toMatchObject({ is_end: 1, select_number_time: -1, schedule_id })
  expect((await ann.call(openFleetAward, schedule_id)).data).toEqual([])

  await waitFor(125)
  expect(await read()).toMatchObject({ schedule_number: schedule_number + 1, surplus_num: 6, is_end: 0 })
  // is_first_buy belongs to the person: ann has bought before and gets 0, even in a new period,
  // while the guest gets 1.
  expect([await read(), await read(guest)]).toMatchObject([{ is_first_buy: 0 }, { is_first_buy: 1 }])
  expect((await ann.call(SchHistory, team.product_id)).data[0]!.fleet_schedule_id).toBe(schedule_id)
  const log = (await guest.call(CarLog, schedule_id)).data
  expect(log.map(({ select_number }) => select_number)).toEqual([1, 2, 3, 4, 5, 6])
  // Which box wins which level is left to the draw, so the levels are sorted before comparing:
  // each of the six occurs once.
  expect(log.map(({ award_product_level: level }) => level).sort()).toEqual(['A赏', 'B赏', 'C赏', 'D赏', 'E赏', 'F赏'])

  // Opening hands out the prizes of one's own tickets, and just once: the guest gets none, ann
  // gets those of her two boxes, and her second call is empty.
  expect((await guest.call(openFleetAward, schedule_id)).data).toEqual([])
  const own = log.filter(({ select_number }) => [first, second].includes(select_number))
  const won = (await ann.call(openFleetAward, schedule_id)).data
  expect(won.map(({ product_name }) => product_name).sort()).toEqual(own.map(({ product_name }) => product_name).sort())
  expect((await ann.call(openFleetAward, schedule_id)).data).toEqual([])
  const { uid } = (await ann.call(getUserInfo)).data
  const stored = entriesOf(worldOf(WORLD), uid).map(({ product_id }) => product_id)
  // She may hold other goods too, hence arrayContaining instead of an exact list.
  expect(stored).toEqual(expect.arrayContaining(won.map(({ product_id }) => product_id)))
  const isOpen = async (who: Person) => (await who.call(getMyFleetEndList, { page: 1, limit: 20 })).data[0]!.is_open
  // Opening is noted per person: bob, who hasn't opened his prize, still sees false for the same
  // period.
  expect([await isOpen(ann), await isOpen(bob)]).toEqual([true, false])
})

test('a period with too few people is paid back', async () => {
  const { schedule_id } = await read()
  const money = async () => (await ann.call(getUserInfo)).data.now_money
  const before = await money()
  expect(await buy(ann, 1)).toBe('success')
  expect(await buy(bob, 1, 'alipayWap')).toBe('pay') // he never does
  // Without this check the comparison after the wait would also pass if nothing had ever been
  // charged.
  expect(await money()).not.toBe(before)
  expect(await buy(ann, 1, 'jifen')).toBe('购买成功！')
  // Two tickets of the same period make a single row.
  expect((await ann.call(getMyFleetOnList)).data).toHaveLength(1)

  // 18,001 seconds, one more than five hours.
  await waitFor(5 * 3600 + 1)
  expect(await money()).toBe(before)
  const latest = async (type: 1 | 2) => (await ann.call(pointLog, { type, page: 1, limit: 1 })).data.list[0]
  // The second ticket was paid by 'jifen' and not from now_money, so its return is looked for in
  // the points log.
  expect([await latest(1), await latest(2)]).toMatchObject([{ from_type: 5 }, { from_type: 6 }])
  expect((await ann.call(getMyFleetOnList)).data).toEqual([])
  const [row] = (await ann.call(getMyFleetEndList, { page: 1, limit: 20 })).data
  // A cancelled period moves to the ended list, but without its tickets.
  expect(row).toMatchObject({ fleet_schedule_id: schedule_id, schedule_is_cancel: true, fleetProductBuyList: [] })
  expect((await ann.call(SchHistory, team.product_id)).data[0]).toMatchObject({ schedule_is_cancel: 1 })
  // The next period starts with all six boxes, so neither the refunded tickets nor bob's unpaid
  // order hold any back.
  expect((await read()).surplus_num).toBe(6)
})

test('lists, prizes and favourites know the same team breaks', async () => {
  const sort = { queryType: 'price', sortType: 'asc', page: 1, limit: 10, no_kun: 1 } as const
  const rows = (await guest.call(getCarList, sort)).data
  // Agrees with the setup: six boxes less the three sold.
  expect(rows.find(({ product_id }) => product_id === 3601)).toMatchObject({ surplus_num: 3, product_type: 6 })
  // A prize names a product of the mall, so the mall must know it under the same name.
  const [prize] = (await read()).fleetProductList
  const { store_name } = (await guest.call(getProductDetail, prize!.award_product_id)).data
  expect(store_name).toBe(prize!.award_product_name)

  const favourite = { type: 13, type_id: 3601, relation_type: 0 } as const
  const kept = async () => (await ann.call(getUserRelations, { ...favourite, page: 1, limit: 20 })).data.list
  await ann.call(collectAdd, favourite)
  expect(await kept()).toMatchObject([{ product_type: 6, fleet_schedule: { product_id: 3601, total_num: 6 } }])
  expect((await ann.call(getProductDetail, 3601)).data.isRelation).toBe(true)
  await ann.call(collectDel, favourite)
  expect(await kept()).toEqual([])
})
