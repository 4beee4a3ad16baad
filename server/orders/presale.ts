/*
 * Lets a buyer pay the rest of a presale after its deposit. The rest is an order of kind 'rest'
 * that points to the merchant's order by `rest_of`; when it is paid, the amount and the new status
 * are written to that order. The handler places it, or finds the one already there, and gives it
 * to `settle`. Refunds reach this second payment through `payRestBack`.
 */
import { presellOrderPay } from '../../src/api/checkout.ts'
import { ORDER_STATE } from '../../src/api/codes.ts'
import { settle } from '../core/checkout.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { merchantOf } from '../core/merchants.ts'
import { type Order, ordersOf, payable, payBack, placeOrder } from '../core/orders.ts'
import type { World } from '../core/world.ts'
import { allBought, type ShopOrder } from './records.ts'
import { own } from './state.ts'
import { finalStage } from './views.ts'

/** The rest of a presale is a payment of its own, for the order that its deposit has made. */
interface RestOrder extends Order {
  /**
   * The `order_id` of the merchant's order, not the number of the whole checkout.
   */
  rest_of: number
}
const rests = ordersOf<RestOrder>('rest')
const restOf = (world: World, { rest_of }: RestOrder) =>
  allBought(world).find(({ shop }) => shop.order_id === rest_of)!.shop

// The payment period is checked here as well as when the order is placed, since it can end in
// between. Paying adds to what the deposit has paid: 5000 and a rest of 15000 make 20000.
payable<RestOrder>('rest', {
  check(world, order) {
    if (finalStage(world, restOf(world, order)) !== 1) throw refuse(400, '不在尾款支付时间内，本次未扣款')
  },
  paid(world, order) {
    const shop = restOf(world, order)
    shop.status = 0
    shop.pay += order.pay
  },
  about(world, order) {
    const shop = restOf(world, order)
    const { name, product_id } = shop.items[0]!
    return { shop: merchantOf(world, shop).name, title: `${name}（尾款）`, num: 1, product_id }
  },
})

/** Pays back what it can out of that payment, and says how much. */
export function payRestBack(world: World, { order_id }: ShopOrder, amount: number): number {
  // Without a paid rest nothing is paid back and the result is 0.
  const paid = rests.all(world).find(({ rest_of, state }) => rest_of === order_id && state === 'paid')
  return paid ? payBack(world, paid, amount) : 0
}

answer(presellOrderPay, (call, id, { type }) => {
  const { world, user } = call
  const { order, shop } = own(world, user, id)
  const earlier = rests
    .all(world)
    .find(({ rest_of, state }) => rest_of === shop.order_id && ['unpaid', 'paid'].includes(state))
  // This must come before the check of the status: once the rest is paid the order is no longer
  // `restDue` and would be refused. It also keeps a second attempt from placing a second order.
  if (earlier) return settle(call, earlier, type)
  if (shop.status !== ORDER_STATE.restDue || finalStage(world, shop) !== 1) throw refuse(400, '不在尾款支付时间内')
  const { rest } = shop.presale!
  const terms = { rest_of: shop.order_id, goods: rest, pay: rest, address: order.address }
  return settle(call, placeOrder<RestOrder>('rest', world, user, terms), type)
})
