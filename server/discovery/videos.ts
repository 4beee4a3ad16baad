/*
 * Makes a fixed set of short films and serves their categories, lists and details. The films are
 * kept in the world's state by id, and likes are stored apart from them as a relation between user
 * and film. On the way out record joins the two and leaves the category behind. Films without a
 * status are missing from lists, search and details, but not from a user's likes.
 */
import { RELATION } from '../../src/api/codes.ts'
import {
  getHighlightsVideoData,
  getHighlightsVideoDetail,
  getInfoCategoryData,
  type Video,
} from '../../src/api/home.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { hasWords, paged, picture } from '../core/lists.ts'
import { relation } from '../core/relations.ts'
import { slice, type World } from '../core/world.ts'
import { ARTICLE_CATEGORIES } from './articles.ts'

/** Short films of what came out of the boxes. */

const GUEST = { guest: true } as const
const CATEGORIES = ['开箱', '签字', '课堂', '一镜', '投稿', '花絮']

const SCENES = [
  '第一包就出签字，直播间安静了三秒',
  '12/25 到手！今晚运气最好的卡友',
  '三分钟看懂银折射和普通折射的区别',
  '整箱一镜到底，最后一包才有惊喜',
  '新手第一次拆卡，手都在抖',
  '切片里居然带着一道缝线',
  '同一位球员连出三张，弹幕刷屏了',
  '卡砖怎么装才不会压角',
  '全队卡加新秀，这一盒回本了吗',
  '老周教你看懂卡背的小字',
]
const FILMS = 12
const COUNT = 52

interface Film extends Video {
  category: number
}
const videos = slice(
  'videos',
  (): Record<number, Film> =>
    Object.fromEntries(
      Array.from({ length: COUNT }, (_, at) => {
        // Steps of seven through ten scenes use each one once before any comes again: 0, 7, 4, 1
        // and so on.
        const scene = SCENES[(at * 7) % SCENES.length]!
        const video_id = 601 + at
        // Picture and film take the same number, so they belong together: at 12 both start again
        // with 1. Categories run from 11 to 15 and must agree with the ids that the category list
        // gives out.
        const film: Film = {
          video_id,
          video_title: at % 9 === 4 ? `${scene}。完整录像在卡社主页，欢迎来直播间一起看，每晚八点不见不散` : scene,
          video_image: picture('reel', String((at % FILMS) + 1)),
          video_url: `/media/reel/${(at % FILMS) + 1}.mp4`,
          video_time: 5,
          status: 1,
          category: 11 + (at % (CATEGORIES.length - 1)), // nothing in the last one yet
        }
        return [video_id, film]
      }),
    ),
)

/**
 * The check accepts any id that has a film, whatever its status.
 */
const likes = relation(RELATION.video, (world, id) => id in videos(world))

const record = (world: World, uid: number | undefined, { category: _, ...film }: Film) => ({
  ...film,
  is_relation: Number(likes.has(world, uid, film.video_id)),
})

/** What a user likes, the latest first; a film that was taken down stays in his list. */
export const likedVideos = (world: World, uid: number) =>
  likes
    .of(world, uid)
    .reverse()
    .flatMap((id) => videos(world)[Number(id)] ?? [])
    .map((film) => record(world, uid, film))

export const findVideos = (world: World, word: string) =>
  Object.values(videos(world)).filter(({ status, video_title }) => status && hasWords(video_title, word))

answer(getInfoCategoryData, GUEST, (_, { type }) =>
  (Number(type) === 1 ? CATEGORIES : ARTICLE_CATEGORIES).map((cate_name, at) => ({
    store_category_id: (Number(type) === 1 ? 11 : 31) + at,
    cate_name,
    pid: 0,
  })),
)

answer(getHighlightsVideoData, GUEST, ({ world, user }, { cid, ...query }) => {
  // A cid that is missing, 0 or no number means all categories. The count below is that of all
  // matches, not of the page.
  const rows = Object.values(videos(world)).filter(
    ({ status, category }) => status && (!Number(cid) || category === Number(cid)),
  )
  return { list: paged(rows, query, 20).map((film) => record(world, user?.uid, film)), count: rows.length }
})

answer(getHighlightsVideoDetail, GUEST, ({ world, user }, id) => {
  const film = videos(world)[Number(id)]
  if (!film?.status) throw refuse(400, '该集锦内容已下架')
  return record(world, user?.uid, film)
})
