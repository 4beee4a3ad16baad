import { changeCartNum, checkOrder, postCartAddNoVerify } from '../../src/api/checkout.ts'
import { canUse, couponOf, couponsFor, type Holding, holdingRecord, holdings, offOf } from '../core/coupons.ts'
import { answer, notMine } from '../core/endpoints.ts'
import { merchantOf } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { changeCart, createCart, priceFor } from './checkout.ts'
import { reductionFor } from './pricing.ts'
import type { Break, BreakCart } from './records.ts'
import { breakOf, carts, findBreak, orders } from './state.ts'
import { hasFirstPrice } from './stock.ts'

/** From the choice on a break's page to the amounts on the order page. */

answer(postCartAddNoVerify, (call, entry) => {
  if (!findBreak(call.world, entry.product_id)) throw notMine('该商品暂未开售，敬请期待')
  const { cart_id, product_key } = createCart(call, entry)
  return { cart_id, product_key }
})

answer(changeCartNum, ({ world, user }, id, change) => changeCart(world, user, carts.own(world, user, id), change))

/** The coupon that the check puts in by itself: the one that saves most, unless the first-buy price applies. */
function bestCoupon(world: World, user: User, product: Break, goods: number): Holding | undefined {
  if (hasFirstPrice(world, product, user.uid)) return undefined
  return couponsFor(world, product, user.uid).find(canUse(world, goods))
}

interface Amounts {
  goods: number
  reduction: number
  off: number
  pay: number
  holding?: Holding
}

/** What a cart costs; once there is an order of it, what this order costs. */
function amountsOf(world: World, user: User, product: Break, cart: BreakCart): Amounts {
  const order = orders.all(world).find(({ carts }) => carts.includes(cart.cart_id))
  if (order && ['unpaid', 'paid'].includes(order.state)) {
    const { goods, reduction, coupon, pay, coupons } = order
    return { goods, reduction, off: coupon, pay, holding: holdings(world)[coupons[0] ?? 0] }
  }
  const { goods } = priceFor(world, user, cart, cart.choice)
  if (cart.isFree) return { goods, reduction: 0, off: 0, pay: 0 }
  const holding = bestCoupon(world, user, product, goods)
  const off = offOf(holding && couponOf(world, holding), goods)
  const reduction = reductionFor(goods, product.reductions)
  return { goods, reduction, off, pay: Math.max(0, goods - reduction - off), holding }
}

/**
 * The app works the totals out from these figures: a merchant's `pay_price` is without the full reduction, `order_price`
 * with it. Of a first-buy price the check says nothing, since any coupon replaces it.
 */
function checkCart(world: World, user: User, cart: BreakCart) {
  const product = breakOf(world, cart.product_id)
  const { goods, reduction, off, pay, holding: used } = amountsOf(world, user, product, cart)
  const shop = merchantOf(world, product)
  const coupon = used && couponOf(world, used)
  return {
    order: [
      {
        mer_id: product.mer_id,
        mer_name: shop.name,
        mer_show_name: shop.name,
        mer_logo: shop.logo,
        order: {
          total_price: yuan(goods),
          pay_price: yuan(goods - off),
          coupon_price: yuan(off),
          coupon_old_price: yuan(coupon?.price ?? 0),
          use_min_price: yuan(coupon?.threshold ?? 0),
          use_store_coupon: used?.coupon_user_id ?? 0,
          total_num: cart.choice.num,
        },
        coupon: couponsFor(world, product, user.uid).map((holding) => ({
          ...holdingRecord(world, holding, goods),
          checked: holding === used,
        })),
        list: [],
      },
    ],
    order_type: 0,
    order_price: yuan(pay),
    total_price: yuan(goods),
    postage_price: '0.00',
    full_reduction_amount: yuan(reduction),
    status: 'finish',
  }
}

answer(checkOrder, ({ world, user }, { cart_id }) => checkCart(world, user, carts.own(world, user, cart_id)))
