import { PAID_WITH } from '../../src/api/codes.ts'
import { refuse } from '../core/endpoints.ts'
import { merchantOf } from '../core/merchants.ts'
import { earn } from '../core/money.ts'
import { expireOrder, payable, refundOrder } from '../core/orders.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { type Break, type BreakOrder, type CardKey, type Choice, type Sale, STATUS } from './records.ts'
import { shuffled } from './seed.ts'
import { breakOf, carts, findBreak, orders, sales } from './state.ts'
import { unpaidOrders, unsold } from './stock.ts'

/** What an order of a break does: it holds shares, and wins card keys once it is paid. */

/** Of each yuan that was paid, so many points come back when the group is full. */
export const GIFT_POINTS = 1

payable<BreakOrder>('break', {
  placed(world, order) {
    for (const cart of carts.all(world).filter(({ cart_id }) => order.carts.includes(cart_id))) {
      Object.assign(cart, { asked: cart.choice, choice: order.choice, heldUntil: 0 }) // the order holds the boxes now
    }
  },

  check(world, order) {
    if (breakOf(world, order.product_id).status !== STATUS.onSale) throw refuse(400, '本期已停止售卖，本次未扣款')
  },

  paid(world, order) {
    const { uid, nickname, avatar } = users(world)[order.uid]!
    const { group_order_id: id, isAnonymous, paid: time } = order
    sell(world, breakOf(world, order.product_id), order.choice, { id, uid, nickname, avatar, isAnonymous, time })
  },

  about(world, { product_id, choice }) {
    const product = findBreak(world, product_id)!
    const shop = merchantOf(world, product).name
    return { shop, title: product.name, num: choice.num, product_id, thanks: '您的卡密已在 Lumivex 等您翻开。' }
  },
})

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

export const paidOrders = (world: World, { product_id }: Break) =>
  orders.all(world).filter((order) => order.product_id === product_id && order.state === 'paid')

export function completeGroup(world: World, product: Break): void {
  product.status = STATUS.awaitingOpening
  product.ends = Math.min(product.ends, world.now())
  merchantOf(world, product).completed += 1
  for (const { uid, pay, payType } of paidOrders(world, product)) {
    const user = users(world)[uid] // an account may have been closed meanwhile
    if (user && payType === PAID_WITH.money)
      earn(world, user, 'points', Math.floor((pay * GIFT_POINTS) / 100), '组齐赠送')
  }
}

/** A group that did not fill in time: everybody gets back what they paid. */
export function failGroup(world: World, product: Break): void {
  product.status = STATUS.failed
  for (const order of unpaidOrders(world, product)) expireOrder(world, order)
  for (const order of paidOrders(world, product)) refundOrder(world, order)
}
