/*
 * Answers the calls about coupons: what can be claimed for a product, at a shop or in the coupon
 * centre, what a user holds, and what one coupon is good for. The lists start from `claimable` or
 * `held`, are narrowed here, and are cut into pages where the call has them. Rows are shaped by
 * `offerRecord` for offers and `heldRecord` for holdings. Most calls are open to guests, who count
 * as user 0.
 */
import { COUPON_TYPE } from '../../src/api/codes.ts'
import {
  CheckCoupon,
  CouponDetailNew,
  couponCenterList,
  getCouponList,
  getCouponProduct,
  getCouponProductList,
  getOtherCouponList,
  UseCode,
} from '../../src/api/coupons.ts'
import { listBreaks } from '../breaks/home.ts'
import { findBreak } from '../breaks/state.ts'
import {
  type Coupon,
  claim,
  claimable,
  coupons,
  fitsProduct,
  held,
  isOver,
  isUsable,
  offerRecord,
} from '../core/coupons.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { OFFICIAL_SHOP } from '../core/merchants.ts'
import { heldRecord } from './records.ts'

/** Coupons to claim, and those that a user holds. */

answer(getCouponProductList, { guest: true }, ({ world, user }, { product_id }) => {
  const product = findBreak(world, product_id)
  // An unknown product gives an empty list, not a refusal.
  const fitting = product ? claimable(world).filter((coupon) => fitsProduct(coupon, product)) : []
  return { list: fitting.map((coupon) => offerRecord(world, coupon, user?.uid ?? 0)) }
})

answer(getOtherCouponList, { guest: true }, ({ world, user }, query) => {
  const product = findBreak(world, query.product_id)
  // The counterpart of the list above: the shop's own coupons that don't fit this product. Without
  // a known product nothing is left out for fitting.
  const others = claimable(world).filter(
    (coupon) =>
      coupon.mer_id === Number(query.mer_id) &&
      coupon.type !== COUPON_TYPE.platform &&
      !(product && fitsProduct(coupon, product)),
  )
  return { list: paged(others, query, 20).map((coupon) => offerRecord(world, coupon, user?.uid ?? 0)) }
})

/**
 * The values of `type` in the request: coupons of the official shop, or those of all other shops.
 */
const [PLATFORM, SHOPS] = [1, 2]
/** The coupon centre, or what one shop offers. */
answer(couponCenterList, { guest: true }, ({ world, user }, query) => {
  // A missing or zero `type` and a missing `mer_id` don't filter. With `type` 2, a coupon passes
  // only if its `mer_id` isn't the official shop's.
  const isShown = (coupon: Coupon) =>
    !coupon.isOff &&
    coupon.ends > world.now() &&
    (!query.mer_id || coupon.mer_id === Number(query.mer_id)) &&
    (!Number(query.type) || Number(query.type) === (coupon.mer_id === OFFICIAL_SHOP ? PLATFORM : SHOPS))
  // Filtered before paging, so that pages are cut from what is shown.
  const offered = claimable(world).filter(isShown)
  const rows = paged(offered, query).map((coupon) => ({
    ...offerRecord(world, coupon, user?.uid ?? 0),
    mer_id: coupon.mer_id,
    status: 1,
  }))
  const head_pic = picture('head', '领券中心-先领券 再拆卡')
  return { list: rows, head_pic, head_url: '/pages/news_details/index?id=1584' }
})

answer(UseCode, ({ world, user }, { code }) => {
  // Trimmed, as a pasted code may bring spaces along.
  claim(world, String(code ?? '').trim(), user.uid)
  return said('领取成功')
})

answer(getCouponList, ({ world, user }, query) => {
  // `filter` makes a new array, so the `reverse` below turns only that one round and leaves the
  // user's holdings in their order.
  const own = held(world, user.uid).filter((holding) => !holding.isUsed && !isOver(world, holding))
  return { list: paged(own.reverse(), query, 20).map((holding) => heldRecord(world, holding)) }
})

/**
 * Turns an id from a request into its coupon, or refuses, so the calls below needn't handle a
 * missing one.
 */
const known = (world: Parameters<typeof coupons>[0], id: unknown) => {
  const coupon = coupons(world)[Number(id)]
  if (!coupon) throw refuse(400, '优惠券不存在')
  return coupon
}

answer(CheckCoupon, ({ world }, id) => ({ status: Number(isUsable(world, known(world, id))), admin_status: 1 }))

answer(CouponDetailNew, { guest: true }, ({ world, user }, id) => {
  const { coupon_id, code } = known(world, id)
  // `heldRecord` expects a holding, but this page shows a coupon that may not be claimed yet. So
  // an unused one is made up for the reply, with 0 for its id and order, and isn't stored.
  const holding = { coupon_user_id: 0, coupon_id, uid: user?.uid ?? 0, order: 0, isUsed: false }
  return { ...heldRecord(world, holding), exchange_code: code }
})

answer(getCouponProduct, { guest: true }, ({ world, user }, query) => {
  const coupon = known(world, query.coupon_id)
  // The list of breaks does the paging and the rows; only the test for which products the coupon
  // fits comes from here.
  return listBreaks(world, (product) => fitsProduct(coupon, product), query, user?.uid)
})
