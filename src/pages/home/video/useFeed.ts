import { computed, nextTick, ref, watch } from 'vue'
import { RELATION } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { getUserRelations } from '@/api/favourites'
import { getHighlightsVideoData, type Video } from '@/api/home'
import { usePagedList } from '@/composables/usePagedList'
import { previewOf } from '@/services/preview'
import { sameId } from '@/utils/values'

interface Entry {
  /** Missing: it no longer exists. */
  video?: Video
  type_id?: Id
}
const idOf = ({ video, type_id }: Entry) => video?.video_id ?? type_id

/**
 * The videos of a category, or those that the user likes. The `wanted` one and the next few are there at once if a list has
 * shown them; the others come to lie around them when the page that holds it has been found. `jumps` while that changes its place.
 */
export function useFeed(wanted: Id | undefined, category: Id, isLiked: boolean) {
  const list = usePagedList<Entry>({
    limit: 20,
    ends: 'empty',
    load: async (page, limit): Promise<Entry[]> => {
      const reply = isLiked
        ? await getUserRelations({ ...RELATION.video, page, limit })
        : await getHighlightsVideoData({ page, limit, cid: category })
      if (reply.status !== 200) throw reply
      const found: Entry[] = (reply.data.list ?? []).map((row) => ('video_id' in row ? { video: row } : row))
      const ids = found.map(idOf).filter((id) => id !== undefined)
      const isRepeated = ids.length > 0 && ids.every((id) => rows.value.some((row) => sameId(idOf(row), id)))
      return page > 1 && isRepeated ? [] : found // some servers repeat their last page for ever
    },
  })
  const { rows, state, ended } = list
  const previews = ref(previewOf<Video[]>('video', wanted) ?? [])
  const isSearching = ref(wanted !== undefined)

  const videos = computed(() => {
    const known = rows.value.flatMap(({ video }) => video ?? [])
    const isFound = known.some(({ video_id }) => sameId(video_id, wanted))
    const inOrder = isFound ? [...known, ...previews.value] : [...previews.value, ...(isSearching.value ? [] : known)]
    const shown = new Map<string, Video>()
    for (const video of inOrder) if (!shown.has(String(video.video_id))) shown.set(String(video.video_id), video)
    return [...shown.values()]
  })

  const current = ref(0)
  const jumps = ref(false)
  watch(videos, async (now, before) => {
    const id = before[current.value]?.video_id ?? wanted
    const place = Math.max(
      0,
      now.findIndex(({ video_id }) => sameId(video_id, id)),
    )
    if (place === current.value) return
    current.value = place
    jumps.value = true
    await nextTick()
    requestAnimationFrame(() => {
      jumps.value = false
    })
  })

  async function start() {
    await list.retry()
    const isFound = () => rows.value.some(({ video }) => sameId(video?.video_id, wanted))
    while (isSearching.value && !isFound() && !ended.value && state.value === 'ready') await list.loadMore()
    isSearching.value = false
  }
  void start()

  /** Who swipes on at the end wants more, also after a failure. */
  const more = () => void (isSearching.value || list.retry())
  const isNearEnd = () => current.value >= videos.value.length - 2
  watch(current, () => isNearEnd() && more())
  watch([videos, isSearching], () => isNearEnd() && !isSearching.value && void list.loadMore())

  function replace(video: Video) {
    previews.value = previews.value.map((one) => (sameId(one.video_id, video.video_id) ? video : one))
    rows.value = rows.value.map((row) => (sameId(row.video?.video_id, video.video_id) ? { video } : row))
  }
  return { videos, current, jumps, state, start, more, replace }
}
