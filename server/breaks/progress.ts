/*
 * Tells a buyer how an order stands after it was placed, lets them cancel it, and feeds two
 * counters of their account page. Each handler looks the order up with the id and the buyer's own
 * uid before it uses it. The replies overlap but name and code their fields differently, so a
 * change to one does not carry over to the others.
 */
import { queryOrderStatus } from '../../src/api/cart.ts'
import { getPayOrder, groupOrderCheck, unOrderCancel } from '../../src/api/order.ts'
import { count } from '../counters.ts'
import { answer, said } from '../endpoints.ts'
import { moment } from '../time.ts'
import type { User } from '../users.ts'
import type { World } from '../world.ts'
import { passTime } from './life.ts'
import { yuan } from './pricing.ts'
import { cancel } from './purchase.ts'
import { CARD_KEY, LUCKY_BOX } from './records.ts'
import { findBreak, orderOf, orders } from './state.ts'
import { isUnpaid, stateOf } from './stock.ts'
import { on } from './views.ts'

/** How an order stands. */

answer(queryOrderStatus, ({ world, user }, id) => {
  // Has to come before the order is read, so that whatever falls due by now already shows in this
  // reply.
  passTime(world)
  const order = orderOf(world, id, user.uid)
  const isPaid = order.state === 'paid'
  // The countdown turns milliseconds into seconds and rounds up: 61,200 ms left give 62, and it
  // does not reach 0 while time remains.
  const reply = {
    orderList: [
      {
        order_id: order.order_id,
        order_sn: order.order_sn,
        paid: on(isPaid),
        pay_time: order.paid ? moment(order.paid) : '',
        create_time: moment(order.created),
      },
    ],
    group_order_id: order.group_order_id,
    group_order_sn: order.order_sn,
    count_down_pay: isUnpaid(world, order) ? Math.ceil((order.payUntil - world.now()) / 1000) : 0,
  }
  return said(isPaid ? '购买成功！' : '订单未支付', reply)
})

answer(groupOrderCheck, ({ world, user }, id) => {
  const order = orderOf(world, id, user.uid)
  // Here order_id carries the group order's id and pay_type the channel as stored, while
  // getPayOrder sends order_id itself and a number.
  return {
    paid: on(order.state === 'paid'),
    pay_price: yuan(order.pay),
    pay_type: order.channel,
    pay_time: order.paid ? moment(order.paid) : '',
    uid: order.uid,
    order_id: order.group_order_id,
    group_order_sn: order.order_sn,
    total_num: order.choice.num,
    product_id: order.product_id,
    collageOrder: { is_manghe: 0 as const },
  }
})

answer(getPayOrder, ({ world, user }, id) => {
  const order = orderOf(world, id, user.uid)
  return {
    paid: on(order.state === 'paid'),
    pay_price: yuan(order.pay),
    pay_type: order.channel === 'balance' ? 0 : 1,
    pay_type_name: order.channel === 'balance' ? '点券支付' : '在线支付',
    create_time: moment(order.created),
    product_id: order.product_id,
    activity_type: 0,
    orderList: [{ order_id: order.order_id }],
    give_coupon: [],
  }
})

answer(unOrderCancel, ({ world, user }, id) => {
  cancel(world, orderOf(world, id, user.uid))
  return said('取消订单成功')
})

/** The "我的" tab counts paid purchases whose break has not been opened yet. */
const running = (kind: number) => (world: World, user: User) =>
  Object.values(orders(world)).filter(
    (order) =>
      order.uid === user.uid &&
      stateOf(world, order) === 'paid' &&
      findBreak(world, order.product_id)?.product_type === kind,
  ).length
// Orders are counted, not shares: one order for five shares adds 1. An order whose break is not
// found matches neither kind and drops out.
count('openCardCount', running(CARD_KEY))
count('fuBoxCount', running(LUCKY_BOX))
