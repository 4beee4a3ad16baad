/*
 * Moves a merchant's part on after payment, by hand or by the passing of time. bought runs pass
 * over all orders whenever they are read, and paidBy, own and shopsOrders build on it, so what
 * they return is up to date. dispatch, receive and handOut test the status first and throw before
 * anything changes.
 */
import { ORDER_STATE } from '../../src/api/codes.ts'
import { notMine, refuse } from '../core/endpoints.ts'
import { merchantsRunBy } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { notify } from '../service/messages.ts'
import { allBought, type Bought, type ShopOrder, sellerOf } from './records.ts'
import { CONFIRM_DAYS } from './views.ts'

/** What happens to a merchant's order once it is paid. */

const DAY = 86_400_000
const CONFIRM_TIME = CONFIRM_DAYS * DAY
const REVIEW_TIME = 7 * DAY

/** Brings it up to date: nobody's hand confirms a parcel of ten days ago, nor closes a presale. */
function pass(world: World, { shop }: Bought): void {
  const { sent, presale } = shop
  // The arrival is set to the moment it fell due, not to now, so the next step doesn't depend on
  // when someone looks.
  if (shop.status === ORDER_STATE.sent && sent && sent.time + CONFIRM_TIME <= world.now())
    receive(world, shop, sent.time + CONFIRM_TIME)
  // Coming second, it can finish a parcel in the same pass: with ten days to confirm, one sent 18
  // days ago arrived 8 days ago and is done.
  if (shop.status === ORDER_STATE.received && sent?.arrived && sent.arrived + REVIEW_TIME <= world.now())
    shop.status = ORDER_STATE.done
  if (shop.status === ORDER_STATE.restDue && presale && presale.ends <= world.now())
    shop.status = ORDER_STATE.restMissed
}

export function bought(world: World): Bought[] {
  const all = allBought(world)
  for (const one of all) pass(world, one)
  return all
}

export const paidBy = (world: World, { uid }: User) =>
  bought(world).filter(({ order, shop }) => order.uid === uid && order.paid > 0 && !shop.isDeleted)

export function own(world: World, user: User, id: unknown): Bought {
  const found = paidBy(world, user).find(({ shop }) => shop.order_id === Number(id))
  if (!found) throw notMine('订单不存在')
  return found
}

/** What the shops of this member of staff have sold. */
export function shopsOrders(world: World, user: User): Bought[] {
  const shops = merchantsRunBy(world, user).map(({ mer_id }) => mer_id)
  if (!shops.length) throw refuse(400, '您没有该商家的管理权限')
  return bought(world).filter(({ shop }) => shops.includes(shop.mer_id))
}

export function dispatch(world: World, { order, shop }: Bought, sent: Omit<NonNullable<ShopOrder['sent']>, 'time'>) {
  if (shop.status !== ORDER_STATE.unsent || !order.paid || shop.code) throw refuse(400, '该订单当前不能发货')
  if (shop.refund) throw refuse(400, '买家正在申请退款，请先处理')
  shop.status = ORDER_STATE.sent
  shop.delay = undefined
  shop.sent = { ...sent, time: world.now() }
  // Status and sent are already set when the seller's own shipped runs; a seller may have none.
  sellerOf(order).shipped?.(world, order, shop)
  const link = `/pages/users/goods_logistics/index?orderId=${shop.order_id}`
  notify(world, order.uid, 'logistics', '您的订单已发货', `${sent.name} ${sent.number}`, link, shop.items[0]!.image)
}

export function receive(world: World, shop: ShopOrder, time = world.now()): void {
  if (shop.status !== ORDER_STATE.sent) throw refuse(400, '该订单当前不能确认收货')
  shop.status = ORDER_STATE.received
  if (shop.sent) shop.sent.arrived = time
}

/** Goods that the buyer fetches. */
export function handOut(shop: ShopOrder): void {
  // Goods handed out go straight to done, so a second try with the same code is refused here.
  if (shop.status !== ORDER_STATE.unsent || !shop.code) throw refuse(400, '该订单已核销')
  shop.status = ORDER_STATE.done
}
