/*
 * Answers the list of liked things by `type`, 14 for videos and 15 for articles, and throws
 * `notMine` for others. `relation_type` is kept out of the paging query and not looked at.
 */
import { getUserRelations } from '../../src/api/favourites.ts'
import { answer, notMine } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { likedArticles } from './articles.ts'
import { likedVideos } from './videos.ts'

/** The videos and articles that a user likes. */
answer(getUserRelations, ({ world, user }, { type, relation_type: _, ...query }) => {
  if (Number(type) === 14) {
    const rows = likedVideos(world, user.uid).map((video) => ({ type_id: video.video_id, video }))
    // `count` is the total before paging.
    return { list: paged(rows, query, 20), count: rows.length }
  }
  if (Number(type) !== 15) throw notMine('暂无收藏')
  const rows = likedArticles(world, user.uid).map((article) => ({ type_id: article.article_id, article }))
  return { list: paged(rows, query, 20), count: rows.length }
})
