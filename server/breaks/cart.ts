import { changeCartNum, checkOrder } from '../../src/api/cart.ts'
import { postCartAddNoVerify } from '../../src/api/store.ts'
import { answer, refuse } from '../endpoints.ts'
import type { User } from '../users.ts'
import type { World } from '../world.ts'
import { cartOf, changeCart, createCart, orderOfCart, priceFor } from './checkout.ts'
import { couponOf, couponsFor, holdingRecord, holdings, isLocked } from './coupons.ts'
import { passTime } from './life.ts'
import { reductionFor, yuan } from './pricing.ts'
import type { Break, Cart, Holding } from './records.ts'
import { breakOf, findBreak, shopOf } from './state.ts'
import { hasFirstPrice, stateOf } from './stock.ts'

/** From the choice on a break's page to the amounts on the order page. */

answer(postCartAddNoVerify, ({ world, user }, entry) => {
  passTime(world)
  if (!findBreak(world, entry.product_id)) throw refuse(400, '该商品暂未开售，敬请期待')
  const { cart_id, product_key } = createCart(world, user, entry)
  return { cart_id, product_key }
})

answer(changeCartNum, ({ world, user }, id, change) => changeCart(world, user, cartOf(world, user, id), change))

/** The coupon that the check puts in by itself: the one that saves most, unless the first-buy price applies. */
function bestCoupon(world: World, user: User, product: Break, goods: number): Holding | undefined {
  if (hasFirstPrice(world, product, user.uid)) return undefined
  return couponsFor(world, product, user.uid).find(
    (holding) => couponOf(world, holding).threshold <= goods && !isLocked(world, holding),
  )
}

interface Amounts {
  goods: number
  reduction: number
  off: number
  pay: number
  holding?: Holding
}

/** What a cart costs; once there is an order of it, what this order costs. */
function amountsOf(world: World, user: User, product: Break, cart: Cart): Amounts {
  const order = orderOfCart(world, cart)
  if (order && ['unpaid', 'paid'].includes(stateOf(world, order))) {
    const { goods, reduction, coupon, pay, couponUserId } = order
    return { goods, reduction, off: coupon, pay, holding: holdings(world)[couponUserId] }
  }
  const { goods } = priceFor(world, user, cart, cart.choice)
  if (cart.isFree) return { goods, reduction: 0, off: 0, pay: 0 }
  const holding = bestCoupon(world, user, product, goods)
  const off = holding ? couponOf(world, holding).price : 0
  const reduction = reductionFor(goods, product.reductions)
  return { goods, reduction, off, pay: Math.max(0, goods - reduction - off), holding }
}

/**
 * The app works the totals out from these figures: a merchant's `pay_price` is without the full reduction, `order_price`
 * with it. Of a first-buy price the check says nothing, since any coupon replaces it.
 */
function checkCart(world: World, user: User, cart: Cart) {
  const product = breakOf(world, cart.product_id)
  const { goods, reduction, off, pay, holding: used } = amountsOf(world, user, product, cart)
  const shop = shopOf(world, product)
  return {
    order: [
      {
        mer_id: product.mer_id,
        mer_name: shop.name,
        mer_show_name: shop.name,
        mer_logo: shop.logo,
        order: {
          total_price: yuan(goods),
          pay_price: yuan(Math.max(0, goods - off)),
          coupon_price: yuan(off),
          coupon_old_price: yuan(off),
          use_min_price: yuan(used ? couponOf(world, used).threshold : 0),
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

answer(checkOrder, ({ world, user }, { cart_id }) => checkCart(world, user, cartOf(world, user, cart_id)))
