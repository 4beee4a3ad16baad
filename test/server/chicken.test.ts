// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { chickenBoxes, findGroup } from '../../server/chicken/state.ts'
import { entriesOf } from '../../server/core/holdings.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { editAddress } from '../../src/api/account.ts'
import { buyStoreItemNoVerify, orderCreateNoVerify, postCartAddNoVerify } from '../../src/api/checkout.ts'
import {
  getChickenPublicList,
  getMyChickenFleetEndList,
  joinChickenRewards,
  kunMachineDetail,
  kunOrderDetail,
  userJoinChicken,
} from '../../src/api/chicken.ts'
import { drawKaMiApi, inputScheduleLotteryApi } from '../../src/api/console.ts'
import { pointLog } from '../../src/api/points.ts'
import { getRubbingCardInfo, sendSecretGift } from '../../src/api/records.ts'
import { receiveGiftCardKey } from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

/**
 * Plays chicken boxes from sale to final reward through the client's own API calls, made by three
 * sessions in one world. Two of them buy, scratch, give away and join, while the merchant's
 * session fills rounds, moves the clock and enters results. The second test also changes the
 * server's state objects directly, and later calls see those changes. The world is rebuilt before
 * each test, so no round or ticket carries over, but within a test the steps depend on their
 * order.
 */
const WORLD = 'chicken'
const [LIVE, DRAWN] = [3001, 3002] // opened by a broadcaster, and by the server
let world: World
const [ann, bob, boss] = [browser(WORLD), browser(WORLD), browser(WORLD)]
type Person = typeof ann

// The reset comes before the logins, because the sessions have to be opened in the world that the
// test goes on to use.
beforeEach(async () => {
  world = resetWorld(WORLD)
  await ann.logIn(PHONES.buyer)
  await bob.logIn(PHONES.secondBuyer)
  await boss.logIn(PHONES.merchant)
})

const fill = (product_id: number, leave = 0) => boss.post('/control/fillRound', { product_id, leave })
const detail = async (product_id: number) => (await ann.call(kunMachineDetail, product_id)).data

/**
 * Buys in whatever round is on sale now, by way of the cart and then the order. The returned id is
 * that of the round at the time of the attempt, so it still points there after the next round has
 * begun. With the default `pay_type` the order is paid from the balance.
 */
async function buy(who: Person, product_id: number, num: number, pay_type = 'balance') {
  const { schedule_id } = await detail(product_id)
  const wanted = {
    product_id,
    product_type: 8,
    product_attr_unique: '',
    cart_num: num,
    is_new: 1 as const,
    schedule_id,
  }
  const { status, data } = await who.call(postCartAddNoVerify, wanted)
  // A refusal by the cart gives no `cart_id`, so there is nothing to order and the cart's status
  // stands for the whole purchase.
  if (status !== 200) return { status, id: schedule_id }
  const rest = { mark: {}, order_type: 0, take: [], receipt_data: {}, product_key: 'no', is_fast_group: 0 as const }
  const order = { cart_id: [data.cart_id], address_id: 0, coupon: {}, pay_type, ...rest }
  return { status: (await who.call(orderCreateNoVerify, order)).status, id: schedule_id }
}

test('a round that is sold out is drawn, the next one begins, and after the last the next group', async () => {
  const before = await detail(DRAWN)
  const { id } = await buy(ann, DRAWN, 3)
  // The three keys are looked at before the round is drawn, to be compared with those in the order
  // afterwards.
  const seen = await ann.call(getRubbingCardInfo, { id, num: 3, group_id: 0 })
  expect(seen.data.carmi_list).toHaveLength(3)
  // This order stays unpaid, and its two draws are held for bob. The fill that follows can take
  // just the rest, so the surplus is 0 while the round is still the current one.
  const unpaid = await buy(bob, DRAWN, 2, 'alipayWap')
  await fill(DRAWN)
  expect((await detail(DRAWN)).surplus_num).toBe(0) // what is being paid for isn't sold to others
  expect((await detail(DRAWN)).schedule_id).toBe(unpaid.id)
  expect((await buy(ann, DRAWN, 1)).status).toBe(400)
  // 601 seconds is one more than ten minutes. Bob's unpaid order has run out by then, its two
  // draws can be sold again, and the second fill completes the round.
  await boss.post('/control/clock', { ahead: 601 })
  await fill(DRAWN)
  const { data } = await ann.call(kunOrderDetail, id)
  // The comparison includes the order of the keys. Drawing decides what a key wins and must not
  // change which keys a buyer got.
  expect(data.ka_mi.map(({ star_secret }) => star_secret)).toEqual(seen.data.carmi_list.map((key) => key.star_secret))
  for (const key of data.ka_mi) {
    // A key can name several teams, separated by "/". Splitting it compares whole names, where a
    // plain search in the text would also accept a team whose name is part of another's.
    expect(Boolean(key.is_prize)).toBe(key.star_secret.split('/').includes(key.prize_team_name))
    expect(['A赏', '吃鸡票', '未中卡']).toContain(key.award_product_level)
  }
  // Rounds that follow each other in a group have consecutive ids.
  expect((await detail(DRAWN)).schedule_id).toBe(Number(id) + 1)
  // This fill sells out the group's last round, so the box moves on to a group whose number is one
  // higher and from which nothing has been sold.
  await fill(DRAWN)
  const after = await detail(DRAWN)
  expect(after.fleet_group_info.group_number).toBe(before.fleet_group_info.group_number + 1)
  expect(after.surplus_num).toBe(after.total_num)
})

test('both tickets of a round reach their friend, and nobody joins or wins twice', async () => {
  const group_id = (await detail(LIVE)).fleet_group_info.fleet_group_id
  // `box` and `group` are the server's own objects, not replies. What is written to them below is
  // what the later calls work with.
  const { box, group } = findGroup(world, group_id)!
  // Goes on filling until each round of the group has as many draws as its total, since one call
  // does not fill the whole group.
  while (group.rounds.some(({ draws, total }) => draws.length < total)) await fill(LIVE)
  // `??=` leaves a recording that a round already has and adds one where there is none.
  for (const round of group.rounds) round.recording ??= { url: '/film', time: world.now() }
  const last = group.rounds.at(-1)!
  const { uid } = userOfPhone(world, PHONES.buyer)!
  // Takes a team named by the last round's first key and gives ann the draws whose key contains
  // that team. Whatever is won with this team then belongs to her, and the test does not hang on
  // chance.
  const team = last.keys[0]!.split('/')[0]!
  for (const draw of last.draws) if (draw.key.split('/').includes(team)) draw.uid = uid

  // Enters one result for a round. The last round gets the team prepared for ann, and the others
  // get the group's first team. A ticket goes by the product id -2, which is also how `tickets`
  // finds it, while the prize takes the id of a real product.
  const enter = (round: typeof last, level: 'A赏' | '吃鸡票', who = boss) =>
    who.call(inputScheduleLotteryApi, {
      product_id: LIVE,
      group_schedule_id: round.group_schedule_id,
      award_product_level: level,
      ...{
        ka_mi: round === last ? team : group.teams[0]!,
        award_product_id: level === 'A赏' ? box.prizes[0]!.product_id : -2,
      },
    })
  // The list is made before any result is entered, so it stays the same while the entries below
  // change the rounds.
  const open = group.rounds.filter(({ result }) => !result)
  // Ann is refused since she isn't the merchant. The same entry then works for the merchant once,
  // and its repetition is refused.
  expect((await enter(last, '吃鸡票', ann)).status).toBe(400)
  expect((await enter(last, '吃鸡票')).status).toBe(200)
  expect((await enter(last, '吃鸡票')).status).toBe(400)
  // The tickets of the group are used up by the last round. Every other open round therefore
  // refuses a ticket but still accepts its prize.
  for (const round of open.filter((one) => one !== last)) {
    expect((await enter(round, '吃鸡票')).message).toContain('已全部发放')
    expect((await enter(round, 'A赏')).status).toBe(200)
  }

  const tickets = async (who: Person) =>
    (await who.call(kunOrderDetail, last.group_schedule_id)).data.ka_mi.filter((key) => key.award_product_id === -2)
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  await bob.call(editAddress, { real_name: '阿树', phone: PHONES.secondBuyer, ...place })
  for (const { id } of await tickets(ann)) {
    const gift = () => ann.call(sendSecretGift, LIVE, { num: 1, opt_type: 2, secret_id: [id] })
    // A ticket can be wrapped twice as long as nobody has received it, which gives two messages
    // for the same thing. Receiving the first must make the second worthless and must also stop
    // ann from wrapping the ticket again.
    const [first, again] = [await gift(), await gift()]
    const { data } = await bob.call(receiveGiftCardKey, first.message)
    expect(data).toMatchObject({ gift_info: { group_schedule_id: last.group_schedule_id } })
    expect((await bob.call(receiveGiftCardKey, again.message)).status).toBe(400)
    expect((await gift()).status).toBe(400)
  }
  // A ticket given away stays in the giver's order, marked as sent. The receiver sees it under the
  // same round, not sent.
  expect((await tickets(ann)).map(({ is_send }) => is_send)).toEqual([1, 1])
  expect((await tickets(bob)).map(({ is_send }) => is_send)).toEqual([0, 0])

  const draw = () => boss.call(drawKaMiApi, { fleet_group_id: group_id, product_id: LIVE })
  // It is too early for the final draw here. It succeeds after bob has joined and 25 hours have
  // passed, and then just once.
  expect((await draw()).status).toBe(400)
  await bob.call(userJoinChicken, { fleet_group_id: group_id })
  expect((await bob.call(joinChickenRewards, group_id)).data.otherData).toMatchObject({
    my_join: 1,
    other_user_join: 0,
  })
  await boss.post('/control/clock', { ahead: 25 * 3600 }) // whoever forgot it takes part by itself
  expect((await draw()).status).toBe(200)
  expect((await draw()).status).toBe(400)

  const won = (await bob.call(getChickenPublicList, group_id, { opt_type: 1 })).data
  expect(won).toHaveLength(box.finals.length)
  const mine = (await bob.call(getMyChickenFleetEndList, { page: 1, limit: 20 })).data
  // Whether bob wins is left to chance, so the expected values are derived from what he holds.
  // That works because anything he holds at this point came from the final draw: the number of
  // entries has to equal the public wins under his name.
  const prizes = entriesOf(world, userOfPhone(world, PHONES.secondBuyer)!.uid)
  expect(mine[0]).toMatchObject({
    fleet_group_id: group_id,
    is_gift: 1,
    chicken_num: 2,
    is_prize: prizes.length ? 1 : 0,
  })
  expect(prizes).toHaveLength(won.filter(({ user }) => user.nickname === '阿树收卡').length)
})

test('points buy draws of the official shop only', async () => {
  // Of the three boxes just the middle one belongs to merchant 65, and it is the one that accepts
  // points below.
  expect(chickenBoxes(world).map(({ mer_id }) => mer_id === 65)).toEqual([false, true, false])
  for (const [product_id, status] of [
    [DRAWN, 200],
    [LIVE, 400],
  ] as const) {
    const { schedule_id, surplus_num } = await detail(product_id)
    const wanted = {
      product_id,
      product_type: 8,
      product_attr_unique: '',
      cart_num: 1,
      is_new: 1 as const,
      schedule_id,
    }
    // The cart's answer isn't checked, because the purchase with points is what has to refuse the
    // box of another shop.
    await ann.call(postCartAddNoVerify, wanted)
    expect((await ann.call(buyStoreItemNoVerify, { product_id, num: 1, schedule_id })).status).toBe(status)
    // The surplus falls by one for the accepted purchase and stays as it was for the refused one.
    expect((await detail(product_id)).surplus_num).toBe(surplus_num - (status === 200 ? 1 : 0))
  }
  // With a limit of 1 the reply holds just the first entry of a ledger. Type 1 lists what was
  // taken from the points and type 2 what was added.
  const latest = async (type: 1 | 2) => (await ann.call(pointLog, { type, page: 1, limit: 1 })).data.list[0]
  expect([await latest(1), await latest(2)]).toMatchObject([{ from_type: 7 }, { from_type: 11, product_type: 8 }])
})
