/*
 * Keeps the coupons of a world and the holdings that put them into users' hands, and decides which
 * of them a buyer may use for a break. A holding points to its coupon by coupon_id and to an order
 * by number, so title, price and end date are looked up in the coupon each time. Claiming adds a
 * holding and lowers the coupon's stock. For an order, couponsFor narrows the buyer's holdings and
 * chosenCoupon makes the last checks on the one that was named.
 */
import { refuse } from '../endpoints.ts'
import { moment } from '../time.ts'
import { users } from '../users.ts'
import { slice, type World } from '../world.ts'
import { yuan } from './pricing.ts'
import type { Break, Coupon, Holding } from './records.ts'
import { OFFICIAL_SHOP } from './seed.ts'
import { breaks, findOrder, shops } from './state.ts'
import { isUnpaid } from './stock.ts'

const WEEK = 7 * 86_400_000

/**
 * An offer must state these four fields; whatever else it leaves out is filled in from the
 * defaults below.
 */
type Offer = Pick<Coupon, 'title' | 'price' | 'threshold' | 'type'> & Partial<Coupon>

/** Coupons of every kind: three that fit anywhere, and for each shop one for all of its goods and one for a few. */
export const coupons = slice('coupons', (world): Record<number, Coupon> => {
  // Order matters: ids follow the position in this list, and holdings names the first three by
  // number. An entry put before them would change what the first users hold.
  const offers: Offer[] = [
    { title: '新人见面礼', price: 500, threshold: 0, type: 3, from: '平台', mer_id: OFFICIAL_SHOP },
    { title: '平台满减券', price: 2000, threshold: 19900, type: 3, from: '平台', mer_id: OFFICIAL_SHOP, perBuyer: 3 },
    { title: '搓卡密专享', price: 1000, threshold: 9900, type: 0, range: '6', from: '活动', mer_id: OFFICIAL_SHOP },
    ...Object.values(shops(world)).flatMap(({ mer_id, name }, index): Offer[] => [
      { title: `${name} 全店券`, price: 300 + (index % 4) * 200, threshold: 3000 + index * 500, type: 2, mer_id },
      {
        title: '本期好卡券',
        price: 800,
        threshold: 5000,
        type: 1,
        mer_id,
        products: productsOf(world, mer_id),
        perBuyer: 2,
      },
    ]),
  ]
  return Object.fromEntries(
    offers.map((offer, index) => {
      // The first three get 501 to 503; then each shop takes two in a row, the first shop 504 and
      // 505, the second 506 and 507.
      const coupon_id = 501 + index
      // Runs through 200, 300, 400, 500 and 600, then starts again at 200.
      const total = 200 + (index % 5) * 100
      // The offer is spread last, so that its own fields replace these defaults. With a total of
      // 300, left falls between 60 and 270. The code comes to exactly 16 characters for a
      // three-digit id, and the slice keeps that length for longer ids.
      const coupon: Coupon = {
        coupon_id,
        code: `LUMI${coupon_id}YHQ000000`.slice(0, 16),
        mer_id: 0,
        products: [],
        range: '',
        rule: '每笔订单限用一张，不与首购优惠同享；订单取消后自动退回。',
        from: '店铺',
        ends: world.now() + WEEK,
        total,
        left: Math.round(total * (0.2 + world.random() * 0.7)),
        perBuyer: 1,
        ...offer,
      }
      return [coupon_id, coupon]
    }),
  )
})

/**
 * Takes at most three, in the order of breaks(world). A shop without breaks gets an empty list,
 * and its coupon of type 1 then fits nothing.
 */
const productsOf = (world: World, mer_id: number) =>
  breaks(world)
    .filter((product) => product.mer_id === mer_id)
    .map(({ product_id }) => product_id)
    .slice(0, 3)

/** The users that the world begins with hold the coupons that fit anywhere. */
export const holdings = slice('coupon_holdings', (world): Record<number, Holding> => {
  // Pairs each user with each of the three ids: uid 7 gives [7, 501], [7, 502] and [7, 503]. The
  // stock in left is not lowered for these.
  const gifts = Object.values(users(world)).flatMap(({ uid }) => [501, 502, 503].map((coupon_id) => [uid, coupon_id]))
  return Object.fromEntries(
    gifts.map(([uid, coupon_id]) => holding(world, coupon_id!, uid!)).map((one) => [one.coupon_user_id, one]),
  )
})

/**
 * An order of 0 means that no order uses the coupon, which isLocked relies on.
 */
const holding = (world: World, coupon_id: number, uid: number): Holding => ({
  coupon_user_id: world.id('coupon_user'),
  coupon_id,
  uid,
  order: 0,
  isUsed: false,
})

/**
 * Checks neither stock nor the limit per buyer; claim does both before it calls this.
 */
export function give(world: World, coupon_id: number, uid: number): Holding {
  const given = holding(world, coupon_id, uid)
  holdings(world)[given.coupon_user_id] = given
  return given
}

/**
 * Includes used, expired and locked holdings; callers filter for themselves.
 */
export const held = (world: World, uid: number) => Object.values(holdings(world)).filter((one) => one.uid === uid)

export const couponOf = (world: World, { coupon_id }: Pick<Holding, 'coupon_id'>): Coupon => coupons(world)[coupon_id]!

/** An unpaid order keeps its coupon; one that was cancelled or ran out has given it back. */
export function isLocked(world: World, holding: Holding): boolean {
  // The lock is derived from the order's present state, not stored, so it ends by itself once the
  // order is no longer unpaid. An order that can't be found locks nothing.
  const order = holding.order ? findOrder(world, holding.order) : undefined
  return !!order && isUnpaid(world, order)
}

/**
 * Translates a break's product_type into the number that a coupon's range uses.
 */
const BREAK_FAMILIES: Record<number, string> = { 9: '6', 11: '7' }

/**
 * Types 3, 2 and 1 go from the widest to the narrowest; any other type is matched by range. A
 * range of '6' fits product_type 9 but not 11, and a product_type that the table lacks fits no
 * range.
 */
export function fitsProduct(coupon: Coupon, product: Break): boolean {
  if (coupon.type === 3) return true
  if (coupon.type === 2) return coupon.mer_id === product.mer_id
  if (coupon.type === 1) return coupon.products.includes(product.product_id)
  return coupon.range.split(',').includes(BREAK_FAMILIES[product.product_type]!)
}

/** A buyer's coupons for a break, the best first. */
export function couponsFor(world: World, product: Break, uid: number): Holding[] {
  // Locked coupons and those whose threshold isn't reached stay in, since holdingRecord marks them
  // with is_lock and can_use. Equal prices keep their order.
  return held(world, uid)
    .filter((holding) => !holding.isUsed)
    .filter((holding) => fitsProduct(couponOf(world, holding), product) && couponOf(world, holding).ends > world.now())
    .sort((a, b) => couponOf(world, b).price - couponOf(world, a).price)
}

/** The coupon that an order names: it must be this buyer's, fit, be free and reach its threshold. */
export function chosenCoupon(world: World, product: Break, uid: number, id: number, goods: number): Holding {
  // Searching only the buyer's fitting coupons gives one answer for an unknown id, somebody else's
  // coupon, a used one and an expired one.
  const holding = couponsFor(world, product, uid).find(({ coupon_user_id }) => coupon_user_id === id)
  if (!holding) throw refuse(400, '优惠券不可用，请重新选择')
  if (isLocked(world, holding)) throw refuse(400, '优惠券已在待支付订单中')
  // Reaching the threshold exactly is enough: 5000 passes for a threshold of 5000, 4999 doesn't.
  if (couponOf(world, holding).threshold > goods) throw refuse(400, '未到可使用金额')
  return holding
}

const day = (time: number) => moment(time).slice(0, 10)

/** A coupon in somebody's hands, as lists and order checks show it. */
export function holdingRecord(world: World, holding: Holding, goods = Number.POSITIVE_INFINITY) {
  // Without an amount, goods is infinite, so can_use is 1 whatever the threshold.
  const coupon = couponOf(world, holding)
  const shop = shops(world)[coupon.mer_id]
  return {
    coupon_user_id: holding.coupon_user_id,
    coupon_id: coupon.coupon_id,
    coupon_title: coupon.title,
    coupon_price: yuan(coupon.price),
    use_min_price: yuan(coupon.threshold),
    end_time: `${day(coupon.ends)} 23:59:59`,
    is_use_time: 1 as const,
    can_use: coupon.threshold <= goods ? (1 as const) : (0 as const),
    is_lock: isLocked(world, holding) ? (1 as const) : (0 as const),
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
      status: 1,
      admin_status: 1,
    },
    product: [],
  }
}

/** A coupon that can be claimed, as the sheets of shops and products show it. */
export function offerRecord(world: World, coupon: Coupon, uid: number) {
  const shop = shops(world)[coupon.mer_id]
  // Amounts lose a trailing '.00' here, so '8.00' reads '8' but '8.50' stays. get_count includes
  // used coupons, just as the limit in claim does.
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
  const coupon = Object.values(coupons(world)).find((one) => one.code === code)
  if (!coupon) throw refuse(400, '兑换码无效')
  if (coupon.ends <= world.now()) throw refuse(400, '优惠券已过期')
  // Used coupons count too, so a coupon with a perBuyer of 1 can't be claimed again after it was
  // spent.
  const own = held(world, uid).filter(({ coupon_id }) => coupon_id === coupon.coupon_id)
  if (own.length >= coupon.perBuyer) throw refuse(400, '已达到领取上限')
  if (coupon.left <= 0) throw refuse(400, '优惠券已领完')
  // Changed only after every check has passed, and together with give, so that a refused claim
  // costs no stock.
  coupon.left -= 1
  return give(world, coupon.coupon_id, uid)
}
