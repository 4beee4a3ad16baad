import type { Id } from '@/api/endpoint'
import type { Video } from '@/api/home'
import { openPage } from '@/platform/pages'
import { keepPreview } from '@/services/preview'

export const openNews = (article_id: Id | undefined) => openPage('pages/home_module/info_content', { article_id })

/** In the feed of its category. What the list knows of it, and of the `next` ones, plays before the feed has loaded. */
export function openVideo(video: Partial<Video>, category_id?: Id, next: Video[] = []) {
  if (video.video_url) keepPreview('video', video.video_id, [video, ...next])
  return openPage('pages/home_module/nvueVideo/nvueVideo', { video_id: video.video_id, category_id })
}
