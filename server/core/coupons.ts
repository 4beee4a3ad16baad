import type { OrderCreateRequest } from '../../src/api/checkout.ts'
import { COUPON_TYPE, PRODUCT_TYPE } from '../../src/api/codes.ts'
import { day, moment } from './clock.ts'
import { refuse } from './endpoints.ts'
import { merchants, OFFICIAL_SHOP, SHOP_IDS } from './merchants.ts'
import { yuan } from './money.ts'
import { users } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * Coupons and who holds them. The core's orders lock a coupon while they are unpaid, use it up when they are paid and
 * free it when they are not; an area asks which ones fit, and may offer its own:
 *
 *     offerCoupons((world) => [{ title: '抽赏券', price: 500, threshold: 3000, type: COUPON_TYPE.families, range: '1', mer_id: 65 }])
 *     const [best] = couponsFor(world, product, user.uid)
 *     const holding = chosenCoupon(world, product, user.uid, named, goods) // refuses what can't be used
 */
export interface Coupon {
  coupon_id: number
  code: string
  title: string
  price: number
  threshold: number
  /** 0 kinds of products, 1 listed products, 2 all of its shop, 3 the whole platform. */
  type: 0 | 1 | 2 | 3
  mer_id: number
  products: number[]
  range: string
  rule: string
  from: string
  /** When it can be used at the earliest; at once without it. */
  starts?: number
  ends: number
  /** The operator has taken it back. */
  isOff?: boolean
  total: number
  left: number
  perBuyer: number
  /** Given for something that was done: nobody can claim it. */
  isReward?: true
  /** Its price in star value: the star club sells it, and nobody gives it away. */
  stars?: number
}

/** A coupon in somebody's hands. */
export interface Holding {
  coupon_user_id: number
  coupon_id: number
  uid: number
  /** The order that holds it or used it up; 0 while it's free. */
  order: number
  isUsed: boolean
}

const WEEK = 7 * 86_400_000
/** A coupon is good until the end of its last day, as its card says. */
const endOfDay = (time: number) => Date.parse(`${day(time)}T23:59:59+08:00`)

type Offer = Pick<Coupon, 'title' | 'price' | 'threshold' | 'type' | 'mer_id'> & Partial<Coupon>
const offers: ((world: World) => Offer[])[] = []
export const offerCoupons = (offer: (world: World) => Offer[]) => void offers.push(offer)

/** Three that fit anywhere or a kind, for each shop one for all of its goods, and what the areas offer. */
const general = (world: World): Offer[] => [
  { title: '新人见面礼', price: 500, threshold: 0, type: COUPON_TYPE.platform, from: '平台', mer_id: OFFICIAL_SHOP },
  {
    title: '平台满减券',
    price: 2000,
    threshold: 19900,
    type: COUPON_TYPE.platform,
    from: '平台',
    mer_id: OFFICIAL_SHOP,
    perBuyer: 3,
  },
  {
    title: '搓卡密专享',
    price: 1000,
    threshold: 9900,
    type: COUPON_TYPE.families,
    range: '6',
    from: '活动',
    mer_id: OFFICIAL_SHOP,
  },
  ...SHOP_IDS.map(
    (mer_id, index): Offer => ({
      title: `${merchants(world)[mer_id]!.name} 全店券`,
      price: 300 + (index % 4) * 200,
      threshold: 3000 + index * 500,
      type: COUPON_TYPE.shop,
      mer_id,
    }),
  ),
]

const RULE = '每笔订单限用一张，不与首购优惠同享；订单取消后自动退回。'

function made(world: World, offer: Offer, index: number): Coupon {
  const coupon_id = 501 + index
  const total = 200 + (index % 5) * 100
  const { rule = RULE, type } = offer
  return {
    coupon_id,
    code: `LUMI${coupon_id}YHQ000000`.slice(0, 16),
    products: [],
    range: '',
    from: '店铺',
    ends: endOfDay(world.now() + WEEK),
    total,
    left: Math.round(total * (0.2 + world.random() * 0.7)),
    perBuyer: 1,
    ...offer,
    rule: type === COUPON_TYPE.shop || type === COUPON_TYPE.platform ? `${rule}商城商品不可用。` : rule,
  }
}

export const coupons = slice('coupons', (world): Record<number, Coupon> => {
  const all = [general, ...offers].flatMap((offer) => offer(world)).map((offer, index) => made(world, offer, index))
  return Object.fromEntries(all.map((coupon) => [coupon.coupon_id, coupon]))
})

/** One more coupon, such as a test needs. */
export function addCoupon(world: World, offer: Partial<Offer> = {}): Coupon {
  const usual = { title: '测试券', price: 500, threshold: 0, type: COUPON_TYPE.platform, mer_id: OFFICIAL_SHOP }
  const coupon = made(world, { ...usual, ...offer }, Object.keys(coupons(world)).length)
  coupons(world)[coupon.coupon_id] = coupon
  return coupon
}

/** The users that the world begins with hold the first three. */
export const holdings = slice('coupon_holdings', (world): Record<number, Holding> => {
  const gifts = Object.values(users(world)).flatMap(({ uid }) => [501, 502, 503].map((id) => [uid, id]))
  return Object.fromEntries(
    gifts.map(([uid, coupon_id]) => holding(world, coupon_id!, uid!)).map((one) => [one.coupon_user_id, one]),
  )
})

const holding = (world: World, coupon_id: number, uid: number): Holding => ({
  coupon_user_id: world.id('coupon_user'),
  coupon_id,
  uid,
  order: 0,
  isUsed: false,
})

export function give(world: World, coupon_id: number, uid: number): Holding {
  const given = holding(world, coupon_id, uid)
  holdings(world)[given.coupon_user_id] = given
  return given
}

export const held = (world: World, uid: number) => Object.values(holdings(world)).filter((one) => one.uid === uid)

export const isOver = (world: World, holding: Pick<Holding, 'coupon_id'>) =>
  couponOf(world, holding).ends <= world.now()

/** All that anybody can claim. */
export const claimable = (world: World) =>
  Object.values(coupons(world)).filter(({ isReward, stars }) => !isReward && !stars)

export const couponOf = (world: World, { coupon_id }: Pick<Holding, 'coupon_id'>): Coupon => coupons(world)[coupon_id]!

/** What a coupon takes off goods of this price. */
export const offOf = (coupon: Pick<Coupon, 'price' | 'threshold'> | undefined, goods: number): number =>
  coupon && coupon.threshold <= goods ? Math.min(coupon.price, goods) : 0

/** An unpaid order keeps its coupon; one that was cancelled or ran out has given it back. */
export const isLocked = (holding: Holding) => holding.order > 0 && !holding.isUsed

/** Picks the coupons that can pay now, for goods of this price. */
export const canUse = (world: World, goods: number) => (holding: Holding) =>
  !isLocked(holding) && couponOf(world, holding).threshold <= goods

/** For the orders of the core: 0 frees the coupons. */
export function bindCoupons(world: World, ids: number[], order: number, isUsed = false): void {
  for (const id of ids) Object.assign(holdings(world)[id]!, { order, isUsed })
}

export interface Goods {
  product_id: number
  product_type: number
  mer_id: number
}
/** The codes by which `range` names kinds of products. */
const FAMILIES: Record<number, string> = {
  [PRODUCT_TYPE.goods]: '5',
  [PRODUCT_TYPE.teamBreak]: '2',
  [PRODUCT_TYPE.prizeDraw]: '1',
  [PRODUCT_TYPE.cardKey]: '6',
  [PRODUCT_TYPE.luckyBox]: '7',
}

export function fitsProduct(coupon: Coupon, goods: Goods): boolean {
  if (coupon.type === COUPON_TYPE.platform) return true
  if (coupon.type === COUPON_TYPE.shop) return coupon.mer_id === goods.mer_id
  if (coupon.type === COUPON_TYPE.goods) return coupon.products.includes(goods.product_id)
  return coupon.range.split(',').includes(FAMILIES[goods.product_type]!)
}

export const isUsable = (world: World, { starts = 0, ends, isOff }: Coupon) =>
  !isOff && starts <= world.now() && ends > world.now()

/** A buyer's coupons for something, the best first. */
export function couponsFor(world: World, goods: Goods, uid: number): Holding[] {
  return held(world, uid)
    .filter((holding) => !holding.isUsed)
    .filter((holding) => fitsProduct(couponOf(world, holding), goods) && isUsable(world, couponOf(world, holding)))
    .sort((a, b) => couponOf(world, b).price - couponOf(world, a).price)
}

/** The coupon that an order names: it must be this buyer's, fit, be free and reach its threshold. */
export function chosenCoupon(world: World, goods: Goods, uid: number, id: number, amount: number): Holding {
  const holding = couponsFor(world, goods, uid).find(({ coupon_user_id }) => coupon_user_id === id)
  if (!holding) throw refuse(400, '优惠券不可用，请重新选择')
  if (isLocked(holding)) throw refuse(400, '优惠券已在待支付订单中')
  if (couponOf(world, holding).threshold > amount) throw refuse(400, '未到可使用金额')
  return holding
}

/** The coupon that an order's request names: one for each merchant, or a single choice for an order that is free. */
export function namedCoupon(coupon: OrderCreateRequest['coupon'], { mer_id, product_id }: Omit<Goods, 'product_type'>) {
  const all = (coupon ?? {}) as Record<string, unknown>
  const choice = (all[mer_id] ?? all) as { general?: unknown; store?: unknown; product?: Record<string, unknown> }
  return Number(choice.general || choice.store || choice.product?.[product_id]) || 0
}

/** A coupon in somebody's hands, as lists and order checks show it. */
export function holdingRecord(world: World, holding: Holding, goods = Number.POSITIVE_INFINITY) {
  const coupon = couponOf(world, holding)
  const shop = merchants(world)[coupon.mer_id]
  return {
    coupon_user_id: holding.coupon_user_id,
    coupon_id: coupon.coupon_id,
    coupon_title: coupon.title,
    coupon_price: yuan(coupon.price),
    use_min_price: yuan(coupon.threshold),
    end_time: moment(coupon.ends),
    is_use_time: Number((coupon.starts ?? 0) <= world.now()),
    can_use: coupon.threshold <= goods ? (1 as const) : (0 as const),
    is_lock: isLocked(holding) ? (1 as const) : (0 as const),
    checked: false,
    mer_id: coupon.mer_id,
    mer_logo: shop?.logo ?? '',
    mer_show_name: shop?.name ?? '',
    from_type: coupon.from,
    use_rule: coupon.rule,
    coupon: {
      coupon_id: coupon.coupon_id,
      type: coupon.type,
      use_product_range: coupon.range,
      coupon_type: 1 as const,
      status: Number(!coupon.isOff),
      admin_status: 1,
    },
    product: [],
  }
}

/** A coupon that can be claimed, as the sheets of shops and products show it. */
export function offerRecord(world: World, coupon: Coupon, uid: number) {
  const shop = merchants(world)[coupon.mer_id]
  return {
    coupon_id: coupon.coupon_id,
    exchange_code: coupon.code,
    coupon_name: coupon.title,
    coupon_price: yuan(coupon.price).replace(/\.00$/, ''),
    use_min_price: yuan(coupon.threshold).replace(/\.00$/, ''),
    type: coupon.type,
    end_time: day(coupon.ends),
    use_rule: coupon.rule,
    mer_logo: shop?.logo ?? '',
    mer_show_name: shop?.name ?? '',
    remain_count: coupon.left,
    total_count: coupon.total,
    user_receives_limit: coupon.perBuyer,
    get_count: held(world, uid).filter(({ coupon_id }) => coupon_id === coupon.coupon_id).length,
  }
}

export function claim(world: World, code: string, uid: number): Holding {
  const coupon = claimable(world).find((one) => one.code === code)
  if (!coupon) throw refuse(400, '兑换码无效')
  if (coupon.isOff || coupon.ends <= world.now()) throw refuse(400, '优惠券已过期')
  const own = held(world, uid).filter(({ coupon_id }) => coupon_id === coupon.coupon_id)
  if (own.length >= coupon.perBuyer) throw refuse(400, '已达到领取上限')
  if (coupon.left <= 0) throw refuse(400, '优惠券已领完')
  coupon.left -= 1
  return give(world, coupon.coupon_id, uid)
}
