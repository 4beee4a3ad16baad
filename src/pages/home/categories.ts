import { getHomeData } from '@/api/home'
import { getCarList, getFanList, getFuheList, getOriginBoxList } from '@/api/starCard'

/** What a list of products is asked for: a sort key, its direction, and a page. */
export interface SortQuery {
  queryType: string
  sortType: '' | 'asc' | 'desc'
  page: number
  limit: number
}

/** The home categories in their order; other screens name them by `value`. */
export const categoryList = [
  { title: '原盒', value: 3, load: (query: SortQuery) => getOriginBoxList(query) },
  { title: '搓卡密', value: 1, load: (query: SortQuery) => getHomeData(query) },
  { title: '福盒', value: 2, load: (query: SortQuery) => getFuheList(query), banners: 'fu_box' },
  { title: '关注', value: 0 },
  { title: '一番赏', value: 5, load: (query: SortQuery) => getFanList(query) },
  { title: '小车队', value: 6, load: (query: SortQuery) => getCarList({ ...query, no_kun: 1 }) },
  { title: '集锦', value: 7 },
  { title: '资讯', value: 8 },
] as const

export type Category = (typeof categoryList)[number]
