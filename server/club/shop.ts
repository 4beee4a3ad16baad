/*
 * Offers coupons for stars and hands them out. `offerCoupons` is given the table below, filled up
 * with common defaults; the list then shows those coupons which have a star price and haven't
 * ended, and `starReceiveCoupon` exchanges one. A coupon whose start lies ahead is listed but
 * refused on exchange. Sorting and the opening text are exported, so other lists can share them.
 */
import { starCouponList, starReceiveCoupon } from '../../src/api/club.ts'
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { breaks } from '../breaks/state.ts'
import { day, moment } from '../core/clock.ts'
import { type Coupon, coupons, give, held, offerCoupons, offerRecord } from '../core/coupons.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { balance, spend } from '../core/money.ts'
import type { World } from '../core/world.ts'

/** Coupons that star value buys. Whoever has one uses it like any other. */

const DAY = 86_400_000
/**
 * The first shop id is skipped; the next three name the shops whose coupons are in the table.
 */
const [, POLAR = 0, HALL = 0, FRAME = 0] = SHOP_IDS

/** The breaks of a shop, of which a coupon may name some. */
const productsOf = (world: World, shop: number, most: number) =>
  breaks(world)
    .filter(({ mer_id }) => mer_id === shop)
    .slice(0, most)
    .map(({ product_id }) => product_id)

type Row = [title: string, price: number, threshold: number, stars: number, more?: Partial<Coupon>]
// biome-ignore format: a table
const rows = (world: World): Row[] => [
  ['球星值专享 全场券', 1000, 0, 120, { perBuyer: 3 }],
  ['球星值专享 满减券', 3000, 19900, 300, { perBuyer: 2 }],
  ['搓卡密立减券', 1500, 9900, 160, { type: 0, range: '6', perBuyer: 2 }],
  ['一番赏抽赏券', 500, 2900, 60, { type: 0, range: '1', perBuyer: 5 }],
  ['福盒 · 小车队 · 搓卡密 三类通用券', 800, 4900, 90, { type: 0, range: '2,3,6,7' }],
  ['极昼卡社 全店券', 2000, 9900, 200, { type: 2, mer_id: POLAR, perBuyer: 2 }],
  ['极昼之夜 指定好卡券', 1200, 5000, 110, { type: 1, mer_id: POLAR, products: productsOf(world, POLAR, 3) }],
  ['九号球馆 本周主推', 1800, 8900, 180, { type: 1, mer_id: HALL, products: productsOf(world, HALL, 1) }],
  ['拾光卡铺 老友券', 600, 3000, 50, { type: 2, mer_id: FRAME }],
  ['元旦狂欢夜 大额券', 10_000, 69900, 880, { starts: world.now() + 2 * DAY, ends: world.now() + 12 * DAY }],
  ['典藏盒大额券 仅此一张 先到先得 兑完即止', 108_800, 888_800, 9800, { total: 1, left: 1 }],
  ['昨日秒空券', 2000, 0, 150, { total: 50, left: 0 }],
]

// `more` is spread last and so replaces the defaults: a row without it is of type 3 and belongs to
// the official shop, while 极昼卡社 turns into type 2 with its own `mer_id`.
offerCoupons((world) =>
  rows(world).map(([title, price, threshold, stars, more]) => ({
    title,
    price,
    threshold,
    stars,
    type: 3,
    mer_id: OFFICIAL_SHOP,
    from: '球星值兑换',
    rule: '使用球星值兑换，兑换后不可退回。每笔订单限用一张，订单取消后自动退回到优惠券。',
    ...more,
  })),
)

/** How the shop's lists are sorted, coupons and goods alike. */
interface Offered {
  price: number
  stars: number
}
/**
 * Keyed by the sort value of the request: 2 and 3 go by price, 4 and 5 by stars, the even ones
 * from high to low.
 */
const ORDERS: Record<string, (a: Offered, b: Offered) => number> = {
  2: (a, b) => b.price - a.price,
  3: (a, b) => a.price - b.price,
  4: (a, b) => b.stars - a.stars,
  5: (a, b) => a.stars - b.stars,
}
/**
 * Sorts the given array in place, so pass one that may be reordered. With an unknown order there
 * is no comparator; plain objects then all compare as the same text and keep their order.
 */
export const sorted = <T extends Offered>(rows: T[], order: unknown): T[] => rows.sort(ORDERS[String(order)])

/**
 * A coupon without `starts` counts as open from the beginning.
 */
const isOpen = (world: World, { starts = 0 }: { starts?: number }) => starts <= world.now()
/** Said of what can't be had yet. */
export const opening = (world: World, { starts = 0 }: { starts?: number }) =>
  starts > world.now() ? `${moment(starts).slice(5, 16)} 开兑` : ''

type StarCoupon = Coupon & { stars: number }
/**
 * Leaves the start out on purpose of the list, which also shows coupons still to come; whoever
 * exchanges one must ask `isOpen` as well.
 */
const isOffered = (world: World, coupon: Coupon): coupon is StarCoupon =>
  Boolean(coupon.stars) && !coupon.isOff && coupon.ends > world.now()

const [PLATFORM, SHOPS] = [1, 2]
answer(starCouponList, ({ world, user }, { type, sort, ...query }) => {
  const issuer = (coupon: Coupon) => (coupon.mer_id === OFFICIAL_SHOP ? PLATFORM : SHOPS)
  // A new array, which `sorted` may therefore reorder. Type 1 keeps the official shop's coupons
  // and 2 those of other shops; a missing type or 0 keeps both.
  const offered = Object.values(coupons(world))
    .filter((coupon) => isOffered(world, coupon))
    .filter((coupon) => !Number(type) || Number(type) === issuer(coupon))
  // `up_status` is 2 for an open coupon and 1 for one to come. `up_time` follows it: the opening
  // time while there is one, otherwise the last day.
  return {
    list: paged(sorted(offered, sort), query).map((coupon) => ({
      ...offerRecord(world, coupon, user.uid),
      coupon_config_id: coupon.coupon_id,
      star_value: coupon.stars,
      up_status: isOpen(world, coupon) ? 2 : 1,
      up_time: opening(world, coupon) || `${day(coupon.ends).slice(5)} 前有效`,
      mer_id: coupon.mer_id,
      status: 1,
    })),
    star_point: balance(user, 'stars'),
    head_pic: picture('head', '球星值兑换-练得越勤 换得越多'),
    head_url: '/pages/news_details/index?id=1584',
    use_rule: '',
  }
})

answer(starReceiveCoupon, ({ world, user }, id) => {
  const coupon = coupons(world)[Number(id)]
  if (!coupon || !isOffered(world, coupon)) throw refuse(400, '该优惠券已下架')
  if (!isOpen(world, coupon)) throw refuse(400, '还未到兑换时间')
  const own = held(world, user.uid).filter(({ coupon_id }) => coupon_id === coupon.coupon_id)
  // Only this coupon's own entries in `held` count towards the limit: with `perBuyer` 2, a user
  // holding two is refused.
  if (own.length >= coupon.perBuyer) throw refuse(400, '已达到兑换上限')
  if (coupon.left <= 0) throw refuse(400, '优惠券已兑完')
  // Comes after all refusals and before the stock is touched, so if the payment throws, `left`
  // stays as it was and no coupon is given.
  spend(world, user, 'stars', coupon.stars, `兑换${coupon.title}`)
  coupon.left -= 1
  give(world, coupon.coupon_id, user.uid)
  // '2,3,6,7' becomes four strings. A missing range is answered with an empty list, since
  // splitting an empty text would give one empty entry.
  return said('兑换成功', {
    type: coupon.type,
    use_product_range: coupon.range ? coupon.range.split(',') : [],
    product_id: coupon.products,
    product_type: PRODUCT_TYPE.cardKey,
  })
})
