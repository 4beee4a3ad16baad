import { orderRepay } from '../../src/api/cart.ts'
import { buyStoreItemNoVerify, type OrderCreateRequest, orderCreateNoVerify } from '../../src/api/order.ts'
import { configuration } from '../config.ts'
import { answer, refuse, said } from '../endpoints.ts'
import type { User } from '../users.ts'
import type { World } from '../world.ts'
import { addressOf } from './addresses.ts'
import { cartOf, cartsFor, createCart, orderOfCart, priceFor } from './checkout.ts'
import { checkPurchase, linesOf, readChoice } from './choice.ts'
import { checkFree } from './invitations.ts'
import { passTime } from './life.ts'
import { launch } from './payment.ts'
import { cents, goodsOf, yuan } from './pricing.ts'
import { checkPoints, payWithBalance, payWithPoints, placeOrder } from './purchase.ts'
import { type Break, type Choice, LUCKY_BOX, type Order } from './records.ts'
import { OFFICIAL_SHOP, shuffled } from './seed.ts'
import { breakOf, findBreak, orderOf } from './state.ts'
import { boxesOf, isAvailable, isUnpaid } from './stock.ts'

/** From a cart to a paid order. */

const BOXES_TAKEN = 230726
const originOf = (headers: Headers) => {
  const host = headers.get('host') ?? 'localhost'
  const origin = headers.get('origin') ?? ''
  return URL.canParse(origin) && new URL(origin).host === host ? origin : `http://${host}`
}

/** The coupon that a request names: one for each merchant, or a single choice for an order that is free. */
function namedCoupon(coupon: OrderCreateRequest['coupon'], product: Break): number {
  const all = (coupon ?? {}) as Record<string, unknown>
  const choice = (all[product.mer_id] ?? all) as {
    general?: unknown
    store?: unknown
    product?: Record<string, unknown>
  }
  return Number(choice.general || choice.store || choice.product?.[product.product_id]) || 0
}

/** Lucky boxes that were taken meanwhile: the buyer is asked whether any others will do. */
function settled(world: World, user: User, product: Break, choice: Choice, anyBoxes: boolean): Choice {
  if (product.product_type !== LUCKY_BOX || isAvailable(world, product, choice, user.uid)) return choice
  if (!anyBoxes) throw refuse(BOXES_TAKEN, '选择的盒子已被抢')
  const { sold, held } = boxesOf(world, product, user.uid)
  const taken = new Set([...sold, ...held])
  const free = product.keys.map((_, index) => index + 1).filter((box) => !taken.has(box))
  const kept = (choice.boxes ?? []).filter((box) => !taken.has(box))
  const others = shuffled(
    world.random,
    free.filter((box) => !kept.includes(box)),
  )
  const boxes = [...kept, ...others].slice(0, choice.num)
  return boxes.length === choice.num ? { num: boxes.length, boxes } : choice
}

const canPay = (user: User, amount: number) => cents(user.now_money) >= amount
const tooLittle = () => said('点券余额不足，请选择其他支付方式', { status: 'error', result: {} })

/** Pays at once with the balance, or leads to the payment page. An order that is paid stays what it is. */
function pay(world: World, user: User, order: Order, channel: string, headers: Headers) {
  const result = { order_id: order.group_order_id, pay_price: yuan(order.pay) }
  if (order.state === 'paid') return said('购买成功！', { status: 'success', result })
  if (!isUnpaid(world, order)) throw refuse(400, '订单已关闭，请重新下单')
  if (order.pay > 0 && channel !== 'balance') {
    return said('请完成支付', { status: 'pay', result: launch(order, channel || 'KjAliWap', originOf(headers)) })
  }
  if (!canPay(user, order.pay)) return tooLittle()
  payWithBalance(world, user, order)
  return said('购买成功！', { status: 'success', result })
}

/** Nobody pays another amount than the one they saw. */
function checkSeen({ real_name_price: seen }: OrderCreateRequest, amount: number): void {
  if (seen !== undefined && cents(seen) !== amount) throw refuse(400, '价格已更新，请重新确认订单')
}

answer(orderCreateNoVerify, ({ world, user, headers }, request) => {
  passTime(world)
  const cart = cartOf(world, user, request.cart_id)
  // Whoever takes it for free must not be charged.
  if (request.act_id && !cart.isFree) throw refuse(400, '活动已结束')
  const earlier = orderOfCart(world, cart)
  if (earlier) {
    // a second tap, or a reply that was lost
    if (earlier.state !== 'paid') checkSeen(request, earlier.pay)
    return pay(world, user, earlier, request.pay_type, headers)
  }

  const product = breakOf(world, cart.product_id)
  const choice = settled(world, user, product, cart.choice, Number(request.is_random_select_fu_box) === 1)
  if (cart.isFree) checkFree(world, product, user.uid, request.act_id, choice.num)
  checkPurchase(world, user, product, choice, cart)
  const address = addressOf(world, user, request.address_id)
  const couponUserId = namedCoupon(request.coupon, product)
  const price = priceFor(world, user, cart, choice, couponUserId)
  checkSeen(request, price.pay)
  if (request.pay_type === 'balance' && !canPay(user, price.pay)) return tooLittle()
  const isAnonymous = Boolean(Number(request.is_anonymous_buy))
  const order = placeOrder(world, user, cart, { choice, price, couponUserId, isAnonymous, address })
  return pay(world, user, order, request.pay_type, headers)
})

answer(orderRepay, ({ world, user, headers }, id, { type }): ReturnType<typeof pay> => {
  passTime(world)
  return pay(world, user, orderOf(world, id, user.uid), type, headers)
})

/** Points pay the plain price: no coupon, no first-buy price, no full reduction. */
answer(buyStoreItemNoVerify, ({ world, user }, request) => {
  passTime(world)
  const product = findBreak(world, request.product_id)
  if (!product) throw refuse(400, '该商品暂不支持积分购买')
  if (product.mer_id !== OFFICIAL_SHOP) throw refuse(400, '仅官方商品支持积分支付')
  const cart = cartsFor(world, user, product).at(-1) ?? createCart(world, user, request)
  const earlier = orderOfCart(world, cart)
  if (earlier?.state === 'paid') return said('购买成功！', { order_id: earlier.group_order_id })
  if (earlier)
    throw refuse(400, isUnpaid(world, earlier) ? '您存在待支付的订单，请先前往支付或取消' : '订单已关闭，请重新选择')

  const wanted = request.num === undefined ? cart.choice : readChoice(product, request)
  const choice = settled(world, user, product, wanted, Number(request.is_random_select_fu_box) === 1)
  checkPurchase(world, user, product, choice, cart)
  const address = addressOf(world, user, request.address_id)
  const goods = goodsOf(linesOf(product, choice))
  const points = checkPoints(user, goods, Number(configuration(world).point_buy_rate))
  const price = { goods, first: 0, reduction: 0, coupon: 0, pay: 0 }
  const isAnonymous = Boolean(Number(request.is_anonymous_buy))
  const order = placeOrder(world, user, cart, { choice, price, points, isAnonymous, address })
  payWithPoints(world, user, order)
  return said('购买成功！', { order_id: order.group_order_id })
})
