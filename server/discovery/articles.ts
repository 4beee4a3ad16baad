/*
 * Seeds a world's articles from fixed essays, weekly reports on its breaks and portraits of
 * players, then serves them as lists, search results and single pages. `newest` feeds the public
 * list and the search, while `likedArticles` starts from the user's likes. All three shape their
 * entries with `row`, which leaves out the content; only the detail call adds it.
 */
import { RELATION } from '../../src/api/codes.ts'
import { getInformationData, getInformationDetail } from '../../src/api/home.ts'
import { breaks } from '../breaks/state.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { players } from '../core/names.ts'
import { relation } from '../core/relations.ts'
import { slice, type World } from '../core/world.ts'
import { ESSAYS } from './essays.ts'

/** What the editors write about cards and matches. */

const GUEST = { guest: true } as const
export const ARTICLE_CATEGORIES = ['卡片知识', '一周拆卡', '球员观察', '活动回顾']
const [ESSAY, WEEKLY, PLAYER] = [31, 32, 33]
const DAY = 86_400_000

interface News {
  article_id: number
  title: string
  /**
   * Milliseconds by the world's clock; `row` turns it into the app's form.
   */
  time: number
  cover: string
  content: string
  category: number
  /**
   * With 0 an article leaves the lists and the search and its page is refused, but it stays in
   * `likedArticles`.
   */
  status: 0 | 1
}

const html = (texts: string[]) => texts.map((text) => (text.startsWith('<') ? text : `<p>${text}</p>`)).join('')

const news = slice('news', (world): Record<number, News> => {
  // Order matters: the position gives the id and the age, and the weekly reports must come
  // straight after the essays. Each essay also needs a player at nine times its index.
  const written = [
    ...ESSAYS.map(([title, ...texts], at) => ({
      title,
      texts,
      category: ESSAY,
      cover: picture('card', `${players[at * 9]!.name} 银折射`),
    })),
    ...Array.from({ length: 12 }, (_, week) => ({ ...weekly(world, 52 - week), category: WEEKLY })),
    ...Array.from({ length: 14 }, (_, at) => ({ ...portraitOf(at * 13 + 5), category: PLAYER })),
  ]
  return Object.fromEntries(
    written.map(({ title, texts, category, cover }, at) => {
      const article_id = at + 1
      // Weekly reports are 1, 8, 15 days old and so on, week 52 being the latest. The others are
      // scattered by the remainder: the second essay gets 7 * 2.3 = 16.1 days.
      const days = category === WEEKLY ? 7 * (at - ESSAYS.length) + 1 : ((at * 7) % written.length) * 2.3
      const time = world.now() - Math.round(days * DAY)
      return [article_id, { article_id, title, time, cover, content: html(texts), category, status: 1 }]
    }),
  )
})

function weekly(world: World, week: number) {
  const all = breaks(world)
  // Week 52 picks the breaks at 260 and 575, each modulo the number of breaks. Without any break
  // the seed fails.
  const [first, second] = [all[(week * 5) % all.length]!, all[(week * 11 + 3) % all.length]!]
  return {
    title: `拆卡周报 第 ${week} 期：${first.series}领跑`,
    cover: first.image,
    texts: [
      `本周最热闹的是「${first.name}」，${first.keys.length} 份卡密开售当天就过半。`,
      `<p><img src="${first.goodCards[0] ?? first.image}" alt=""></p>`,
      `紧随其后的「${second.name}」也有好卡出现。没赶上的卡友可以在卡社主页看回放。`,
      '数据来自平台公开的拆卡报告。过往结果不代表以后，理性参与，量力而行。',
    ],
  }
}

function portraitOf(at: number) {
  const { name, team, number, position } = players[at % players.length]!
  const card = picture('card', `${name} ${team.name} 银折射`)
  return {
    cover: card,
    title: `${name}：${team.name}的 ${number} 号凭什么被卡友盯上`,
    texts: [
      `身披 ${number} 号的${position}${name}，这个赛季在${team.name}打出了名堂。`,
      `<p><img src="${card}" alt=""></p>`,
      '他的新秀卡印量不小，真正少见的是带编号的折射版本。入手前先想清楚：您是喜欢这位球员，还是只喜欢它的价格？',
    ],
  }
}

/**
 * Looks only at the key, not at `status`, so a withdrawn article can still be related to.
 */
const likes = relation(RELATION.article, (world, id) => id in news(world))

const row = ({ article_id, title, cover, time, status }: News) => ({
  article_id,
  article_title: title,
  article_image: cover,
  create_time: moment(time),
  status,
})
const newest = (world: World) =>
  Object.values(news(world))
    .filter(({ status }) => status)
    .sort((a, b) => b.time - a.time)

/**
 * `of` gives the oldest like first and a fresh list, so reversing it leaves the state alone. Likes
 * of articles that are gone drop out.
 */
export const likedArticles = (world: World, uid: number) =>
  likes
    .of(world, uid)
    .reverse()
    .flatMap((id) => news(world)[Number(id)] ?? [])
    .map(row)

export const findArticles = (world: World, word: string) =>
  newest(world)
    .filter(({ title }) => hasWords(title, word))
    .map(row)

answer(getInformationData, GUEST, ({ world }, { cid, ...query }) => {
  // A missing, zero or non-numeric `cid` means all categories.
  const rows = newest(world).filter(({ category }) => !Number(cid) || category === Number(cid))
  return { list: paged(rows, query, 20).map(row), count: rows.length }
})

answer(getInformationDetail, GUEST, ({ world, user }, id) => {
  const found = news(world)[Number(id)]
  if (!found?.status) throw refuse(400, '文章不存在或已下架')
  // Guests have no uid, so `has` is false and they get 0.
  return { ...row(found), article_content: found.content, is_relation: Number(likes.has(world, user?.uid, id)) }
})
