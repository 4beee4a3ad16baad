import { getRecommendList, requestSearchData, type SearchRow } from '../../src/api/home.ts'
import { catalogue, isOnSale } from '../core/catalogue.ts'
import { answer } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { merchants } from '../core/merchants.ts'
import type { World } from '../core/world.ts'
import { findArticles } from './articles.ts'
import { findVideos } from './videos.ts'

/** What a word finds, and what the editors recommend. */

const GUEST = { guest: true } as const

/** The kinds of things by the numbers that the app sends. */
const FINDERS: Record<string, (world: World, word: string, old: boolean, uid?: number) => Partial<SearchRow>[]> = {
  5: (world, word, old, uid) =>
    catalogue(world, uid)
      .filter((product) => old || isOnSale(product))
      .filter(({ store_name, mer_show_name }) => `${store_name} ${mer_show_name}`.includes(word)),
  6: (world, word) =>
    Object.values(merchants(world))
      .filter(({ name }) => name.includes(word))
      .map(({ mer_id, logo, name }) => ({ mer_id, mer_logo: logo, mer_show_name: name })),
  3: findVideos,
  4: findArticles,
}

answer(requestSearchData, GUEST, ({ world, user }, { type, keyword, is_more_data, ...query }) => {
  const rows = FINDERS[type]?.(world, String(keyword ?? '').trim(), Number(is_more_data) === 1, user?.uid) ?? []
  return paged(rows, query)
})

const REMARKS = [
  '拆卡报告齐全，近三期都有签字。',
  '份数所剩不多，组齐就开拆。',
  '适合第一次参与的卡友，单份价格友好。',
  '',
  '切片专版，喜欢实物卡的别错过。',
  '',
]

answer(getRecommendList, GUEST, ({ world, user }) => {
  const all = catalogue(world, user?.uid)
  const best = [...all.filter(isOnSale).filter((_, at) => at % 4 === 0), ...all.filter((one) => !isOnSale(one))]
  return {
    head_info: { head_pic: picture('head', '小编推荐-本周值得一拆'), head_url: '/pages/news_details/index?id=1584' },
    list: best.slice(0, 14).map((product, at) => ({ ...product, desc: REMARKS[at % REMARKS.length] })),
  }
})
