/*
 * Tells which gift package a product offers and whether its picture should pop up. One deadline,
 * two hours after the state is made, ends all offers together.
 */
import { packagePopClick } from '../../src/api/coupons.ts'
import { answer } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { slice, type World } from '../core/world.ts'

/** Gift packages that some products offer for a while: who has closed the picture isn't shown it again. */
const state = slice('packages', (world): { until: number; closed: Record<string, true> } => ({
  until: world.now() + 2 * 3_600_000,
  closed: {},
}))

const OFFERS: Record<number, { package_id: number; name: string }> = {
  1018: { package_id: 61, name: '新年礼包' },
  1028: { package_id: 62, name: '签字夜礼包' },
  3605: { package_id: 63, name: '老朋友回归礼包' },
}

export function packageOf(world: World, product_id: number, uid: number) {
  const offer = OFFERS[product_id]
  // Whole seconds, rounded down: 1,500 ms left gives 1, while 900 ms gives 0 and already ends the
  // offer.
  const down_time = Math.floor((state(world).until - world.now()) / 1000)
  if (!offer || down_time <= 0) return { package_id: 0 }
  const image = picture('banner', offer.name)
  return {
    package_id: offer.package_id,
    pop_image: image,
    pop_image_is_show: Number(uid > 0 && !state(world).closed[`${uid}-${offer.package_id}`]),
    float_image: '/img/icon/lucky.svg',
    float_image_is_show: 1,
    down_time,
  }
}

answer(packagePopClick, { guest: true }, ({ world, user }, { package_id }) => {
  // The key must be built as in `packageOf`, for instance `7-61`. Guests leave no mark, but the
  // popup needs a uid above 0 anyway.
  if (user) state(world).closed[`${user.uid}-${package_id}`] = true
})
