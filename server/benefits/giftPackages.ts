/*
 * Serves gift packages, bundles of coupons that a buyer receives either with a shared code or by
 * claiming a grant made to them. The fixed catalogue says what a package holds, while the world's
 * list of grants records who was given what and whether it was received. Both ways of receiving go
 * through `receive`, which refuses a repeat and gives the coupons; the caller notes the receipt in
 * the list afterwards.
 */
import { getPackagePopupData, updatePackagePop } from '../../src/api/app.ts'
import { GiftPackageDetail, getCodeReceive, getPackageIdReceive } from '../../src/api/coupons.ts'
import { control } from '../core/control.ts'
import { give } from '../core/coupons.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { heldRecord } from './records.ts'

interface Package {
  package_id: number
  /** Whoever has it receives the package, once. */
  code: string
  name: string
  about: string
  coupons: number[]
}
const PACKAGES: Package[] = [
  {
    package_id: 61,
    code: 'LUMIYHLB00000061',
    name: '新年礼包',
    about: '新年第一箱，我们请您省一点。\n礼包内的优惠券领取后立即到账，有效期七天，每位用户限领一次。',
    coupons: [501, 502, 503],
  },
  { package_id: 62, code: 'LUMIYHLB00000062', name: '签字夜礼包', about: '签字卡专场当晚可用。', coupons: [502, 502] },
  { package_id: 63, code: 'LUMIYHLB00000063', name: '老朋友回归礼包', about: '好久不见，欢迎回来。', coupons: [501] },
]

/** Who was given which package; a package that was received by its code counts as well. */
interface PackageGrant {
  package_user_id: number
  package_id: number
  uid: number
  isReceived: boolean
  isTold?: boolean
}
/**
 * The callback uses `grant`, a const declared below, so it must not run before the module has
 * loaded. This first grant has no `isTold`: it can be received, but the popup doesn't mention it.
 */
const given = slice('package_grants', (world): PackageGrant[] => [
  grant(world, 63, userOfPhone(world, PHONES.buyer)?.uid ?? 0),
])
const grant = (world: World, package_id: number, uid: number, isReceived = false): PackageGrant => ({
  package_user_id: world.id('package_grant'),
  package_id,
  uid,
  isReceived,
})

/** `POST /control/package { package_id, phone }` gives somebody a package to receive. */
control('package', ({ world }, { package_id, phone }) => {
  const user = userOfPhone(world, phone)
  if (!user) throw new Error('No such user')
  const granted = { ...grant(world, Number(package_id), user.uid), isTold: true }
  given(world).push(granted)
  return granted
})

/** The home tab tells of what was given until it is received or put away. */
answer(getPackagePopupData, ({ world, user }) =>
  given(world)
    .filter(({ uid, isTold, isReceived }) => uid === user.uid && isTold && !isReceived)
    .map(({ package_user_id, package_id }) => ({ package_user_id, package_id })),
)
answer(updatePackagePop, ({ world, user }, id) => {
  // Matching the uid as well keeps a buyer from putting away somebody else's grant. An unknown id
  // is ignored, and a grant that was put away can still be received.
  const told = given(world).find((one) => one.uid === user.uid && one.package_user_id === Number(id))
  if (told) told.isTold = false
})

function find(test: (one: Package) => boolean): Package {
  const found = PACKAGES.find(test)
  if (!found) throw refuse(400, '礼包不存在')
  return found
}
/**
 * Asks about the package, not the single grant: what was received by its code can't be received
 * again through a grant of the same package. A guest's undefined uid matches nothing.
 */
const hasReceived = (world: World, uid: number | undefined, { package_id }: Package) =>
  given(world).some((one) => one.uid === uid && one.package_id === package_id && one.isReceived)

answer(GiftPackageDetail, { guest: true }, ({ world, user }, { opt_type, package_id, code }) => {
  const found = find((one) => (Number(opt_type) === 2 ? one.code === code : one.package_id === Number(package_id)))
  // Nobody holds these coupons yet, so the index stands in as `coupon_user_id`. It tells repeats
  // apart: package 62 lists coupon 502 twice, which become 0 and 1.
  const list = found.coupons.map((coupon_id, coupon_user_id) =>
    heldRecord(world, { coupon_user_id, coupon_id, uid: user?.uid ?? 0, order: 0, isUsed: false }),
  )
  const can_receive = hasReceived(world, user?.uid, found) ? 0 : 1
  return { package_name: found.name, package_desc: found.about, list, can_receive }
})

function receive(world: World, uid: number, found: Package): void {
  // This comes before the first `give`, so a refused repeat hands out nothing.
  if (hasReceived(world, uid, found)) throw refuse(400, '您已领取过该礼包')
  for (const coupon_id of found.coupons) give(world, coupon_id, uid)
}

answer(getCodeReceive, ({ world, user }, { code }) => {
  const found = find((one) => one.code === code)
  receive(world, user.uid, found)
  given(world).push(grant(world, found.package_id, user.uid, true))
})

answer(getPackageIdReceive, ({ world, user }, id) => {
  const granted = given(world).find((one) => one.uid === user.uid && one.package_user_id === Number(id))
  if (!granted) throw refuse(400, '礼包不存在')
  receive(
    world,
    user.uid,
    find(({ package_id }) => package_id === granted.package_id),
  )
  // Set only after `receive`, since `hasReceived` would otherwise find this very grant and refuse
  // it.
  granted.isReceived = true
})
