import { randomBytes } from 'node:crypto'
import { PAID_WITH } from '../../src/api/codes.ts'
import type { Address } from './addresses.ts'
import { moment, onTime } from './clock.ts'
import { bindCoupons } from './coupons.ts'
import { notMine, Refusal, refuse } from './endpoints.ts'
import { balance, earn, spend, sum } from './money.ts'
import { type User, users } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * Everything that is paid for. An area says once what its orders do; money, time, coupons and the payment page are the
 * core's:
 *
 *     export const draws = ordersOf<DrawOrder>('draw') // draws.all(world), draws.own(world, uid, id)
 *     payable<DrawOrder>('draw', { paid: addDraws, closed: putBack, about: (world, order) => ({ … }) })
 *
 *     answer(orderCreateNoVerify, (call, request) => checkOut('draw', call, request, carts, () => ({ … })))
 *
 * One order is one debit, whatever arrives twice. See also checkout.ts; `breaks/purchase.ts` is the first user.
 */
export interface Price {
  /** What the goods cost, and what is taken off. */
  goods: number
  first: number
  reduction: number
  coupon: number
  pay: number
}

export interface Order extends Price {
  kind: string
  /** The payment: what is paid, cancelled and asked about. */
  group_order_id: number
  /** The goods: what the records and the details show. */
  order_id: number
  order_sn: string
  /** Of what is drawn. */
  product_type?: number
  uid: number
  carts: number[]
  state: 'unpaid' | 'paid' | 'cancelled' | 'expired' | 'refunded'
  payType: (typeof PAID_WITH)[keyof typeof PAID_WITH]
  channel: string
  points: number
  /** By their `coupon_user_id`. */
  coupons: number[]
  address?: Address
  created: number
  payUntil: number
  paid: number
  /** The payment page of the latest launch: it opens with its secret only and takes one answer. */
  page: { secret: string; answer: '' | 'paid' | 'cancelled' }
  /** When an outside payment that was made reaches the server. */
  arrives?: number
  /** What was paid back already. */
  returned?: number
}

/** What an order says about itself, on the payment page and to whoever asks for it. */
export interface About {
  shop: string
  title: string
  num: number
  product_id: number
  /** Goods out of the buyer's warehouse: only their postage is paid. */
  isPickup?: boolean
  /** Draws: who has paid goes back to their page. */
  isDraw?: boolean
  /** Stands on the payment page once it is paid. */
  thanks?: string
}

interface Payable<O extends Order> {
  /** Holds what was ordered, until it is paid or closed. */
  placed?(world: World, order: O): void
  /** Refuses a payment that comes too late for the goods. */
  check?(world: World, order: O): void
  /** Hands over what was bought. */
  paid(world: World, order: O): void
  /** Cancelled, run out or paid back: what it held is free again. */
  closed?(world: World, order: O): void
  about(world: World, order: O): About
  /** Where the balance can't pay it, it stands among the buyer's orders all the same, for another channel. */
  isKept?: true
}
const payables = new Map<string, Payable<Order>>()
export const payable = <O extends Order>(kind: string, rules: Payable<O>) =>
  void payables.set(kind, rules as Payable<Order>)
const rulesOf = ({ kind }: Pick<Order, 'kind'>) => payables.get(kind)!
export const isKept = (kind: string) => rulesOf({ kind }).isKept
export const about = (world: World, order: Order) => rulesOf(order).about(world, order)

/** By `group_order_id`. */
const orders = slice('orders', (): Record<number, Order> => ({}))

const firsts: ((world: World) => Order[])[] = []
/** What people had ordered before this world began: made with `newOrder`. */
export const orderedBefore = (first: (world: World) => Order[]) => void firsts.push(first)
const earlier = slice('earlierOrders', (world): Record<number, Order> => {
  const all = firsts.flatMap((first) => first(world))
  return Object.fromEntries(all.map((order) => [order.group_order_id, order]))
})
const every = (world: World) => [...Object.values(earlier(world)), ...Object.values(orders(world))]

/** Callers know an order by its payment's number or by its own. */
export const findOrder = (world: World, id: unknown): Order | undefined =>
  orders(world)[Number(id)] ??
  earlier(world)[Number(id)] ??
  every(world).find(({ order_id }) => order_id === Number(id))

export function orderOf(world: World, uid: number, id: unknown): Order {
  const order = findOrder(world, id)
  if (order?.uid !== uid) throw refuse(400, '订单不存在')
  return order
}

export const ordersOf = <O extends Order>(kind: string) => ({
  all: (world: World) => every(world).filter((order) => order.kind === kind) as O[],
  own(world: World, uid: number, id: unknown): O {
    const order = findOrder(world, id)
    if (order?.uid !== uid || order.kind !== kind) throw notMine('订单不存在')
    return order as O
  },
})

/** What somebody has paid in money between two moments, without what came back. */
export const paidIn = (world: World, uid: number, from: number, until: number): number =>
  sum(
    every(world)
      .filter((order) => order.uid === uid && order.state === 'paid' && order.payType === PAID_WITH.money)
      .filter(({ paid }) => paid >= from && paid < until)
      .map(({ pay, returned = 0 }) => pay - returned),
  )

export const orderOfCart = (world: World, cart_id: number) => every(world).find(({ carts }) => carts.includes(cart_id))

const PAY_TIME = 10 * 60_000
export const newPage = (): Order['page'] => ({ secret: randomBytes(18).toString('base64url'), answer: '' })
const serial = (world: World, id: number) => `LX${moment(world.now()).replace(/\D/g, '')}${id}`

/** The area's own fields, the price and what pays for it; the core fills in the rest. */
export type Terms<O extends Order = Order> = Omit<O, keyof Order> & Pick<Order, 'goods' | 'pay'> & Partial<Order>

export function newOrder<O extends Order>(kind: string, world: World, user: User, terms: Terms<O>): O {
  const group_order_id = world.id('order')
  return {
    kind,
    group_order_id,
    order_id: world.id('order'),
    order_sn: serial(world, group_order_id),
    uid: user.uid,
    first: 0,
    reduction: 0,
    coupon: 0,
    carts: [],
    state: 'unpaid',
    payType: terms.points ? PAID_WITH.points : PAID_WITH.money,
    channel: '',
    points: 0,
    coupons: [],
    created: world.now(),
    payUntil: world.now() + PAY_TIME,
    paid: 0,
    page: newPage(),
    ...terms,
    address: terms.address && { ...terms.address },
  } as unknown as O
}

export function placeOrder<O extends Order>(kind: string, world: World, user: User, terms: Terms<O>): O {
  const order = newOrder<O>(kind, world, user, terms)
  orders(world)[order.group_order_id] = order
  bindCoupons(world, order.coupons, order.group_order_id)
  rulesOf(order).placed?.(world, order)
  return order
}

/** The only way for an order to be paid: by a debit here, by the payment page, or by a lever. */
export function markPaid(world: World, order: Order, debit = () => {}): void {
  if (order.state === 'paid') return
  if (order.state !== 'unpaid') throw refuse(400, '订单已关闭，本次未扣款')
  rulesOf(order).check?.(world, order)
  debit()
  order.state = 'paid'
  order.paid = world.now()
  bindCoupons(world, order.coupons, order.group_order_id, true)
  rulesOf(order).paid(world, order)
}

/** Pays at once with what the buyer has here: points where the order costs points, else the balance. */
export function payHere(world: World, user: User, order: Order): void {
  markPaid(world, order, () => {
    const isPoints = order.payType === PAID_WITH.points
    order.channel = isPoints ? 'jifen' : 'balance'
    const { title } = about(world, order)
    spend(world, user, isPoints ? 'points' : 'money', isPoints ? order.points : order.pay, title, order.product_type)
  })
}
export const canPay = (user: User, amount: number) => balance(user, 'money') >= amount

function close(world: World, order: Order, state: 'cancelled' | 'expired' | 'refunded'): void {
  order.state = state
  bindCoupons(world, order.coupons, 0)
  rulesOf(order).closed?.(world, order)
}

export function cancelOrder(world: World, order: Order): void {
  if (order.state === 'paid') throw refuse(400, '订单已支付，无法取消')
  if (order.state === 'unpaid') close(world, order, 'cancelled')
}

export const expireOrder = (world: World, order: Order) => order.state === 'unpaid' && close(world, order, 'expired')

/** Everybody gets back what they paid, the way they paid it, and their coupons. What was paid outside goes back there. */
export function refundOrder(world: World, order: Order): void {
  if (order.state !== 'paid') return
  payBack(world, order, order.pay)
  close(world, order, 'refunded')
}

/** A part of it, while the order stands; never more than was paid. Says how much that was. */
export function payBack(world: World, order: Order, amount: number): number {
  const user = users(world)[order.uid] // the account may have been closed meanwhile
  const back = Math.min(amount, order.pay - (order.returned ?? 0))
  order.returned = (order.returned ?? 0) + back
  if (user && order.payType === PAID_WITH.points)
    earn(world, user, 'points', order.points, '订单退款', order.product_type)
  else if (user && order.channel === 'balance') earn(world, user, 'money', back, '订单退款')
  return back
}

/** An outside payment that comes after the order has run out, or after its goods have gone, returns to the buyer. */
export function receivePayment(world: World, order: Order): void {
  order.arrives = undefined
  try {
    markPaid(world, order)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    cancelOrder(world, order)
  }
}

onTime((world) => {
  for (const order of every(world)) {
    if (order.state !== 'unpaid') continue
    if (order.arrives && order.arrives <= Math.min(world.now(), order.payUntil)) receivePayment(world, order)
    else if (order.payUntil <= world.now()) expireOrder(world, order)
  }
})
