import { getCategoryList, type MallCategory } from '../../src/api/mall.ts'
import { answer } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'

/** The mall's shelves: three levels, of which the last holds the goods. */
const TREE: Record<string, Record<string, string[]>> = {
  卡片收纳: {
    护卡用品: ['磁吸卡砖', '软卡套', '硬胶套'],
    卡册卡盒: ['收藏册', '收纳盒', '展示架'],
  },
  原封盒子: {
    篮球: ['Hobby 盒', '零售盒'],
    足球: ['冠军系列', '新秀系列'],
  },
  精选单卡: {
    签字卡: ['新秀签', '名宿签'],
    实物卡: ['切片卡', '徽章卡'],
  },
  球迷周边: {
    穿戴: ['T 恤', '帽子'],
    摆件: ['手办', '徽章'],
  },
  // A shelf that is still empty: its category stays out of sight.
  节日限定: {},
}

/** Their numbers tell the place: 3 is a category, 302 its second group, 30201 the first shelf in that. */
export const CATEGORIES: MallCategory[] = Object.entries(TREE).map(([cate_name, groups], first) => ({
  store_category_id: first + 1,
  cate_name,
  children: Object.entries(groups).map(([group, shelves], second) => ({
    store_category_id: (first + 1) * 100 + second + 1,
    cate_name: group,
    children: shelves.map((shelf, third) => ({
      store_category_id: ((first + 1) * 100 + second + 1) * 100 + third + 1,
      cate_name: shelf,
      pic: picture('box', shelf),
    })),
  })),
}))

/** The shelf, or whatever stands above it. */
export const belongsTo = (shelf: number, category: unknown) => String(shelf).startsWith(String(category))

answer(getCategoryList, { guest: true }, () => CATEGORIES)
