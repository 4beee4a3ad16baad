/*
 * Takes a buyer from a product's page through the cart to an order, paid with money or with
 * points. The cart keeps the product, the count and the login it was filled from; the offer is
 * looked up again at each step, so price and limits are those of the moment. The preview and the
 * discount query only calculate, while the last two handlers make orders. Paying with points finds
 * its cart through the login, so the cart has to be filled first in the same login.
 */
import {
  buyStoreItemNoVerify,
  changeCartNum,
  checkOrder,
  getcartRandom,
  orderCreateNoVerify,
  postCartAddNoVerify,
} from '../../src/api/checkout.ts'
import { getProductDetail } from '../../src/api/mall.ts'
import { pointsFor } from '../breaks/pricing.ts'
import { checkOut } from '../core/checkout.ts'
import { configuration } from '../core/config.ts'
import { canUse, couponOf, couponsFor, holdingRecord, holdings, namedCoupon, offOf } from '../core/coupons.ts'
import { answer, notMine, refuse, said } from '../core/endpoints.ts'
import { merchantOf, OFFICIAL_SHOP } from '../core/merchants.ts'
import { yuan } from '../core/money.ts'
import { orderOfCart, payHere, placeOrder } from '../core/orders.ts'
import type { World } from '../core/world.ts'
import { keptDraws } from './favourites.ts'
import { carts, checkCount, type DrawOffer, type DrawOrder, findOffer, offerOf, priceFor, saleOf } from './sales.ts'

/** From the button on a draw's page to the order, for all that is sold in `sales.ts`. */

const pointsOf = (world: World, { price }: DrawOffer, num = 1) =>
  num * pointsFor(price, Number(configuration(world).point_buy_rate))

// Guests may ask as well, so there may be no user and the favourites are looked up with user?.uid.
answer(getProductDetail, { guest: true }, ({ world, user }, id) => {
  const offer = findOffer(world, id)
  if (!offer) throw notMine('商品已下架')
  const { product_id, product_type, mer_id, name, image, price, left } = offer
  return {
    product_id,
    product_type,
    mer_id,
    image,
    store_name: name,
    price: yuan(price),
    stock: left,
    slider_image: [image],
    isRelation: keptDraws.has(world, user?.uid, product_id),
    sell_price: pointsOf(world, offer),
    attr: [],
    sku: { '': { unique: `draw-${product_id}`, stock: left, price: yuan(price) } },
    merchant: { mer_show_name: merchantOf(world, offer).name, mer_logo: merchantOf(world, offer).logo },
  }
})

answer(postCartAddNoVerify, ({ world, user, token }, { product_id, cart_num, schedule_id = 0 }) => {
  const offer = offerOf(world, { product_id: Number(product_id), schedule_id: Number(schedule_id) })
  const num = checkCount(world, offer, user.uid, cart_num)
  // The login is stored for buyStoreItemNoVerify, whose request names no cart and which finds the
  // entry by product and login.
  const entry = { product_id: offer.product_id, schedule_id: offer.schedule_id, num, login: token }
  const { cart_id, product_key } = carts.put(world, user, entry)
  return { cart_id, product_key }
})

answer(changeCartNum, ({ world, user }, id, { cart_num }) => {
  const cart = carts.own(world, user, id)
  // Once an order exists for the cart its count is fixed, so that the two can't drift apart.
  if (orderOfCart(world, cart.cart_id)) throw refuse(400, '订单已提交，数量无法更改')
  cart.num = checkCount(world, offerOf(world, cart), user.uid, cart_num)
})

/** Puts in the best coupon, unless the first-buy price applies: of that one and of the lucky discount it says nothing. */
answer(checkOrder, ({ world, user }, { cart_id }) => {
  const cart = carts.own(world, user, cart_id)
  const offer = offerOf(world, cart)
  const { product_id, product_type, mer_id, name, image } = offer
  const goods = offer.price * cart.num
  const fitting = couponsFor(world, offer, user.uid)
  // The first usable coupon counts as the best, so this relies on the order in which couponsFor
  // lists them.
  const best = saleOf(world, offer, user).is_first_buy ? undefined : fitting.find(canUse(world, goods))
  // Without a coupon offOf gets undefined. For a price of 500, a count of 3 and 200 off, goods are
  // 1500 and the amount to pay is 1300, before yuan() formats them.
  const off = offOf(best && couponOf(world, best), goods)
  const shop = merchantOf(world, offer)
  return {
    order: [
      {
        mer_id,
        mer_name: shop.name,
        mer_show_name: shop.name,
        mer_logo: shop.logo,
        order: {
          total_price: yuan(goods),
          pay_price: yuan(goods - off),
          coupon_price: yuan(off),
          use_store_coupon: best?.coupon_user_id ?? 0,
        },
        coupon: fitting.map((holding) => ({ ...holdingRecord(world, holding, goods), checked: holding === best })),
        list: [{ cart_num: cart.num, product_id, product_type, product: { product_id, store_name: name, image } }],
      },
    ],
    order_type: 0,
    order_price: yuan(goods - off),
    total_price: yuan(goods),
    postage_price: '0.00',
    status: 'finish',
  }
})

answer(getcartRandom, ({ world, user }, { product_id, num, coupon_id }) => {
  const offer = findOffer(world, product_id)
  if (!offer) throw notMine('商品已下架')
  // The request names the kind of coupon, while priceFor wants the user's own copy, so an unused
  // one of that kind is looked up. If there is none, undefined is passed on and the price is
  // worked out without a coupon.
  const holding = Object.values(holdings(world)).find(
    (one) => one.uid === user.uid && one.coupon_id === Number(coupon_id) && !one.isUsed,
  )
  const { reduction } = priceFor(world, user, offer, Number(num), holding?.coupon_user_id)
  return { randomAmout: yuan(reduction) }
})

answer(orderCreateNoVerify, (call, request) => {
  const { world, user } = call
  const cart = carts.own(world, user, request.cart_id)
  // Offer and count are checked again here, because the cart may have been filled some time
  // before. The coupon is matched against this offer, and the fields of the price are spread into
  // the order.
  return checkOut<DrawOrder>('draw', call, request, [cart.cart_id], () => {
    const offer = offerOf(world, cart)
    const num = checkCount(world, offer, user.uid, cart.num)
    const coupon = namedCoupon(request.coupon, offer)
    const { product_id, product_type, schedule_id } = offer
    const price = priceFor(world, user, offer, num, coupon)
    return { product_id, product_type, schedule_id, num, ...price, coupons: coupon ? [coupon] : [] }
  })
})

/**
 * Points pay the plain price: no coupon, no first-buy price, no discount. The request names no cart: the login tells which of
 * a buyer's phones it comes from, and so what was chosen there.
 */
answer(buyStoreItemNoVerify, ({ world, user, token }, { product_id: id, num: wanted }) => {
  if (!findOffer(world, id)) throw notMine('该商品暂不支持积分购买')
  // The same product may lie in several carts; the last one from this login is taken, so another
  // phone's choice is left alone.
  const cart = carts.all(world).findLast(({ product_id, login }) => product_id === Number(id) && login === token)
  const earlier = cart && orderOfCart(world, cart.cart_id)
  // A repeated request after payment gets the earlier order back as a success and costs no more
  // points. An order in any other state is refused below, as is a missing cart.
  if (earlier?.state === 'paid') return said('购买成功！', { order_id: earlier.group_order_id })
  if (!cart || earlier) throw refuse(400, '订单已关闭，请重新选择')
  const offer = offerOf(world, cart)
  if (offer.mer_id !== OFFICIAL_SHOP) throw refuse(400, '仅官方商品支持积分支付')
  const { product_id, product_type, schedule_id } = offer
  // The count comes from this request, not from the cart, and has to pass the same check as there.
  const num = checkCount(world, offer, user.uid, wanted)
  // Points are worked out for one piece and then multiplied, so three pieces cost exactly three
  // times the points of one.
  const points = pointsOf(world, offer, num)
  if (user.total_point < points) throw refuse(400, `积分不足，本次需要${points}积分`)
  // Nothing is left to pay in money, while goods still records the plain price. The cart's id ties
  // the order to it, which the search for an earlier order above depends on.
  const order = placeOrder<DrawOrder>('draw', world, user, {
    product_id,
    product_type,
    schedule_id,
    num,
    points,
    carts: [cart.cart_id],
    goods: offer.price * num,
    pay: 0,
  })
  // Payment needs the placed order, and the balance was compared before placing it, so too few
  // points leave no order behind.
  payHere(world, user, order)
  return said('购买成功！', { order_id: order.group_order_id })
})
