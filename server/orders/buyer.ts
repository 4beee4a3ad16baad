/*
 * Answers the buyer's calls about orders: lists, details, tracking, receipt, deletion and delayed
 * shipping. A checkout that isn't paid is handled whole, as one group order; once paid, each
 * merchant's part is an order of its own. That is why there are two lists, one from `unpaid` and
 * one from `paidBy`. Calls about a single paid order find it through `own` first. The counters use
 * the same filters as the lists, so their numbers agree.
 */
import { ORDER_STATE } from '../../src/api/codes.ts'
import {
  delayApi,
  express,
  getOrderDetail,
  getOrderList,
  groupOrderDetail,
  groupOrderList,
  orderDel,
  orderTake,
  verifyCode,
} from '../../src/api/orders.ts'
import { count } from '../core/counters.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { allBought, type GoodsOrder } from './records.ts'
import { own, paidBy, receive } from './state.ts'
import { stationsOf } from './tracking.ts'
import { checkoutOf, recordOf } from './views.ts'

/** The buyer's side. */

const ALL = -2
/**
 * The status may come as text, so it is converted before comparing. -2 lets every paid order
 * through; a missing status becomes NaN and matches none.
 */
const withStatus = (world: World, user: User, status: unknown) =>
  paidBy(world, user).filter(({ shop }) => Number(status) === ALL || shop.status === Number(status))

// `count` is the length before paging, so it stays the same from page to page.
answer(getOrderList, ({ world, user }, { status, ...paging }) => {
  const all = withStatus(world, user, status)
  return { list: paged(all, paging, 20).map((one) => recordOf(world, one)), count: all.length }
})

/**
 * `allBought` has a row for each merchant, so a checkout with three merchants yields the same
 * order three times. The set keeps one of them and the sequence, newest first.
 */
const unpaid = (world: World, { uid }: User): GoodsOrder[] => [
  ...new Set(allBought(world).flatMap(({ order }) => (order.uid === uid && order.state === 'unpaid' ? [order] : []))),
]
answer(groupOrderList, ({ world, user }, paging) => ({
  list: paged(unpaid(world, user), paging, 20).map((order) => checkoutOf(world, order)),
}))
// Searching only the user's unpaid orders means that a paid one, a closed one and somebody else's
// are refused alike.
answer(groupOrderDetail, ({ world, user }, id) => {
  const order = unpaid(world, user).find(({ group_order_id }) => group_order_id === Number(id))
  if (!order) throw refuse(400, '订单已支付或已关闭')
  return checkoutOf(world, order)
})

count('all', (world, user) => paidBy(world, user).length)
count('noPay', (world, user) => unpaid(world, user).length)
count('noPostage', (world, user) => withStatus(world, user, ORDER_STATE.unsent).length)
count('noDeliver', (world, user) => withStatus(world, user, ORDER_STATE.sent).length)

answer(getOrderDetail, ({ world, user }, id) => recordOf(world, own(world, user, id)))
answer(verifyCode, ({ world, user }, id) => ({ qrcode: picture('code', own(world, user, id).shop.code ?? '') }))
answer(express, ({ world, user }, id) => {
  const found = own(world, user, id)
  return { order: recordOf(world, found), express: stationsOf(world, found.order, found.shop) }
})

answer(orderTake, ({ world, user }, id) => receive(world, own(world, user, id).shop))

/**
 * Only orders in one of these states can be deleted.
 */
const OVER = [ORDER_STATE.done, ORDER_STATE.restMissed, ORDER_STATE.refunded, ORDER_STATE.revoked]
answer(orderDel, ({ world, user }, id) => {
  const { shop } = own(world, user, id)
  if (!OVER.includes(shop.status)) throw refuse(400, '进行中的订单不能删除')
  // The order is only marked and its record stays.
  shop.isDeleted = true
  return said(shop.status === ORDER_STATE.restMissed ? '订单已取消' : '删除成功')
})

/** The merchant sees that the buyer has urged it; a refused delay is over. */
answer(delayApi, ({ world, user }, { order_id, opt_type }) => {
  const { shop } = own(world, user, order_id)
  // The request must match the delay that is set: 1 urges and leaves 0, 2 refuses and removes the
  // delay. Sending the same request again is therefore refused.
  if (shop.delay !== Number(opt_type)) throw refuse(400, '该订单没有延迟发货')
  shop.delay = Number(opt_type) === 1 ? 0 : undefined
})
