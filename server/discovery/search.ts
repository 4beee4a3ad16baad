/*
 * Finds products, shops, videos and articles by a word, and puts together the recommended list. A
 * search picks its finder by the type that was sent, lets it filter the world's current state and
 * cuts a page from the rows. Products are matched on what is in the box too, which contents
 * gathers from whichever kind of draw owns the id.
 */
import { getRecommendList, requestSearchData, type SearchRow } from '../../src/api/home.ts'
import { findBreak } from '../breaks/state.ts'
import { boxOf } from '../chicken/state.ts'
import { catalogue, isOnSale } from '../core/catalogue.ts'
import { answer } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { merchants } from '../core/merchants.ts'
import type { World } from '../core/world.ts'
import { poolOf } from '../draws/pools.ts'
import { teamOf } from '../teams/state.ts'
import { findArticles } from './articles.ts'
import { findVideos } from './videos.ts'

/** What a word finds, and what the editors recommend. */

const GUEST = { guest: true } as const

/** What is in a box: its players and teams, its kinds of cards, its prizes. */
function contents(world: World, id: number): string[] {
  const product = findBreak(world, id)
  if (product) {
    const { teams, keys } = product
    return [...new Set([...teams.map(({ name }) => name), ...keys.flatMap(({ player, kind }) => [player, kind])])]
  }
  const chicken = boxOf(world, id)
  // The first source that has a list wins, even an empty one, because ?? passes over only null and
  // undefined. An id that nobody knows ends in an empty list.
  const prizes = poolOf(world, id)?.prizes ??
    teamOf(world, id)?.prizes ?? [...(chicken?.finals ?? []), ...(chicken?.prizes ?? [])]
  return prizes.map(({ name }) => name)
}

/** The kinds of things by the numbers that the app sends. */
const FINDERS: Record<string, (world: World, word: string, old: boolean, uid?: number) => Partial<SearchRow>[]> = {
  5: (world, word, old, uid) =>
    catalogue(world, uid)
      .filter((product) => old || isOnSale(product))
      .filter(({ product_id, store_name, mer_show_name }) =>
        hasWords([store_name, mer_show_name, ...contents(world, product_id)].join(' '), word),
      ),
  6: (world, word) =>
    Object.values(merchants(world))
      .filter(({ name }) => hasWords(name, word))
      .map(({ mer_id, logo, name }) => ({ mer_id, mer_logo: logo, mer_show_name: name })),
  3: findVideos,
  4: findArticles,
}

answer(requestSearchData, GUEST, ({ world, user }, { type, keyword, is_more_data, ...query }) => {
  const word = String(keyword ?? '').trim()
  if (!word) return []
  // A type without a finder gives no rows instead of an error.
  return paged(FINDERS[type]?.(world, word, Number(is_more_data) === 1, user?.uid) ?? [], query)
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
  // The place is counted among the products on sale, so twenty of them give five, at 0, 4, 8, 12
  // and 16, and closed ones fill the other nine of the fourteen places.
  const best = [...all.filter(isOnSale).filter((_, at) => at % 4 === 0), ...all.filter((one) => !isOnSale(one))]
  return {
    head_info: { head_pic: picture('head', '小编推荐-本周值得一拆'), head_url: '/pages/news_details/index?id=1584' },
    list: best.slice(0, 14).map((product, at) => ({ ...product, desc: REMARKS[at % REMARKS.length] })),
  }
})
