// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { balance } from '../../server/core/money.ts'
import { placeOrder } from '../../server/core/orders.ts'
import { PHONES, type User, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { allBought, type GoodsOrder, item, parcel, sells } from '../../server/orders/records.ts'
import { groupOrderCheck, orderPay, presellOrderPay } from '../../src/api/checkout.ts'
import {
  applyRefund,
  express,
  getOrderDetail,
  getOrderList,
  groupOrderList,
  orderData,
  orderTake,
  type RefundRequest,
  refundable,
  refundedOrders,
} from '../../src/api/orders.ts'
import { changeOrderPrice, refundShopOrder, shipOrder, shopOrder, shopOrders } from '../../src/api/shopOrders.ts'
import { browser } from './browser.ts'

/**
 * Follows an order of goods from payment through shipping, price changes and refunds, with a buyer
 * and a shop's staff acting on one world from two browsers. Orders are placed directly on the
 * server under the kind 'sample', whose callbacks write to the shared list told; the rest goes
 * through the client API. Money is checked as the change in the buyer's balance, in cents, while
 * the API speaks in yuan strings. A refund takes two steps in fixed order: the buyer asks for it,
 * then the staff agree to an amount.
 */
const WORLD = 'goods-orders'
/**
 * The shop that the merchant's login works for. Parts with another mer_id are out of its reach.
 */
const SHOP = 101
let world: World
let ann: User
const buyer = browser(WORLD)
const staff = browser(WORLD)

beforeEach(async () => {
  world = resetWorld(WORLD)
  // Read again after each reset, since a user from an earlier world would no longer show what is
  // paid.
  ann = userOfPhone(world, PHONES.buyer)!
  await buyer.logIn(PHONES.buyer)
  await staff.logIn(PHONES.merchant)
})

const told: string[] = []
// Registered once when the module loads, not for each test, so order has to empty the list itself.
sells<GoodsOrder>('sample', {
  shipped: (_, __, shop) => told.push(`shipped ${shop.mer_id}`),
  returned: (_, __, shop) => told.push(`returned ${shop.mer_id}`),
})
const GOODS = { product_id: 1, product_type: 0, store_name: '卡砖', image: '' }

/** Three pieces at 10.00 with 5.00 postage from the staffed shop, one at 20.00 from another. */
function order() {
  // Empties the array in place, because the callbacks hold on to this very one.
  told.length = 0
  const shops = [
    parcel({ mer_id: SHOP, items: [item(GOODS, 3, 1000)], pay: 3500, postage: 500 }),
    parcel({ mer_id: 102, items: [item(GOODS, 1, 2000)], pay: 2000 }),
  ]
  // The total has to agree with the parts: 3500 + 2000 = 5500, of which 500 is postage.
  const price = { goods: 5000, first: 0, reduction: 0, coupon: 0, pay: 5500 }
  return placeOrder<GoodsOrder>('sample', world, ann, { shops, ...price })
}

test('a checkout of two merchants is paid once, and then each ships its own part', async () => {
  const { group_order_id, shops } = order()
  const [mine, others] = shops
  // Taken after the order was placed, so it already counts as unpaid. Paying then removes one
  // unpaid order but adds two to be shipped, one for each merchant.
  const before = (await buyer.call(orderData)).data
  expect((await buyer.call(groupOrderList, { page: 1, limit: 20 })).data.list[0]).toMatchObject({ pay_price: '55.00' })
  const parcelFacts = { delivery_type: 'express', delivery_name: '顺丰速运', delivery_id: 'SF12345678' } as const
  const ship = async (id: number) => (await staff.call(shipOrder, id, parcelFacts)).status
  expect(await ship(mine!.order_id), 'unpaid').toBe(400)

  await buyer.call(orderPay, group_order_id, { type: 'balance' })
  const after = (await buyer.call(orderData)).data
  expect([after.noPay, after.noPostage]).toEqual([before.noPay - 1, before.noPostage + 2])
  expect(await ship(others!.order_id), "another shop's").toBe(400)
  // The calls run in order; the second is refused because the part is already on its way, and told
  // must hold a single entry.
  expect([await ship(mine!.order_id), await ship(mine!.order_id)], 'twice').toEqual([200, 400])
  expect(told).toEqual([`shipped ${SHOP}`])

  const tracking = (await buyer.call(express, mine!.order_id)).data
  expect(tracking).toMatchObject({ order: { delivery_id: 'SF12345678' }, express: [{}] })
  expect((await buyer.call(orderTake, mine!.order_id)).status).toBe(200)
  expect((await buyer.call(getOrderDetail, mine!.order_id)).data.status).toBe(2)
  // Receiving one merchant's part leaves the other's waiting to be shipped.
  expect((await buyer.call(getOrderDetail, others!.order_id)).data.status).toBe(0)
})

test('a merchant lowers a price but never raises it, and the buyer pays what stands then', async () => {
  const { group_order_id, shops } = order()
  const change = async (pay_price: string) =>
    (await staff.call(changeOrderPrice, shops[0]!.order_id, { pay_price })).status
  // The limit is the original 35.00, not the last price: after 20 the shop may still go back up to
  // 30. One cent above the limit is refused, and so is zero.
  expect([await change('35.01'), await change('0'), await change('20'), await change('30')]).toEqual([
    400, 400, 200, 200,
  ])
  const before = balance(ann, 'money')
  await buyer.call(orderPay, group_order_id, { type: 'balance' })
  // 30.00 for the changed part and 20.00 for the other one.
  expect(balance(ann, 'money')).toBe(before - 5000)
  expect(await change('10'), 'paid').toBe(400)
})

test('a refund pays back what was asked for, once, and no more than the goods have cost', async () => {
  const { group_order_id, shops } = order()
  const id = shops[0]!.order_id
  await buyer.call(orderPay, group_order_id, { type: 'balance' })
  const before = balance(ann, 'money')
  const request = { refund_type: 1, refund_message: '其他原因', mark: '' } as const
  const ask = async (more: Pick<RefundRequest, 'refund_price' | 'num'>) =>
    (await buyer.call(applyRefund, id, { ...request, ...more })).status
  const agree = async (refund_price: string) => (await staff.call(refundShopOrder, id, { refund_price })).status

  expect(await agree('1'), 'nobody has asked').toBe(400)
  // One piece has cost 10.00, so a cent more is too much, and there are three pieces, not four.
  expect([await ask({ refund_price: '10.01', num: 1 }), await ask({ refund_price: '5', num: 4 })]).toEqual([400, 400])
  // A second request is refused while the first is still open.
  expect([await ask({ refund_price: '10', num: 1 }), await ask({ refund_price: '10', num: 1 })]).toEqual([200, 400])
  expect((await staff.call(shopOrder, id)).data).toMatchObject({ types: -1, refund: { refund_price: '10.00' } })
  // The staff can't give more than was asked for, and once they have agreed the request is closed.
  expect([await agree('10.01'), await agree('10'), await agree('10')]).toEqual([400, 200, 400])
  expect(balance(ann, 'money')).toBe(before + 1000)
  // A part has come back, so the order goes on with status 0. When the rest follows, it turns to
  // -1 and the item's is_refund goes from 2 to 3.
  expect((await buyer.call(getOrderDetail, id)).data).toMatchObject({ status: 0, orderProduct: [{ is_refund: 2 }] })

  const { refund_price } = (await buyer.call(refundable, id)).data
  expect(await ask({ refund_price })).toBe(200)
  expect(await agree(String(refund_price))).toBe(200)
  expect((await buyer.call(getOrderDetail, id)).data).toMatchObject({ status: -1, orderProduct: [{ is_refund: 3 }] })
  // The callback runs when the whole part has come back, and not already for the first piece.
  expect(told).toEqual([`returned ${SHOP}`])
  expect(balance(ann, 'money')).toBe(before + 3500)
})

/** Pays for an order of the staffed shop, and lets refunds run through. */
async function bought(part: Parameters<typeof parcel>[0]) {
  const price = { goods: 0, first: 0, reduction: 0, coupon: 0, pay: part.pay }
  const { group_order_id, order_id } = placeOrder<GoodsOrder>('sample', world, ann, { shops: [parcel(part)], ...price })
  // Noted before the payment, so that cost gives what was paid less what has come back.
  const money = balance(ann, 'money')
  await buyer.call(orderPay, group_order_id, { type: 'balance' })
  return {
    order_id,
    // Plays both sides of a refund. A refused request returns its message; otherwise the result is
    // the order's status followed by the pieces of each item that can still be refunded, so [0, 1,
    // 3] is a running order with all four pieces left.
    async refund(refund_price: string, more: Partial<RefundRequest> = {}) {
      const request = { refund_type: 1, refund_message: '其他原因', mark: '', refund_price, ...more } as const
      const asked = await buyer.call(applyRefund, order_id, request)
      if (asked.status !== 200) return asked.message
      await staff.call(refundShopOrder, order_id, { refund_price })
      const { status, orderProduct } = (await buyer.call(getOrderDetail, order_id)).data
      return [status, ...orderProduct.map(({ refund_num }) => refund_num)]
    },
    prices: async () => (await buyer.call(refundable, order_id)).data,
    /** What it has cost so far. */
    cost: () => money - balance(ann, 'money'),
  }
}
const bag = { ...GOODS, product_id: 2 }

test('less than the full amount is money back for a part: the goods stay ordered until the rest comes back', async () => {
  // 168.00 + 3 × 12.50 + 8.00 postage
  const items = [item(GOODS, 1, 16800), item(bag, 3, 1250)]
  const { refund, prices, cost } = await bought({ mer_id: SHOP, items, pay: 21350, postage: 800 })
  // The amount equals the price of one bag, but no num was given, so no piece is taken out of the
  // order.
  expect(await refund('12.50')).toEqual([0, 1, 3])
  expect(cost()).toBe(20100)
  const [shown] = (await buyer.call(getOrderList, { status: 0, page: 1, limit: 1 })).data.list
  // A refund for the order as a whole marks both items, not just the one whose price it matches.
  expect(shown!.orderProduct.map(({ is_refund }) => is_refund)).toEqual([2, 2])
  expect((await buyer.call(refundedOrders, { page: 1, limit: 1 })).data.list).toMatchObject([
    { _status: { _type: -2, _title: '部分退款' }, cartInfo: [{}, {}] },
  ])
  // 213.50 − 12.50 leaves 201.00. A cent more is refused with a message that names this limit.
  expect(await prices()).toMatchObject({ refund_price: '201.00' })
  expect(await refund('201.01')).toContain('201.00')
  expect(await refund('201')).toEqual([-1, 0, 0])
  expect(cost()).toBe(0)
})

test('piece by piece all that was paid comes back, postage and odd cents included', async () => {
  // 3 × 10.00 − 5.00 coupon + 8.00 postage: a piece has cost 8.33
  const part = { mer_id: SHOP, items: [item(GOODS, 3, 1000)], pay: 3300, postage: 800, coupon: 500 }
  const { refund, prices, cost } = await bought(part)
  // (30.00 − 5.00) / 3 is 8.33, and two pieces make 16.66. All three give 33.00, which adds the
  // odd cent and the 8.00 postage.
  expect((await prices()).prices).toEqual(['8.33', '16.66', '33.00'])
  expect(await refund('8.33', { num: 1 })).toEqual([0, 2])
  // The price for all remaining pieces is whatever is left of the payment: 33.00 − 8.33 = 24.67.
  expect((await prices()).prices).toEqual(['8.33', '24.67'])
  // Less than a piece has cost is money back alone, so there are still two pieces.
  expect(await refund('5', { num: 1 }), 'a part of its price').toEqual([0, 2])
  expect(await refund('8.33', { num: 1 })).toEqual([0, 1])
  // 33.00 − 8.33 − 5.00 − 8.33 leaves 11.34 for the last piece.
  expect(await refund('11.34', { num: 1 })).toEqual([-1, 0])
  expect(cost()).toBe(0)
})

test('the postage of a parcel that was sent stays paid, and goods that were sent back leave the order for any amount', async () => {
  const items = [item(GOODS, 1, 2000), item(bag, 1, 1000)]
  const { order_id, refund, prices, cost } = await bought({ mer_id: SHOP, items, pay: 3800, postage: 800 })
  // Must come before the prices are read: once the parcel is sent, its 8.00 postage is no longer
  // refundable, and 30.00 of the 38.00 remains.
  await buyer.post('/control/ship', { order_id })
  expect((await prices()).refund_price).toBe('30.00')
  // With refund_type 2 the goods are sent back, so both items leave the order although 25 is less
  // than their price. The buyer has then paid 13.00.
  expect(await refund('25', { refund_type: 2 })).toEqual([-1, 0, 0])
  expect(cost()).toBe(1300)
})

test("a presale's deposit and its rest both come back", async () => {
  const { list } = (await buyer.call(getOrderList, { status: 10, page: 1, limit: 20 })).data
  // An activeStatus of 1 means the rest can be paid now.
  const due = list.find(({ presellOrder }) => presellOrder?.activeStatus === 1)!
  const { order, shop } = allBought(world).find(({ shop }) => shop.order_id === due.order_id)!
  // The deposit has to count as paid from the balance to come back there, and the part has to
  // belong to the staffed shop, or the merchant could not agree to the refund.
  order.channel = 'balance'
  shop.mer_id = SHOP
  const money = balance(ann, 'money')
  await buyer.call(presellOrderPay, due.order_id, { type: 'balance' })
  const request = { refund_type: 1, refund_message: '其他原因', mark: '', refund_price: '1280' } as const
  expect((await buyer.call(applyRefund, due.order_id, request)).status).toBe(200)
  await staff.call(refundShopOrder, due.order_id, { refund_price: '1280' })
  // The balance was noted after the deposit but before the rest. 980.00 goes out and 1280.00 comes
  // back, which leaves the deposit of 300.00 as the gain.
  expect(balance(ann, 'money')).toBe(money + 30000)
})

test("a presale's rest is paid once, while its time lasts", async () => {
  const { list } = (await buyer.call(getOrderList, { status: 10, page: 1, limit: 20 })).data
  const due = list.find(({ presellOrder }) => presellOrder?.activeStatus === 1)!
  const early = list.find(({ presellOrder }) => presellOrder?.activeStatus === 0)!
  const pay = (id: typeof due.order_id) => buyer.call(presellOrderPay, id, { type: 'balance' })
  const before = balance(ann, 'money')
  // The time to pay this rest has not begun yet, so it is refused and nothing is charged.
  expect((await pay(early.order_id)).status).toBe(400)
  const paid = (await pay(due.order_id)).data
  // Paying again must not charge again: the balance falls by 980.00 once.
  await pay(due.order_id)
  expect(balance(ann, 'money')).toBe(before - 98000)
  expect((await buyer.call(groupOrderCheck, paid.result.order_id!)).data.paid).toBe(1)
  expect((await buyer.call(getOrderDetail, due.order_id)).data.status).toBe(0)
  // The clock goes twelve days ahead in seconds. By then the other presale's rest is still unpaid
  // and its time is over, which turns its status to 11.
  await buyer.post('/control/clock', { ahead: 12 * 86400 })
  expect((await buyer.call(getOrderDetail, early.order_id)).data.status).toBe(11)
})

test('only the staff of a shop see its orders', async () => {
  const query = { status: '', keyword: '', page: 1, limit: 100 } as const
  expect((await buyer.call(shopOrders, query)).status).toBe(400)
  const { list, count } = (await staff.call(shopOrders, query)).data
  // The page is cut off at the limit of 100, while count gives the number of all matching orders.
  expect(list).toHaveLength(100)
  expect(count).toBeGreaterThan(100)
})
