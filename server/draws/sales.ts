import type { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { priceOf } from '../breaks/pricing.ts'
import type { Cart } from '../core/carts.ts'
import { cartsOf } from '../core/carts.ts'
import { chosenCoupon, couponOf, type Goods } from '../core/coupons.ts'
import { notMine, refuse } from '../core/endpoints.ts'
import { merchantOf } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import { type Order, ordersOf, type Price, payable } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import { hash, type World } from '../core/world.ts'

/**
 * What the app's purchase sheet sells: draws of a pool, places in a team break's period, keys of a chicken round. An area
 * says what is on sale and what a paid order does; carts, prices, coupons, limits and points are here:
 *
 *     sellDraws(PRODUCT_TYPE.teamBreak, {
 *       offers: (world) => periods(world).filter(isOnSale).map(offerOf),
 *       paid: (world, order) => …, // of `order.schedule_id`, `order.num` places
 *     })
 *     answer(CarDetail, { guest: true }, ({ world, user }, id) => ({ ...saleOf(world, offer, user), … }))
 */
export interface DrawOffer extends Goods {
  product_type: (typeof PRODUCT_TYPE)['teamBreak' | 'prizeDraw' | 'chickenBox' | 'blessingBox']
  /** The period or the round; 0 where there are none. */
  schedule_id: number
  name: string
  image: string
  /** In cents, as all prices. */
  price: number
  firstPrice?: number
  /** The most that chance may take off a purchase. */
  luckyDiscount?: number
  /** What one buyer may buy in all. */
  limit?: number
  total: number
  /** Neither paid for nor drawn. */
  left: number
  /** The number of the period or the round, and of the group of rounds. */
  run?: number
  group?: number
  /** Who is in it. */
  buyers?: { avatar: string }[]
  isLive?: boolean
  /** Sold on a page of its own only: no list and no search shows it. */
  isUnlisted?: true
}

export interface DrawOrder extends Order {
  product_id: number
  product_type: number
  schedule_id: number
  num: number
}
export interface DrawCart extends Cart {
  schedule_id: number
  num: number
  /** Each phone has its own. */
  login: string
}

interface Seller {
  offers(world: World): DrawOffer[]
  paid(world: World, order: DrawOrder): void
}
const sellers = new Map<number, Seller>()
export const sellDraws = (product_type: DrawOffer['product_type'], seller: Seller) =>
  void sellers.set(product_type, seller)

export const carts = cartsOf<DrawCart>('draw')
export const orders = ordersOf<DrawOrder>('draw')

const offers = (world: World) => [...sellers.values()].flatMap((seller) => seller.offers(world))
/** For lists. */
export const allOffers = (world: World) => offers(world).filter(({ isUnlisted }) => !isUnlisted)
export const findOffer = (world: World, product_id: unknown) =>
  offers(world).find((offer) => offer.product_id === Number(product_id))

/** What a cart or an order is about, while it is on sale. */
export function offerOf(world: World, { product_id, schedule_id }: Pick<DrawCart, 'product_id' | 'schedule_id'>) {
  const offer = findOffer(world, product_id)
  if (!offer) throw notMine('商品已下架')
  if (offer.schedule_id !== schedule_id) throw refuse(400, '本期已结束，请重新选择')
  return offer
}

const everOrdered = (world: World, { product_id }: DrawOffer) =>
  orders.all(world).filter((order) => order.product_id === product_id)
const ordered = (world: World, offer: DrawOffer) =>
  everOrdered(world, offer).filter(({ schedule_id }) => schedule_id === offer.schedule_id)
const count = (list: DrawOrder[]) => sum(list.map(({ num }) => num))

/** An unpaid order holds its draws. */
export const freeDraws = (world: World, offer: DrawOffer) =>
  Math.max(0, offer.left - count(ordered(world, offer).filter(({ state }) => state === 'unpaid')))

const isBy = (uid: number) => (order: DrawOrder) => order.uid === uid && ['unpaid', 'paid'].includes(order.state)
const boughtBy = (world: World, offer: DrawOffer, uid: number) => ordered(world, offer).filter(isBy(uid))

const limitLeft = (world: World, offer: DrawOffer, uid = 0) =>
  Math.max(0, (offer.limit ?? 0) - count(boughtBy(world, offer, uid)))

/** In whichever period. */
const hasFirstPrice = (world: World, offer: DrawOffer, uid = 0) =>
  offer.firstPrice !== undefined && !everOrdered(world, offer).some(isBy(uid))

/** The fields that all three kinds tell of their sale. */
export const saleOf = (world: World, offer: DrawOffer, user?: User) => ({
  store_name: offer.name,
  price: yuan(offer.price),
  is_first_buy: hasFirstPrice(world, offer, user?.uid) ? 1 : 0,
  first_buy_price: offer.firstPrice === undefined ? '' : yuan(offer.firstPrice),
  total_num: offer.total,
  surplus_num: freeDraws(world, offer),
  is_limit: offer.limit ? 1 : 0,
  limit_count: offer.limit ?? 0,
  surplus_limit_count: limitLeft(world, offer, user?.uid),
})

export function checkCount(world: World, offer: DrawOffer, uid: number, num: unknown): number {
  const wanted = Number(num)
  if (!Number.isInteger(wanted) || wanted < 1) throw refuse(400, '数量有误')
  if (freeDraws(world, offer) < wanted) throw refuse(400, '库存不足')
  if (offer.limit && limitLeft(world, offer, uid) < wanted) throw refuse(400, '超出限购数量')
  return wanted
}

/** The same each time it is asked for: nobody gets a better one by asking again. */
export function discountOf(world: World, uid: number, offer: DrawOffer, num: number, coupon_id: number): number {
  if (!offer.luckyDiscount) return 0
  const purchase = [uid, offer.product_id, offer.schedule_id, num, coupon_id, boughtBy(world, offer, uid).length]
  return hash(purchase.join(':')) % (offer.luckyDiscount + 1)
}

/** What a cart costs with the coupon that the buyer names, after the lucky discount. */
export function priceFor(world: World, user: User, offer: DrawOffer, num: number, named = 0): Price {
  const lines = [{ price: offer.price, num }]
  const { goods } = priceOf({ lines })
  const coupon = named ? couponOf(world, chosenCoupon(world, offer, user.uid, named, goods)) : undefined
  const firstPrice = hasFirstPrice(world, offer, user.uid) ? offer.firstPrice : undefined
  const price = priceOf({ lines, firstPrice, coupon })
  const discount = Math.min(price.pay, discountOf(world, user.uid, offer, num, coupon?.coupon_id ?? 0))
  return { ...price, reduction: discount, pay: price.pay - discount }
}

payable<DrawOrder>('draw', {
  paid: (world, order) => sellers.get(order.product_type)!.paid(world, order),
  about(world, { product_id, num }) {
    const offer = findOffer(world, product_id)
    const shop = offer ? merchantOf(world, offer).name : ''
    return { shop, title: offer?.name ?? '', num, product_id, isDraw: true, thanks: '您的奖品已在 Lumivex 等您揭晓。' }
  },
})
