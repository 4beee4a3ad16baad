import {
  getNewHandGuideInfoPop,
  getRankCouponPopData,
  getUserChickenPop,
  updateGetCouponPop,
  updateUserChickenPop,
} from '../../src/api/app.ts'
import { drawNewHandGuideCouponApi } from '../../src/api/coupons.ts'
import { lastPlaceOf } from '../club/ranks.ts'
import { control } from '../core/control.ts'
import { coupons, give } from '../core/coupons.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** What the home tab tells a user once: a coupon won on a ranking, the draw of a chicken box, the guide. */

type Kind = 'coupon' | 'chicken' | 'guide'
interface Notice {
  id: number
  uid: number
  kind: Kind
}
const notices = slice('notices', (): Notice[] => [])

export const tellOnce = (world: World, uid: number, kind: Kind) =>
  void notices(world).push({ id: world.id('notice'), uid, kind })

/** `POST /control/notice { phone, kind }` */
control('notice', ({ world }, { phone, kind }) => {
  const user = userOfPhone(world, phone)
  if (!user || !['coupon', 'chicken', 'guide'].includes(String(kind))) throw new Error('Who, and what?')
  tellOnce(world, user.uid, kind as Kind)
})

const waiting = (world: World, uid: number | undefined, wanted: Kind) =>
  notices(world).filter((notice) => notice.uid === uid && notice.kind === wanted)

function seen(world: World, uid: number, kind: Kind, id?: unknown) {
  const list = notices(world)
  const left = list.filter((one) => one.uid !== uid || one.kind !== kind || (id !== undefined && one.id !== Number(id)))
  list.splice(0, list.length, ...left)
}

const BEST = 3
/** The weeks whose best have their coupons. */
const rewarded = slice('rewardedWeeks', (): Record<string, number> => ({}))

/** The first three of a week get a coupon, and hear of it when they come back. Tells the user's place; 0 without one. */
function rewardPlace(world: World, uid: number): number {
  const { week, place } = lastPlaceOf(world, uid)
  if (!place || place > BEST || rewarded(world)[uid] === week) return place
  rewarded(world)[uid] = week
  give(world, Number(Object.keys(coupons(world))[0]), uid)
  tellOnce(world, uid, 'coupon')
  return place
}

answer(getRankCouponPopData, ({ world, user }) => {
  const place = rewardPlace(world, user.uid)
  return waiting(world, user.uid, 'coupon').map(({ id }) => ({
    coupon_user_id: id,
    coupon_title: `球员周榜第 ${place || BEST} 名专享券`,
    is_time_out: 0,
  }))
})
answer(updateGetCouponPop, ({ world, user }, id) => seen(world, user.uid, 'coupon', id))

answer(getUserChickenPop, ({ world, user }) =>
  waiting(world, user.uid, 'chicken').map(({ id }) => ({
    message_id: id,
    content: '您参与的吃鸡福盒已完成抽取，结果现已公示。',
    message_url: '/pages/users/user_lucky_box/mine_lucky_box?pageType=1',
  })),
)
answer(updateUserChickenPop, ({ world, user }, id) => seen(world, user.uid, 'chicken', id))

// The guide: each of its buttons gives a coupon and leads to a prize draw

const [LEFT, RIGHT] = [3501, 3503]

answer(getNewHandGuideInfoPop, ({ world, user }) =>
  waiting(world, user.uid, 'guide').length
    ? {
        guide_image: picture('banner', '欢迎来到 Lumivex-选一份见面礼'),
        left_btn_img: picture('banner', '新秀之星'),
        right_btn_img: picture('banner', '冠军嘉年华'),
        left_btn_product_id: LEFT,
        right_btn_product_id: RIGHT,
      }
    : {},
)

answer(drawNewHandGuideCouponApi, ({ world, user }, { product_id }) => {
  if (![LEFT, RIGHT].includes(Number(product_id)) || !waiting(world, user.uid, 'guide').length) {
    throw refuse(400, '新人礼已领取')
  }
  seen(world, user.uid, 'guide')
  give(world, Number(Object.keys(coupons(world))[0]), user.uid)
})
