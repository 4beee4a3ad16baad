// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { entriesOf, store } from '../../server/core/holdings.ts'
import { PHONES, type User, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { goods } from '../../server/warehouse/seed.ts'
import { editAddress, getAddressList } from '../../src/api/account.ts'
import { checkOrder, orderPay, postCartAddNoVerify, queryOrderStatus, unOrderCancel } from '../../src/api/checkout.ts'
import { getOrderList } from '../../src/api/orders.ts'
import {
  allPointsRedemptionSearch,
  getStoreList,
  giftRecord,
  newtihuo,
  type PickupRequest,
  pickupMerchantGoods,
  recStoreGift,
  sellGoods,
  sellStoreItemAll,
  sendGift,
  splitGoodsGroup,
} from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

const WORLD = 'warehouse'
const CARD = 500
let world: World
let ann: User
/**
 * phone and otherPhone are two devices of the same person, which lets a test have her act twice at
 * once.
 */
const phone = browser(WORLD)
const otherPhone = browser(WORLD)
const friend = browser(WORLD)

beforeEach(async () => {
  world = resetWorld(WORLD)
  ann = userOfPhone(world, PHONES.buyer)!
  for (const one of [phone, otherPhone]) await one.logIn(PHONES.buyer)
  await friend.logIn(PHONES.secondBuyer)
  const place = { province: '浙江省', city: '杭州市', district: '西湖区', detail: '文三路 1 号', city_id: 1 }
  await friend.call(editAddress, { ...place, real_name: '阿树', phone: PHONES.secondBuyer })
})

/**
 * Puts the goods straight into ann's warehouse and gives back the entry, whose id the calls know
 * as store_id.
 */
const own = (num = 1, price = '13.00', id = CARD) => store(world, ann.uid, goods(world, id, '雾城签字卡', price), num)
/** Who has how many of it. */
const count = (who = phone) =>
  who
    .call(getStoreList, {})
    .then(({ data }) => data.filter(({ product_id }) => product_id === CARD).reduce((all, { num }) => all + num, 0))

/**
 * Keeps the whole reply beside cart_id, so that refusals can be checked too; those may come
 * without data.
 */
async function choose(who: typeof phone, store_id: unknown, cart_num = 1, product_id = CARD) {
  const line = { is_new: 1, product_type: 0, product_key: 'no', product_attr_unique: '' } as const
  const reply = await who.call(postCartAddNoVerify, { ...line, product_id, cart_num, store_id: Number(store_id) })
  return { ...reply, cart_id: reply.data?.cart_id }
}

/**
 * Asks for the postage first and sends it along as real_name_price, because the server compares it
 * with its own and refuses an outdated one. It always asks through phone, which also works for
 * otherPhone's cart, as both are ann.
 */
async function pickup(carts: unknown[], true_pay_type = 'KjAliWap'): Promise<PickupRequest> {
  const { address_id } = (await phone.call(getAddressList, { page: 1, limit: 1 })).data.list[0]!
  const cart_id = carts as number[]
  const { data } = await phone.call(checkOrder, { cart_id, address_id, pay_type: 'storeItem' })
  const real_name_price = data?.postage_price ?? 0
  return { cart_id, address_id, true_pay_type, pay_type: 'storeItem', mark: [], real_name_price }
}

test('from the warehouse into a parcel: the postage is paid once, and the goods are gone', async () => {
  const { id } = own(5)
  const { cart_id } = await choose(phone, id, 2)
  expect((await phone.call(checkOrder, { cart_id: [cart_id!], pay_type: 'storeItem' })).data.postage_price).toBe(
    '10.00',
  )
  const request = await pickup([cart_id])
  // The postage is 10.00, so a request that still says 5.00 is turned down and takes no goods.
  expect((await phone.call(newtihuo, { ...request, real_name_price: '5.00' })).message).toContain('价格已更新')
  const { result } = (await phone.call(newtihuo, request)).data
  // Five less two: the goods leave with the order, before the postage is paid.
  expect(await count()).toBe(3)
  const again = await phone.call(newtihuo, request) // the reply had been lost
  // The same request gives the same order again instead of a second one, so the two pieces aren't
  // taken twice.
  expect(again.data.result.order_id).toBe(result.order_id)
  const next = await choose(phone, id)
  // more replaces parts of the request, such as the address, to see which change costs postage
  // again.
  const postage = async (more = {}) => {
    const { cart_id, address_id } = { ...(await pickup([next.cart_id])), ...more }
    return (await phone.call(checkOrder, { cart_id, address_id, pay_type: 'storeItem' })).data.postage_price
  }
  // The first order isn't paid yet, so there is no parcel to join.
  expect(await postage()).toBe('10.00')
  await phone.call(orderPay, result.order_id!, { type: 'balance' })
  expect(await postage(), 'joins the parcel that waits').toBe('0.00')
  const elsewhere = { province: '浙江省', city: '杭州市', district: '西湖区', detail: '文三路 1 号', city_id: 1 }
  const { id: address_id } = (await phone.call(editAddress, { ...elsewhere, real_name: '阿树', phone: PHONES.buyer }))
    .data
  // A parcel to another address can't be shared.
  expect(await postage({ address_id })).toBe('10.00')
  await phone.post('/control/ship', { order_id: result.order_id })
  // What has been shipped can't take anything more, so the full postage is back.
  expect(await postage()).toBe('10.00')
  const [order] = (await phone.call(getOrderList, { page: 1, limit: 1, status: 1 })).data.list
  expect(order).toMatchObject({ pay_price: '10.00', total_num: 2 })
  // Still three: next lies in the cart, and that takes nothing out of the warehouse.
  expect(await count()).toBe(3)
})

test('three pieces or more travel for free, and are ordered at once', async () => {
  const { id } = own(3)
  const { cart_id } = await choose(phone, id, 3)
  // With no postage to pay, the order needs no way of paying and is a success at once.
  expect((await phone.call(newtihuo, await pickup([cart_id], ''))).data.status).toBe('success')
  expect(await count()).toBe(0)
})

test('an unpaid pickup gives everything back, by hand or by time', async () => {
  const { id } = own(2)
  const order = async () => {
    const { cart_id } = await choose(phone, id)
    return (await phone.call(newtihuo, await pickup([cart_id]))).data.result.order_id!
  }
  await phone.call(unOrderCancel, await order())
  expect(await count()).toBe(2)
  // The countdown is in seconds, about 900; rounding to minutes absorbs the moments the test
  // itself has taken.
  const left = (await phone.call(queryOrderStatus, await order())).data.count_down_pay
  expect(Math.round(left / 60)).toBe(15)
  // The piece is out of the warehouse for as long as the order waits for its money.
  expect(await count()).toBe(1)
  await phone.post('/control/clock', { ahead: 15 * 60 + 1 })
  expect(await count()).toBe(2)
  // The returned piece joins the entry it came from and doesn't lie beside it as a second one.
  expect(entriesOf(world, ann.uid).filter(({ product_id }) => product_id === CARD)).toHaveLength(1)
})

test('whatever two phones want with a card at once, it ends with one owner', async () => {
  // Each way prepares everything first and returns its last step as a function, so that the test
  // can let two last steps meet. Sending a gift is mere preparation: the card changes hands when
  // friend accepts it.
  const ways: Record<string, (who: typeof phone, id: number) => Promise<() => Promise<{ status: number }>>> = {
    async ship(who, id) {
      const { cart_id } = await choose(who, id)
      const request = await pickup([cart_id])
      return () => who.call(newtihuo, request)
    },
    async give(who, id) {
      const { message } = await who.call(sendGift, CARD, { store_id: id, num: 1 })
      return () => friend.call(recStoreGift, message)
    },
    exchange: async (who) => () => who.call(sellGoods, CARD, { id: CARD, num: 1 }),
  }
  // Pairs each way with each, itself included: nine rounds, each starting with a single new card.
  for (const [first, one] of Object.entries(ways)) {
    for (const [second, other] of Object.entries(ways)) {
      const { id } = own()
      // friend keeps the cards of earlier rounds, so only the difference counts.
      const theirs = await count(friend)
      // Both are prepared before either is finished; otherwise the second would already fail while
      // preparing, and nothing would race.
      const both = [await one(phone, id), await other(otherPhone, id)]
      const [done, refused] = await Promise.all(both.map((go) => go()))
      // The step started first wins and the other is refused, whichever two ways meet.
      expect([done!.status, refused!.status === 200], `${first}, ${second}`).toEqual([200, false])
      expect(await count()).toBe(0)
      // The card reaches friend only where the gift came first; in the other rounds it was shipped
      // or exchanged.
      expect((await count(friend)) - theirs).toBe(first === 'give' ? 1 : 0)
    }
  }
})

test('the records of a gift say the same on both sides', async () => {
  const { id } = own(3)
  const offer = async (num: number) => (await phone.call(sendGift, CARD, { store_id: id, num })).message
  // Reduces each record to its number and status: 0 is open, 1 accepted, 2 expired.
  const records = async (who: typeof phone, type: 1 | 2) =>
    (await who.call(giftRecord, { type, page: 1, limit: 10 })).data.list.map(({ num, status }) => [num, status])
  await offer(1)
  const sent = await offer(2) // the count was changed before it was sent
  // The second offer replaces the first, so one record of two pieces remains.
  expect(await records(phone, 1)).toEqual([[2, 0]])
  const taken = await friend.call(recStoreGift, sent)
  expect(await friend.call(recStoreGift, sent), 'the first reply was lost').toEqual(taken)
  expect([await records(phone, 1), await records(friend, 2)]).toEqual([[[2, 1]], [[2, 1]]])
  await phone.post('/control/clock', { ahead: 120 })
  await offer(1)
  // More than a day, which is 86,400 seconds, even when counted from the 120 above.
  await phone.post('/control/clock', { ahead: 86_600 })
  expect(await records(phone, 1)).toEqual([
    [1, 2],
    [2, 1],
  ])
  // Of three cards two went to friend; the expired offer has left the third with ann.
  expect([await count(), await count(friend)]).toEqual([1, 2])
})

test('points are what the screens have shown', async () => {
  own(3, '10.00')
  own(1, '9.10', CARD + 1)
  // Reads the points from the user on the server, before and after, so the task has to be finished
  // in between.
  const earned = async (task: () => Promise<{ status: number }>) => {
    const before = ann.total_point
    expect((await task()).status).toBe(200)
    return ann.total_point - before
  }
  const rows = { ids: `${CARD},${CARD + 1}`, nums: '3,1' }
  // Three cards at 10.00 bring 23 together, and the one at 9.10 brings 7.
  expect(await earned(() => phone.call(allPointsRedemptionSearch, rows)), 'whole rows').toBe(23 + 7)
  own(3, '10.00')
  // Exchanged as pieces, the same three bring 7 each, so 21 and not 23: rounding is done per piece
  // here and per row above.
  expect(await earned(() => phone.call(sellStoreItemAll, { ids: `${CARD}`, nums: '3' })), 'pieces').toBe(7 * 3)
  for (const nums of ['0', '-1', '1.5', '']) {
    expect((await phone.call(sellStoreItemAll, { ids: `${CARD}`, nums })).status, nums).toBe(400)
  }
})

test('official goods and those of the merchants leave by their own ways', async () => {
  const [shirt, theirs] = [7003, 7021].map((id) => entriesOf(world, ann.uid).find((one) => one.product_id === id)!)
  expect(await choose(phone, shirt!.id, 1, 7003), 'without a size').toMatchObject({ status: 610 })
  expect(await choose(phone, theirs!.id, 4, 7021), 'beyond its limit').toMatchObject({ status: 610 })
  // The quantity is gathered from several entries of the same product, though the request names
  // one store_id.
  const { cart_id } = await choose(phone, theirs!.id, 3, 7021) // more than the first entry has
  const request = await pickup([cart_id], '')
  // The usual pickup refuses goods of a merchant, and must leave the cart as it was, since the
  // same request goes through the other way right after.
  expect((await phone.call(newtihuo, request)).status).toBe(400)
  expect((await phone.call(pickupMerchantGoods, request)).status).toBe(200)
})

test('a set becomes what it holds, and the newest lies on top', async () => {
  await phone.call(getStoreList, {})
  // A second later, the pieces get a newer time than what is already there, which makes their
  // place on top certain.
  await phone.post('/control/clock', { ahead: 1 })
  const pieces = (await phone.call(splitGoodsGroup, 7009, { product_id: 7009, num: 1 })).data
  const held = (await phone.call(getStoreList, { storeType: 1 })).data
  // One set was opened and one is left.
  expect(held.find(({ product_id }) => product_id === 7009)?.num).toBe(1)
  // The pieces lie in the same order as in the reply, before everything older.
  expect(held.slice(0, 3).map(({ product_id }) => product_id)).toEqual(pieces.map(({ product_id }) => product_id))
})
