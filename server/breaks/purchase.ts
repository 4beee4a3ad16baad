import { randomBytes } from 'node:crypto'
import { refuse } from '../endpoints.ts'
import { moment } from '../time.ts'
import { type User, users } from '../users.ts'
import type { World } from '../world.ts'
import { holdings } from './coupons.ts'
import { cents, type Price, pointsFor, yuan } from './pricing.ts'
import {
  type Address,
  type Break,
  type CardKey,
  type Cart,
  type Choice,
  type Order,
  type Sale,
  STATUS,
} from './records.ts'
import { shuffled } from './seed.ts'
import { breakOf, orders, sales, shopOf } from './state.ts'
import { stateOf, unpaidOrders, unsold } from './stock.ts'

/** What happens to an order: it is placed, paid, cancelled, or paid back. */

const PAY_TIME = 10 * 60_000
/** Of each yuan that was paid, so many points come back when the group is full. */
export const GIFT_POINTS = 1

export interface Terms {
  choice: Choice
  price: Price
  points?: number
  couponUserId?: number
  isAnonymous: boolean
  address: Address
}

export const newPage = (): Order['page'] => ({ secret: randomBytes(18).toString('base64url'), answer: '' })

const serial = (world: World, id: number) => `LX${moment(world.now()).replace(/\D/g, '')}${id}`

export function placeOrder(world: World, user: User, cart: Cart, terms: Terms): Order {
  const { choice, price, points = 0, couponUserId = 0, isAnonymous, address } = terms
  const group_order_id = world.id('order')
  const order: Order = {
    group_order_id,
    order_id: world.id('order'),
    order_sn: serial(world, group_order_id),
    uid: user.uid,
    cart_id: cart.cart_id,
    product_id: cart.product_id,
    choice,
    isFree: cart.isFree,
    state: 'unpaid',
    payType: points ? 2 : 1,
    channel: '',
    ...price,
    points,
    couponUserId,
    isAnonymous,
    address: { ...address },
    created: world.now(),
    payUntil: world.now() + PAY_TIME,
    paid: 0,
    page: newPage(),
  }
  orders(world)[group_order_id] = order
  cart.choice = choice
  cart.heldUntil = 0 // the order holds the boxes now
  const coupon = holdings(world)[couponUserId]
  if (coupon) coupon.order = group_order_id
  return order
}

/** The only way for an order to be paid: by a debit here, by the payment page, or by a lever. */
export function markPaid(world: World, order: Order): void {
  if (order.state === 'paid') return
  if (stateOf(world, order) !== 'unpaid') throw refuse(400, '订单已关闭，本次未扣款')
  const product = breakOf(world, order.product_id)
  if (product.status !== STATUS.onSale) throw refuse(400, '本期已停止售卖，本次未扣款')
  const { uid, nickname, avatar } = users(world)[order.uid]!
  order.state = 'paid'
  order.paid = world.now()
  const coupon = holdings(world)[order.couponUserId]
  if (coupon) coupon.isUsed = true
  sell(world, product, order.choice, {
    id: order.group_order_id,
    uid,
    nickname,
    avatar,
    isAnonymous: order.isAnonymous,
    time: order.paid,
  })
}

/** Draws the keys of a purchase that was checked before, and writes it into the break's purchase records. */
export function sell(world: World, product: Break, choice: Choice, by: Omit<Sale, 'product_id' | 'num'>): void {
  for (const key of draw(world, product, choice)) key.sale = by.id
  sales(world).push({ ...by, product_id: product.product_id, num: choice.num })
  if (!unsold(product).length) completeGroup(world, product)
}

/** By chance among what is left of the choice; each key comes out of a box, the chosen one or any that is free. */
function draw(world: World, product: Break, { num, teams, boxes }: Choice): CardKey[] {
  const free = shuffled(world.random, unsold(product))
  const keys = teams
    ? teams.flatMap((team) => free.filter(({ team_id }) => team_id === team.team_id).slice(0, team.num))
    : free.slice(0, num)
  const taken = new Set(product.keys.filter(({ sale }) => sale).map(({ box }) => box))
  const open = product.keys.map((_, index) => index + 1).filter((box) => !taken.has(box))
  for (const [index, key] of keys.entries()) key.box = boxes?.[index] ?? open[index]!
  return keys
}

const paidOrders = (world: World, { product_id }: Break) =>
  Object.values(orders(world)).filter((order) => order.product_id === product_id && order.state === 'paid')

export function completeGroup(world: World, product: Break): void {
  product.status = STATUS.awaitingOpening
  shopOf(world, product).completed += 1
  for (const { uid, pay, payType } of paidOrders(world, product)) {
    const user = users(world)[uid] // an account may have been closed meanwhile
    if (user && payType === 1) user.total_point += Math.floor((pay * GIFT_POINTS) / 100)
  }
}

/** A group that did not fill in time: everybody gets back what they paid, the way they paid it, and their coupon. */
export function failGroup(world: World, product: Break): void {
  product.status = STATUS.failed
  for (const order of unpaidOrders(world, product)) order.payUntil = world.now()
  for (const order of paidOrders(world, product)) {
    order.state = 'refunded'
    const coupon = holdings(world)[order.couponUserId]
    if (coupon) coupon.isUsed = false
    const user = users(world)[order.uid]
    if (!user) continue
    if (order.payType === 2) user.total_point += order.points
    else if (order.channel === 'balance') user.now_money = yuan(cents(user.now_money) + order.pay)
  }
}

export function payWithBalance(world: World, user: User, order: Order): void {
  const left = cents(user.now_money) - order.pay
  if (left < 0) throw refuse(400, '余额不足')
  order.channel = 'balance'
  markPaid(world, order)
  user.now_money = yuan(left)
}

export function payWithPoints(world: World, user: User, order: Order): void {
  order.channel = 'jifen'
  markPaid(world, order)
  user.total_point -= order.points
}

export function checkPoints(user: User, goods: number, rate: number): number {
  const points = pointsFor(goods, rate)
  if (user.total_point < points) throw refuse(400, `积分不足，本次需要${points}积分`)
  return points
}

export function cancel(world: World, order: Order): void {
  const state = stateOf(world, order)
  if (state === 'paid') throw refuse(400, '订单已支付，无法取消')
  if (state === 'unpaid') order.state = 'cancelled'
}
