/*
 * Fetches four kinds of notices into the cache, gives each kind its own queue, and answers what
 * the user does with the one on show. `fill` writes under the same keys that the queues read, so a
 * fetched notice appears only once `next` runs on its queue. The `leave…` methods take what they
 * need from the current notice, close its queue, and then open a page if the user `looks`.
 */
import {
  type ChickenNotice,
  deleteDrawGoodsProduct,
  getDrawGoodsProductApi,
  getPackagePopupData,
  getRankCouponPopData,
  getUserChickenPop,
  type HitNotice,
  type PackageNotice,
  type RankCouponNotice,
  updateGetCouponPop,
  updatePackagePop,
  updateUserChickenPop,
} from '@/api/app'
import { PRODUCT_TYPE } from '@/api/codes'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { toast } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { clickScheme } from '@/services/links'
import { forAsker } from '@/services/session'
import { useNotices } from './useNotices'

const SOURCES = [
  [KEYS.HIT_NOTICES, getDrawGoodsProductApi],
  [KEYS.PACKAGE_NOTICES, getPackagePopupData],
  [KEYS.CHICKEN_NOTICES, getUserChickenPop],
  [KEYS.RANK_NOTICES, getRankCouponPopData],
] as const

/** Nobody waits for it: what the server hasn't heard it sends again. */
const mark = (call: Promise<unknown>) => void call.catch(() => {})

/** What the server has to tell this user, and what a tap on it does. */
export function useHomeNotices(report: (isDone: boolean) => void) {
  const packages = useNotices<PackageNotice>(
    { key: KEYS.PACKAGE_NOTICES, idOf: ({ package_user_id }) => package_user_id, pause: 500 },
    report,
  )
  const hits = useNotices<HitNotice>({ key: KEYS.HIT_NOTICES, idOf: ({ board_id }) => board_id, pause: 1000 }, report)
  const rankings = useNotices<RankCouponNotice>(
    { key: KEYS.RANK_NOTICES, idOf: ({ coupon_user_id }) => coupon_user_id, pause: 500 },
    report,
  )
  const chickens = useNotices<ChickenNotice>(
    {
      key: KEYS.CHICKEN_NOTICES,
      idOf: ({ message_id }) => message_id,
      pause: 300,
      // Marked as soon as it is shown, while the other three kinds are marked on leaving; so
      // `leaveChicken` has nothing to send.
      shown: ({ message_id }) => mark(updateUserChickenPop(message_id)),
    },
    report,
  )

  return {
    packages,
    hits,
    rankings,
    chickens,
    /** Fetches what is new; a request that fails leaves what was there. */
    fill: (only?: string) =>
      Promise.allSettled(
        SOURCES.filter(([key]) => !only || key === only).map(async ([key, load]) => {
          // A reply without `data` stores an empty list in place of the kept one. `allSettled`
          // lets the other kinds finish when one fails.
          cache.set(key, (await forAsker<{ data?: unknown }>(load())).data ?? [])
        }),
      ),

    /** Put off, a package is offered again at the next start. */
    leavePackage(looks: boolean) {
      // Taken out first, because `close` clears `notice` after its pause and may then put the next
      // one there.
      const { package_user_id, package_id } = packages.notice ?? {}
      packages.close()
      if (!looks || package_user_id === undefined) return
      mark(updatePackagePop(package_user_id))
      void openPage('pages/coupon/index', { package_user_id, package_id, opt_type: 1 })
    },
    // Marked whether or not the user looks, unlike a package. A `product_type` that comes as text
    // still matches after `Number`; a missing one gives `type` 0.
    leaveHit(looks: boolean) {
      const { board_id, product_type } = hits.notice ?? {}
      hits.close()
      if (board_id === undefined) return
      mark(deleteDrawGoodsProduct({ board_id }))
      const type = Number(product_type) === PRODUCT_TYPE.luckyBox ? 1 : 0
      if (looks) void openPage('pages/tear_down_card/tear_down_card_report', { product_id: board_id, type, from: 1 })
    },
    // Looking opens the coupons only if `is_time_out` counts as 0; an undefined one becomes NaN
    // and ends in the toast.
    leaveRanking(looks: boolean) {
      const { coupon_user_id, is_time_out } = rankings.notice ?? {}
      rankings.close()
      if (coupon_user_id === undefined) return
      mark(updateGetCouponPop(coupon_user_id))
      if (!looks) return
      if (Number(is_time_out) === 0) void openPage('pages/users/user_coupon/index')
      else void toast('优惠券已失效，请联系商家')
    },
    leaveChicken(looks: boolean) {
      const link = chickens.notice?.message_url
      chickens.close()
      if (looks) void clickScheme(link)
    },
  }
}
