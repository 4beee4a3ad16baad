/*
 * Turns a chosen purchase into an order, either from a named cart through checkOut or paid with
 * points in a single call. Both ways first run settled, which may swap lucky boxes that are gone,
 * and then check and price the choice that comes out of it. The points way has no cart id to go
 * by, so it finds or creates the cart itself and has to recognise a repeated request.
 */
import { buyStoreItemNoVerify, orderCreateNoVerify } from '../../src/api/checkout.ts'
import { REFUSED } from '../../src/api/codes.ts'
import { addressOf } from '../core/addresses.ts'
import { checkOut } from '../core/checkout.ts'
import { configuration } from '../core/config.ts'
import { namedCoupon } from '../core/coupons.ts'
import { answer, type Call, notMine, refuse, said } from '../core/endpoints.ts'
import { OFFICIAL_SHOP } from '../core/merchants.ts'
import { orderOfCart, payHere, placeOrder } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { cartsFor, createCart, priceFor } from './checkout.ts'
import { checkPurchase, linesOf, readChoice } from './choice.ts'
import { checkFree } from './invitations.ts'
import { goodsOf, pointsFor } from './pricing.ts'
import { type Break, type BreakCart, type BreakOrder, type Choice, LUCKY_BOX } from './records.ts'
import { shuffled } from './seed.ts'
import { breakOf, carts, findBreak } from './state.ts'
import { boxesOf, isAvailable } from './stock.ts'

/** From a cart to a paid order. */

/** Lucky boxes that were taken meanwhile: the buyer is asked whether any others will do. */
function settled(world: World, user: User, product: Break, choice: Choice, anyBoxes: boolean): Choice {
  // Other kinds pass through even when they aren't available; checkPurchase then refuses them with
  // its own reason.
  if (product.product_type !== LUCKY_BOX || isAvailable(world, product, choice, user.uid)) return choice
  if (!anyBoxes) throw refuse(REFUSED.boxesTaken, '选择的盒子已被抢')
  const { sold, held } = boxesOf(world, product, user.uid)
  const taken = new Set([...sold, ...held])
  // Boxes are numbered from 1, so the key at index 0 is box 1.
  const free = product.keys.map((_, index) => index + 1).filter((box) => !taken.has(box))
  // Picks that are still free are kept. If 3, 5 and 8 were chosen and 5 is gone, 3 and 8 stay and
  // one random free box is added.
  const kept = (choice.boxes ?? []).filter((box) => !taken.has(box))
  const others = shuffled(
    world.random,
    free.filter((box) => !kept.includes(box)),
  )
  const boxes = [...kept, ...others].slice(0, choice.num)
  // With too few boxes left, the original choice goes back unchanged, so that checkPurchase
  // refuses it instead of a smaller order being made.
  return boxes.length === choice.num ? { num: boxes.length, boxes } : choice
}

answer(orderCreateNoVerify, (call, request) => {
  const { world, user } = call
  const cart = carts.own(world, user, request.cart_id)
  // Whoever takes it for free must not be charged.
  if (request.act_id && !cart.isFree) throw refuse(400, '活动已结束')
  return checkOut<BreakOrder>('break', call, request, [cart.cart_id], () => {
    const product = breakOf(world, cart.product_id)
    // The order gets the settled boxes, while the cart keeps what was chosen.
    const choice = settled(world, user, product, cart.choice, Number(request.is_random_select_fu_box) === 1)
    if (cart.isFree) checkFree(world, product, user.uid, request.act_id, choice.num)
    // Passing the cart lets free shares skip the purchase limit and keeps an unpaid order of this
    // same cart from blocking it.
    checkPurchase(world, user, product, choice, cart)
    const address = addressOf(world, user, request.address_id)
    const coupon = namedCoupon(request.coupon, product)
    return {
      product_id: product.product_id,
      choice,
      isFree: cart.isFree,
      isAnonymous: Boolean(Number(request.is_anonymous_buy)),
      address,
      ...priceFor(world, user, cart, choice, coupon),
      coupons: coupon ? [coupon] : [],
    }
  })
})

/**
 * Text that is equal for equal choices. Boxes are sorted in a copy, so [5, 3] and [3, 5] both give
 * '2,3,5'; teams keep their order, as in '3,4x1,7x2'.
 */
const nameOf = ({ num, teams = [], boxes = [] }: Choice) =>
  [num, ...teams.map((team) => `${team.team_id}x${team.num}`), ...boxes.toSorted((a, b) => a - b)].join()

/** The request names no cart: the login tells on which of the buyer's phones it was chosen, and the choice, which it is. */
function cartOf({ world, user, token }: Call, product: Break, wanted: Choice): BreakCart | undefined {
  // Keeps only carts made under the same login.
  const own = cartsFor(world, user, product).filter(({ login }) => login === token)
  const latest = own.at(-1)
  const meant = own.findLast(({ asked, choice }) => nameOf(asked ?? choice) === nameOf(wanted))
  // A cart with the same choice is returned even if it already has an order, so that a repeated
  // request meets that order. Otherwise the latest cart serves, but only while it has no order.
  return meant ?? (latest && !orderOfCart(world, latest.cart_id) ? latest : undefined)
}

/** Points pay the plain price: no coupon, no first-buy price, no full reduction. */
answer(buyStoreItemNoVerify, (call, request) => {
  const { world, user } = call
  const product = findBreak(world, request.product_id)
  if (!product) throw notMine('该商品暂不支持积分购买')
  if (product.mer_id !== OFFICIAL_SHOP) throw refuse(400, '仅官方商品支持积分支付')
  const wanted = readChoice(product, request)
  const cart = cartOf(call, product, wanted) ?? createCart(call, request)
  const earlier = orderOfCart(world, cart.cart_id)
  // A repeat of a purchase that went through gets the same order back and costs no points again.
  if (earlier?.state === 'paid') return said('购买成功！', { order_id: earlier.group_order_id })
  if (earlier) {
    const isOpen = earlier.state === 'unpaid'
    throw refuse(400, isOpen ? '您存在待支付的订单，请先前往支付或取消' : '订单已关闭，请重新选择')
  }

  // Starts from the request's choice, since the cart found may hold a different one.
  const choice = settled(world, user, product, wanted, Number(request.is_random_select_fu_box) === 1)
  checkPurchase(world, user, product, choice, cart)
  const address = addressOf(world, user, request.address_id)
  const goods = goodsOf(linesOf(product, choice))
  const points = pointsFor(goods, Number(configuration(world).point_buy_rate))
  // Comes before the cart is changed or an order is placed, so a buyer with too few points leaves
  // no trace of either.
  if (user.total_point < points) throw refuse(400, `积分不足，本次需要${points}积分`)
  // Stores the choice as requested, not the settled one, because a repeated request carries the
  // former.
  cart.choice = wanted
  // pay is 0 because points hold the whole price. carts ties the order to its cart, which the
  // check for unpaid orders reads.
  const order = placeOrder<BreakOrder>('break', world, user, {
    product_id: product.product_id,
    choice,
    isFree: false,
    isAnonymous: Boolean(Number(request.is_anonymous_buy)),
    address,
    goods,
    pay: 0,
    points,
    carts: [cart.cart_id],
  })
  // The order is placed first and paid right after, within the same request.
  payHere(world, user, order)
  return said('购买成功！', { order_id: order.group_order_id })
})
