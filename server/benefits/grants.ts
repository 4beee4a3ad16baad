/*
 * Keeps coupons that were granted to a buyer until they claim them. The control call adds a grant,
 * the list shows those that aren't over, and a claim takes the grant out of the world's list and
 * gives the real coupon instead.
 */
import { CouponReceive, getUnclaimedList } from '../../src/api/coupons.ts'
import { control } from '../core/control.ts'
import { coupons, give, isOver, offerCoupons } from '../core/coupons.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { OFFICIAL_SHOP } from '../core/merchants.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { heldRecord } from './records.ts'

/** Coupons that the operator has given to somebody, who still has to claim them. */
interface Grant {
  coupon_user_id: number
  coupon_id: number
  uid: number
}

const DAY = 86_400_000

offerCoupons((world) =>
  [
    { title: '一番赏首抽券', price: 300, threshold: 0, range: '1' },
    { title: '组队福盒通用券', price: 650, threshold: 4900, range: '2,3,7' },
    { title: '元旦狂欢夜预热券', price: 5000, threshold: 39900, range: '6', starts: world.now() + 3 * DAY },
  ].map((offer) => ({ ...offer, type: 0, from: '活动', mer_id: OFFICIAL_SHOP })),
)

const FIRST = ['组队福盒通用券', '元旦狂欢夜预热券', '一番赏首抽券', '本期好卡券', '搓卡密专享']

/**
 * Each title in `FIRST` must match an offered coupon exactly. Two of them aren't offered in this
 * module, and a title without a coupon would make `grant` throw while destructuring.
 */
const grants = slice('coupon_grants', (world): Grant[] => {
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? 0
  return FIRST.map((title) => grant(world, Object.values(coupons(world)).find((one) => one.title === title)!, uid))
})

const grant = (world: World, { coupon_id }: { coupon_id: number }, uid: number): Grant => ({
  coupon_user_id: world.id('coupon_grant'),
  coupon_id,
  uid,
})

/** `POST /control/grant { coupon_id, phone }` */
control('grant', ({ world }, { coupon_id, phone }) => {
  const user = userOfPhone(world, phone)
  const coupon = coupons(world)[Number(coupon_id)]
  if (!user || !coupon) throw new Error('No such user or coupon')
  grants(world).push(grant(world, coupon, user.uid))
})

answer(getUnclaimedList, { guest: true }, ({ world, user }) => {
  // A guest has no uid to match, so they get an empty list and a count of 0.
  const own = grants(world).filter((one) => one.uid === user?.uid && !isOver(world, one))
  return { list: own.map((one) => heldRecord(world, { ...one, order: 0, isUsed: false })), count: own.length }
})

answer(CouponReceive, ({ world, user }, id) => {
  const all = grants(world)
  const at = all.findIndex((one) => one.uid === user.uid && one.coupon_user_id === Number(id))
  if (at < 0) throw refuse(400, '该优惠券已领取或已失效')
  const { coupon_id } = all[at]!
  // An expired grant is refused before the splice, so it stays stored; the list above merely
  // leaves it out.
  if (isOver(world, { coupon_id })) throw refuse(400, '优惠券已过期')
  // Removing the grant is what makes a claim single: a second one finds no index and is refused
  // above.
  all.splice(at, 1)
  give(world, coupon_id, user.uid)
})
