import { getCouponList } from '@/api/coupons'
import type { Id } from '@/api/endpoint'
import { openPage } from '@/platform/pages'

const heldIds = async () =>
  (await getCouponList({ page: 1, limit: 20 })).data.list.map(({ coupon_user_id }) => coupon_user_id)

/** What every `useDeed` that claims coupons shares: they have arrived when the user holds one that he didn't hold before. */
export const couponClaim = {
  proof: {
    mark: heldIds,
    isDone: async (before: Id[]) => (await heldIds()).some((id) => !before.includes(id)),
  },
  unknown: {
    text: '网络异常，请到我的优惠券查看是否已领取',
    button: '我的优惠券',
    look(): void {
      void openPage('pages/users/user_coupon/index')
    },
  },
}
