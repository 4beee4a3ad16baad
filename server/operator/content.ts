/*
 * Serves the content around the app's pages: banners, popovers, the notice of an unfinished live
 * and the tree of regions. Banners, popovers and lives are slices of the world; popovers and lives
 * start empty and have to be filled from elsewhere. Reported popovers are remembered by user and
 * left out of that user's next answer. The regions don't depend on the world and are built once,
 * when the module loads.
 */
import { areaList } from '@vant/area-data'
import { getCity } from '../../src/api/account.ts'
import { getPopupData, setPopupShowedData } from '../../src/api/app.ts'
import { getBannerData } from '../../src/api/home.ts'
import { liveActionCheck } from '../../src/api/live.ts'
import { cityName } from '../../src/utils/regions.ts'
import { answer } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { slice } from '../core/world.ts'

// Banners

const banner = (title: string, url: string) => ({
  pic: picture('banner', title),
  url,
  name: title,
})
const banners = slice('banners', () => ({
  my: [banner('邀请好友-一起拆卡 各得好礼', '/pages/share/index')],
  other: [
    banner('原封现拆-每一张都看得见', '/pages/news_details/index?id=1584'),
    banner('小编推荐-本周值得一拆', '/pages/home_module/editor_recommend_list'),
  ],
}))

// Any type but 'my' gets the other banners, also a missing one. The same list goes out under both
// names.
answer(getBannerData, { guest: true }, ({ world }, { banner_type }) => {
  const known = banners(world)
  const list = banner_type === 'my' ? known.my : known.other
  return { banner: list, recommend_banner: list }
})

// Popovers: one that was shown and reported doesn't return to its user

interface Popover {
  id: number
  popover_page: number
  popover_image: string
  popover_title: string
  jump_value: string
  /** 1: at every start, never reported. */
  pop_frequency: number
}
const popovers = slice('popovers', (): Popover[] => [])
const shownPopovers = slice('shownPopovers', (): Record<number, number[]> => ({}))

// A guest has no record of shown popovers, so the fallback is an empty list and nothing is
// filtered out.
answer(getPopupData, { guest: true }, ({ world, user }) => {
  const shown = (user && shownPopovers(world)[user.uid]) ?? []
  return { list: popovers(world).filter(({ id }) => !shown.includes(id)) }
})

// Popovers with frequency 1 are dropped from the report, or they would not come back at the next
// start. Ids are stored as numbers because `includes` above compares strictly. The set removes
// repeats: [3] with a report of 3 and 5 becomes [3, 5].
answer(setPopupShowedData, ({ world, user }, { data }) => {
  const reported = data.filter(({ pop_frequency }) => Number(pop_frequency) !== 1).map(({ id }) => Number(id))
  shownPopovers(world)[user.uid] = [...new Set([...(shownPopovers(world)[user.uid] ?? []), ...reported])]
})

// A broadcaster's live that did not end, by its owner; the module of the lives fills it

export const unfinishedLives = slice(
  'unfinishedLives',
  (): Record<number, { until: number; product_id: number; mer_id: number }> => ({}),
)

// The remaining time is in seconds, rounded up: 1500 ms left gives 2. Once the time is up the
// answer is empty, just as for a user without a live.
answer(liveActionCheck, ({ world, user }) => {
  const live = unfinishedLives(world)[user.uid]
  const time = live ? Math.ceil((live.until - world.now()) / 1000) : 0
  return live && time > 0 ? { res: { time, product_id: live.product_id, mer_id: live.mer_id } } : {}
})

// Regions

interface Region {
  city_id: number
  name: string
  merger_name: string
  parent_id: number
  level: number
  children?: Region[]
}

/** Codes are "110000" for a province, "110100" for a city in it, "110101" for a district of that. */
function regions(list: Record<string, string>[], start = '', parent?: Region): Region[] {
  // The prefix grows by two digits with each call: '' reads the provinces, '11' the cities of
  // 110000 and '1101' the districts of 110100.
  const level = start.length / 2
  // Below the districts there is no list; the empty fallback ends the recursion.
  return Object.entries(list[level] ?? {})
    .filter(([code]) => code.startsWith(start))
    .map(([code, listed]) => {
      // Only cities go through `cityName`, which also gets the name of their province.
      const name = level === 1 && parent ? cityName(parent.name, listed) : listed
      const merger_name = parent ? `${parent.merger_name},${name}` : name
      const region: Region = { city_id: Number(code), name, merger_name, parent_id: parent?.city_id ?? 0, level }
      // The region must exist before its children, which take their `parent_id` and the beginning
      // of their `merger_name` from it.
      const children = regions(list, code.slice(0, start.length + 2), region)
      // A region without children has no `children` field at all, rather than an empty array.
      return children.length ? { ...region, children } : region
    })
}
const tree = regions([areaList.province_list, areaList.city_list, areaList.county_list])

answer(getCity, { guest: true }, () => tree)
