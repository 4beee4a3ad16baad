import {
  CheckCoupon,
  CouponDetailNew,
  CouponReceive,
  couponCenterList,
  getCouponList,
  getCouponProduct,
  getCouponProductList,
  getOtherCouponList,
  getUnclaimedList,
  UseCode,
} from '../../src/api/coupons.ts'
import { listBreaks } from '../breaks/home.ts'
import { findBreak } from '../breaks/state.ts'
import { claim, coupons, fitsProduct, held, holdingRecord, offerRecord } from '../core/coupons.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'

/** Coupons to claim, and those that a user holds. */

answer(getCouponProductList, { guest: true }, ({ world, user }, { product_id }) => {
  const product = findBreak(world, product_id)
  const fitting = product ? Object.values(coupons(world)).filter((coupon) => fitsProduct(coupon, product)) : []
  return { list: fitting.map((coupon) => offerRecord(world, coupon, user?.uid ?? 0)) }
})

answer(getOtherCouponList, { guest: true }, ({ world, user }, query) => {
  const product = findBreak(world, query.product_id)
  const others = Object.values(coupons(world)).filter(
    (coupon) =>
      coupon.mer_id === Number(query.mer_id) && coupon.type !== 3 && !(product && fitsProduct(coupon, product)),
  )
  return { list: paged(others, query, 20).map((coupon) => offerRecord(world, coupon, user?.uid ?? 0)) }
})

/** The coupon centre, or what one shop offers. */
answer(couponCenterList, { guest: true }, ({ world, user }, query) => {
  const offered = Object.values(coupons(world)).filter(({ mer_id }) => !query.mer_id || mer_id === Number(query.mer_id))
  const rows = paged(offered, query).map((coupon) => ({
    ...offerRecord(world, coupon, user?.uid ?? 0),
    mer_id: coupon.mer_id,
    status: 1,
  }))
  return { list: rows }
})

answer(UseCode, ({ world, user }, { code }) => {
  claim(world, String(code ?? '').trim(), user.uid)
  return said('领取成功')
})

answer(getCouponList, ({ world, user }, query) => {
  const own = held(world, user.uid).filter((holding) => !holding.isUsed)
  return { list: paged(own.reverse(), query, 20).map((holding) => holdingRecord(world, holding)) }
})

/** Coupons are in their owner's hands at once here, so none ever waits. */
answer(getUnclaimedList, () => ({ list: [], count: 0 }))
answer(CouponReceive, () => {
  throw refuse(400, '没有待领取的优惠券')
})

const known = (world: Parameters<typeof coupons>[0], id: unknown) => {
  const coupon = coupons(world)[Number(id)]
  if (!coupon) throw refuse(400, '优惠券不存在')
  return coupon
}

answer(CheckCoupon, ({ world }, id) => ({ status: Number(known(world, id).ends > world.now()), admin_status: 1 }))

answer(CouponDetailNew, ({ world, user }, id) => {
  const { coupon_id, code } = known(world, id)
  const holding = { coupon_user_id: 0, coupon_id, uid: user.uid, order: 0, isUsed: false }
  return { ...holdingRecord(world, holding), exchange_code: code }
})

answer(getCouponProduct, { guest: true }, ({ world, user }, query) => {
  const coupon = known(world, query.coupon_id)
  return listBreaks(world, (product) => fitsProduct(coupon, product), query, user?.uid)
})
