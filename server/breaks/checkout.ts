/*
 * Makes and changes a buyer's cart for a break and works out what a choice costs. A choice is
 * first read against the break, then checked, and only then stored, so a refusal leaves the carts
 * as they were. Prices aren't kept in the cart; `priceFor` works them out from the choice on each
 * call.
 */
import { chosenCoupon, couponOf } from '../core/coupons.ts'
import { type Call, refuse } from '../core/endpoints.ts'
import { orderOfCart, type Price } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { type ChoiceRequest, checkPurchase, linesOf, readChoice } from './choice.ts'
import { checkFree } from './invitations.ts'
import { priceOf } from './pricing.ts'
import type { Break, BreakCart, Choice } from './records.ts'
import { breakOf, carts } from './state.ts'
import { hasFirstPrice } from './stock.ts'

const CART_TIME = 5 * 60_000

/** A buyer has one cart for a break: a new choice lets the former one's boxes go. */
export function createCart(
  { world, user, token: login }: Call,
  request: ChoiceRequest & { product_id?: unknown; is_free?: unknown; act_id?: unknown },
): BreakCart {
  const product = breakOf(world, request.product_id)
  const choice = readChoice(product, request)
  const isFree = Boolean(request.is_free)
  if (isFree) checkFree(world, product, user.uid, request.act_id, choice.num)
  checkPurchase(world, user, product, choice, { isFree })
  // The former carts are let go after the checks, so a refused choice doesn't cost the buyer the
  // boxes they hold. It must also happen before `put`, or the new cart would be among those
  // released.
  for (const cart of cartsFor(world, user, product)) cart.heldUntil = 0
  // Only chosen boxes are held, for five minutes; a cart with mere counts gets 0.
  const heldUntil = choice.boxes ? world.now() + CART_TIME : 0
  return carts.put(world, user, { product_id: product.product_id, choice, isFree, heldUntil, login })
}

export const cartsFor = (world: World, { uid }: User, { product_id }: Pick<Break, 'product_id'>) =>
  carts.all(world).filter((cart) => cart.uid === uid && cart.product_id === product_id)

/** Counts change, the way to buy does not; boxes are chosen on the break's page alone. */
export function changeCart(
  world: World,
  user: User,
  cart: BreakCart,
  request: ChoiceRequest & { act_id?: unknown },
): void {
  const product = breakOf(world, cart.product_id)
  if (product.way === 'boxes') return
  // An unpaid or paid order fixes the count. Without an order, or after a cancelled one, the cart
  // can change again.
  if (['unpaid', 'paid'].includes(orderOfCart(world, cart.cart_id)?.state ?? ''))
    throw refuse(400, '订单已提交，数量无法更改')
  const choice = readChoice(product, request)
  if (cart.isFree) checkFree(world, product, user.uid, request.act_id, choice.num)
  checkPurchase(world, user, product, choice, cart)
  cart.choice = choice
}

/** What a choice costs this buyer, with the coupon that they name. */
export function priceFor(world: World, user: User, cart: BreakCart, choice: Choice, couponUserId = 0): Price {
  const product = breakOf(world, cart.product_id)
  const lines = linesOf(product, choice)
  // The plain sum before any reduction, which the choice of the coupon needs; the full price is
  // worked out again below.
  const { goods } = priceOf({ lines })
  // A free cart still reports what the goods are worth, but no discounts and nothing to pay.
  if (cart.isFree) return { goods, first: 0, reduction: 0, coupon: 0, pay: 0 }
  const coupon = couponUserId ? couponOf(world, chosenCoupon(world, product, user.uid, couponUserId, goods)) : undefined
  const firstPrice = hasFirstPrice(world, product, user.uid) ? product.firstPrice : undefined
  return priceOf({ lines, firstPrice, reductions: product.reductions, coupon })
}
