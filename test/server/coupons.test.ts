// @vitest-environment node
import { expect, test } from 'vitest'
import { PHONES } from '../../server/core/users.ts'
import { resetWorld } from '../../server/core/world.ts'
import {
  CheckCoupon,
  CouponReceive,
  GiftPackageDetail,
  getCodeReceive,
  getCouponList,
  getUnclaimedList,
} from '../../src/api/coupons.ts'
import { getUserPoint, pointLog, postSignUser } from '../../src/api/points.ts'
import { browser } from './browser.ts'

// Follows coupons from grant to expiry and compares the points ledger with the balance, all
// through the client's API. Each test has a world of its own name, so moving the clock in one
// cannot make coupons expire in another. Counts are compared with a value taken beforehand, not
// with fixed numbers.
test('a granted coupon and a package are received once', async () => {
  resetWorld('grants')
  const { call, logIn } = browser('grants')
  await logIn(PHONES.buyer)
  // Counts one page of 20, so all coupons held have to fit on it for the differences to be right.
  const held = async () => (await call(getCouponList, { page: 1, limit: 20 })).data.list.length
  const before = await held()
  const [granted] = (await call(getUnclaimedList)).data.list
  // The second request is sent after the first has been answered, so it meets a coupon that is
  // already taken.
  const twice = [await call(CouponReceive, granted!.coupon_user_id), await call(CouponReceive, granted!.coupon_user_id)]
  expect(twice.map(({ status }) => status)).toEqual([200, 400])
  expect(await held()).toBe(before + 1)

  const code = 'LUMIYHLB00000061'
  const found = () => call(GiftPackageDetail, { opt_type: 2, code })
  const { list, can_receive } = (await found()).data
  expect(can_receive).toBe(1)
  expect((await call(getCodeReceive, { code })).status).toBe(200)
  expect((await call(getCodeReceive, { code })).status).toBe(400)
  expect((await found()).data.can_receive).toBe(0)
  // One more from the grant, and one for each entry of the package. The refused repetitions add
  // nothing.
  expect(await held()).toBe(before + 1 + list.length)
})

test('a coupon is good until the end of the day on its card, and then gone from every list', async () => {
  resetWorld('expiry')
  const { call, logIn, post } = browser('expiry')
  await logIn(PHONES.buyer)
  const held = async () => (await call(getCouponList, { page: 1, limit: 50 })).data.list
  const [coupon] = await held()
  const granted = (await call(getUnclaimedList)).data.list
  // The card shows local time without a zone. The offset is added so that the result doesn't
  // depend on where the test runs.
  const ends = Date.parse(`${coupon!.end_time.replace(' ', 'T')}+08:00`)
  const secondsLeft = Math.floor((ends - Date.now()) / 1000)
  // A minute before the end the coupon is still good, and a minute after it is gone.
  await post('/control/clock', { ahead: secondsLeft - 60 })
  expect((await call(CheckCoupon, coupon!.coupon_id)).data.status).toBe(1)
  expect((await held()).length).toBeGreaterThan(0)
  await post('/control/clock', { ahead: secondsLeft + 60 })
  expect(await held()).toEqual([])
  expect((await call(getUnclaimedList)).data.list).toEqual([])
  // The id was noted before the expiry, since the list no longer offers it. Receiving it directly
  // must fail as well.
  expect((await call(CouponReceive, granted[0]!.coupon_user_id)).message).toBe('优惠券已过期')
})

test('the ledger of points adds up to the balance', async () => {
  resetWorld('points')
  const { call, logIn } = browser('points')
  await logIn(PHONES.buyer)
  const total = async (type: 1 | 2) =>
    (await call(pointLog, { type, page: 1, limit: 100 })).data.list.reduce((sum, { point }) => sum + Number(point), 0)
  const { total_point } = (await call(getUserPoint)).data
  // Type 2 holds what came in and type 1 what went out, and amounts are positive in both. The
  // limit of 100 has to cover the whole ledger for the sums to agree.
  expect((await total(2)) - (await total(1))).toBe(total_point)
  const figures = (await call(postSignUser, { sign: 1, integral: 1, all: 1 })).data
  expect(Number(figures.sum_integral) - Number(figures.deduction_integral)).toBe(total_point)
})
