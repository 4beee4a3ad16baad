// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { held } from '../../server/core/coupons.ts'
import { entriesOf } from '../../server/core/holdings.ts'
import { balance, sum } from '../../server/core/money.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World, worldOf } from '../../server/core/world.ts'
import { squads } from '../../server/pet/collection.ts'
import { orderConfirm, orderCreateNoVerify, postCartAddNoVerify, queryOrderStatus } from '../../src/api/checkout.ts'
import { couponCenterList } from '../../src/api/coupons.ts'
import {
  exchangeCoupons,
  firstFreeOpen,
  getBlessPetList,
  getBlessProduct,
  getPetBuyRecordList,
  getUserBlessPet,
} from '../../src/api/draws.ts'
import { exchangeGoldGoods, findPieceProfitList, goldsChangeList } from '../../src/api/points.ts'
import { couponMap } from '../../src/components/checkout/prices.ts'
import { browser } from './browser.ts'

const WORLD = 'pet'
let world: World
const ann = browser(WORLD)
/**
 * Looked up anew on each call, because world is only set in beforeEach; a record fetched while the
 * module loads would find it undefined.
 */
const user = () => userOfPhone(world, PHONES.buyer)!

beforeEach(async () => {
  resetWorld(WORLD)
  world = worldOf(WORLD)
  await ann.logIn(PHONES.buyer)
})

/**
 * Walks the checkout in the order the server needs: the cart entry gives cart_id, the confirmation
 * of that cart gives order_price, order_type and the coupons, and all of these go into the new
 * order. The order is still unpaid when its id comes back.
 */
async function order(pay_type: string) {
  const { product_id } = (await ann.call(getBlessProduct)).data
  const entry = { product_id, product_type: 13, product_attr_unique: '', cart_num: 1, is_new: 1 } as const
  const { cart_id } = (await ann.call(postCartAddNoVerify, entry)).data
  const checked = (await ann.call(orderConfirm, { cart_id: [cart_id], address_id: null, pay_type: '' })).data
  const reply = await ann.call(orderCreateNoVerify, {
    cart_id: [cart_id],
    address_id: null,
    coupon: couponMap(checked.order, product_id),
    pay_type,
    mark: {},
    order_type: checked.order_type,
    take: [],
    receipt_data: {},
    product_key: 'no',
    is_fast_group: 0,
    real_name_price: checked.order_price,
  })
  return reply.data.result.order_id!
}

test('the first blessing is free, the next ones bring a squad once they are paid', async () => {
  // The queue is used up from the front: the free opening takes the first name, the paid order the
  // second.
  await ann.post('/control/pet', { next: ['荷塘蛙', '金焰狮王'] })
  expect((await ann.call(getBlessProduct)).data.is_first_free).toBe(1)
  expect((await ann.call(firstFreeOpen)).data.pet_name).toBe('荷塘蛙')
  // The free opening is spent by now, so the same call has to be refused.
  expect((await ann.call(firstFreeOpen)).status).toBe(400)

  const order_id = await order('alipayWap')
  // An unpaid order changes nothing yet: the pet of the free opening is still the current one.
  expect((await ann.call(getUserBlessPet)).data.pet_name).toBe('荷塘蛙')
  await ann.post('/control/pay', { order_id })
  expect(Number((await ann.call(queryOrderStatus, order_id)).data.orderList[0]!.paid)).toBe(1)
  expect((await ann.call(getUserBlessPet)).data.pet_name).toBe('金焰狮王')
  const rows = (await ann.call(getPetBuyRecordList, { page: 1, limit: 20 })).data
  // The paid purchase comes first and the free one, with a price of 0, second.
  expect(rows.map(({ pay_price }) => Number(pay_price) > 0)).toEqual([true, false])

  // 25 * 3600 is 90000 seconds, an hour more than a day. The current blessing has then run out,
  // which shows as id 0, while both pets still count in the collection.
  await ann.post('/control/clock', { ahead: 25 * 3600 })
  expect((await ann.call(getUserBlessPet)).data.id).toBe(0)
  expect((await ann.call(getBlessPetList)).data.blessPetLightCount).toBe(2)
})

test('a full collection is worth one coupon, which nobody can claim otherwise', async () => {
  // The weights are fractions added as floats, so their sum may miss 1 by a rounding error.
  expect(sum(squads.map(({ weight_rate }) => weight_rate))).toBeCloseTo(1)
  await ann.post('/control/pet', { lit: 1 })
  expect((await ann.call(exchangeCoupons)).status).toBe(400)
  await ann.post('/control/pet', { lit: 0 })
  // Counted just before the two exchanges, so that the difference of one below covers both: the
  // refused second call must not add a coupon.
  const before = held(world, user().uid).length
  expect((await ann.call(exchangeCoupons)).status).toBe(200)
  expect((await ann.call(exchangeCoupons)).status).toBe(400)
  expect(held(world, user().uid)).toHaveLength(before + 1)
  const { list } = (await ann.call(couponCenterList, { page: 1, limit: 100, type: 0 } as never)).data
  expect(list.map(({ coupon_name }) => coupon_name)).not.toContain('助威团全收集奖励')
})

test('gold leaves the purse and lies in the warehouse, or nothing happens', async () => {
  const goods = (await ann.call(goldsChangeList)).data
  // Relies on the order of the goods: the first is affordable, the third costs more than the buyer
  // has.
  const [bead, , pendant] = goods
  const had = balance(user(), 'pieces')
  const before = entriesOf(world, user().uid).length
  // The refused exchange runs first, while the purse is untouched, so the balance can be compared
  // with had directly.
  expect((await ann.call(exchangeGoldGoods, pendant!.product_id)).message).toBe('黄金碎片不足')
  expect(balance(user(), 'pieces')).toBe(had)
  expect((await ann.call(exchangeGoldGoods, bead!.product_id)).status).toBe(200)
  expect(entriesOf(world, user().uid)).toHaveLength(before + 1)

  const { task_gold_piece, list, goldPieceList } = (await ann.call(findPieceProfitList)).data
  expect(task_gold_piece).toBe(had - bead!.piece_number)
  // The rows of both lists add up to the balance, so whatever an exchange takes from the purse has
  // to lower this sum too.
  expect(sum([...list, ...goldPieceList].map(({ piece_number }) => piece_number))).toBe(task_gold_piece)
})
