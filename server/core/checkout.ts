import {
  getPayOrder,
  groupOrderCheck,
  type OrderCreateRequest,
  orderRepay,
  queryOrderStatus,
  unOrderCancel,
} from '../../src/api/checkout.ts'
import { ORDER_PAID_BY } from '../../src/api/codes.ts'
import { moment, secondsTo } from './clock.ts'
import { control } from './control.ts'
import { answer, type Call, refuse, said } from './endpoints.ts'
import { cents, yuan } from './money.ts'
import {
  about,
  cancelOrder,
  canPay,
  expireOrder,
  findOrder,
  isKept,
  markPaid,
  type Order,
  orderOf,
  orderOfCart,
  payHere,
  placeOrder,
  type Terms,
} from './orders.ts'
import { launch } from './payPage.ts'

type Payment = Pick<OrderCreateRequest, 'pay_type' | 'real_name_price'>

/**
 * From carts to a paid order, for every area:
 *
 *     answer(orderCreateNoVerify, (call, request) => {
 *       const cart = carts.own(call.world, call.user, request.cart_id)
 *       return checkOut<DrawOrder>('draw', call, request, [cart.cart_id], () => ({ num: cart.num, ...priceOf(cart) }))
 *     })
 *
 * The last function says what is bought and what it costs, or refuses; it is not asked when a second tap or a lost reply
 * brings the same carts again. `settle` pays an order that has no carts.
 */
export function checkOut<O extends Order>(
  kind: string,
  call: Call,
  request: Payment,
  carts: number[],
  terms: () => Terms<O>,
) {
  const { world, user } = call
  const earlier = carts.map((cart_id) => orderOfCart(world, cart_id)).find((order) => order)
  if (earlier) {
    if (earlier.carts.length !== carts.length) throw refuse(400, '部分商品已下单，请重新选择')
    if (earlier.state !== 'paid') checkSeen(request, earlier.pay)
    return settle(call, earlier, request.pay_type)
  }
  const agreed = terms()
  checkSeen(request, agreed.pay)
  if (request.pay_type === 'balance' && !canPay(user, agreed.pay) && !isKept(kind)) {
    return said(TOO_LITTLE, { status: 'error', result: {} })
  }
  return settle(call, placeOrder<O>(kind, world, user, { ...agreed, carts }), request.pay_type)
}

const TOO_LITTLE = '点券余额不足，请选择其他支付方式'

/** Nobody pays another amount than the one they saw. */
function checkSeen({ real_name_price: seen }: Payment, amount: number): void {
  if (seen !== undefined && cents(seen) !== amount) throw refuse(400, '价格已更新，请重新确认订单')
}

const originOf = (headers: Headers) => {
  const host = headers.get('host') ?? 'localhost'
  const origin = headers.get('origin') ?? ''
  return URL.canParse(origin) && new URL(origin).host === host ? origin : `http://${host}`
}

/** Pays at once with the balance, or leads to the payment page. An order that is paid stays what it is. */
export function settle({ world, user, headers }: Call, order: Order, channel: string) {
  const result = { order_id: order.group_order_id, pay_price: yuan(order.pay) }
  if (order.state === 'paid') return said('购买成功！', { status: 'success', result })
  if (order.state !== 'unpaid') throw refuse(400, '订单已关闭，请重新下单')
  if (order.pay > 0 && channel !== 'balance') {
    const result = launch(world, order, channel || 'KjAliWap', originOf(headers))
    return said('请完成支付', { status: 'pay', result })
  }
  if (!canPay(user, order.pay)) {
    order.channel ||= 'balance' // an outside payment may still arrive
    return said(TOO_LITTLE, { status: 'PAY_ERROR', result })
  }
  payHere(world, user, order)
  return said('购买成功！', { status: 'success', result })
}

answer(
  orderRepay,
  (call, id, { type }): ReturnType<typeof settle> => settle(call, orderOf(call.world, call.user.uid, id), type),
)

const isPaid = (order: Order) => (order.state === 'paid' ? 1 : 0)
const payTime = ({ paid }: Order) => (paid ? moment(paid) : '')

answer(queryOrderStatus, ({ world, user }, id) => {
  const order = orderOf(world, user.uid, id)
  const { order_id, order_sn } = order
  return said(isPaid(order) ? '购买成功！' : '订单未支付', {
    orderList: [
      { order_id, order_sn, paid: isPaid(order), pay_time: payTime(order), create_time: moment(order.created) },
    ],
    group_order_id: order.group_order_id,
    group_order_sn: order_sn,
    count_down_pay: order.state === 'unpaid' ? secondsTo(world, order.payUntil) : 0,
  })
})

answer(groupOrderCheck, ({ world, user }, id) => {
  const order = orderOf(world, user.uid, id)
  const { num, product_id } = about(world, order)
  return {
    paid: isPaid(order),
    pay_price: yuan(order.pay),
    pay_type: order.channel,
    pay_time: payTime(order),
    uid: order.uid,
    order_id: order.group_order_id,
    group_order_sn: order.order_sn,
    total_num: num,
    product_id,
    collageOrder: { is_manghe: 0 as const },
  }
})

const PICKUP = { pay_type: ORDER_PAID_BY.pickup, pay_type_name: '仓库提取' }

answer(getPayOrder, ({ world, user }, id) => {
  const order = orderOf(world, user.uid, id)
  const { product_id, isPickup, isDraw } = about(world, order)
  return {
    paid: isPaid(order),
    pay_price: yuan(order.pay),
    pay_type: order.channel === 'balance' ? 0 : 1,
    pay_type_name: order.channel === 'balance' ? '点券支付' : '在线支付',
    ...(isPickup && PICKUP),
    create_time: moment(order.created),
    product_id,
    activity_type: 0,
    orderList: [{ order_id: order.order_id, is_manghe: isDraw ? 1 : 0 }],
    give_coupon: [],
  }
})

answer(unOrderCancel, ({ world, user }, id) => {
  cancelOrder(world, orderOf(world, user.uid, id))
  return said('取消订单成功')
})

/**
 *     POST /control/pay      { order_id }   the outside payment arrives
 *     POST /control/expire   { order_id }   the time to pay is over
 */
for (const [name, happen] of [
  ['pay', markPaid],
  ['expire', expireOrder],
] as const) {
  control(name, ({ world }, { order_id }) => {
    const order = findOrder(world, order_id)
    if (!order) throw new Error('No such order')
    happen(world, order)
    return { state: order.state }
  })
}
