import type { Ref } from 'vue'
import { back, onSystemBack, redirectPage, usePage } from '@/platform/pages'
import { parseJson } from '@/utils/values'

const ROOM = 'pages/live/room/live_room'
const PLAYBACK = 'pages/live/room/live_playback'

/** The way back: to the live room (1) or the recording (2) that the buyer came from, else one page. */
export function useBreakReturn(from: Ref<string>) {
  const page = usePage()
  const { live_product_id, param } = page.query

  function returnTo(): Promise<boolean> | undefined {
    if (from.value === '1') return redirectPage(ROOM, { pageType: 1, roomType: 1, productId: live_product_id })
    const played = from.value === '2' ? parseJson<{ product_id: string; video_url: string }>(param) : undefined
    return played && redirectPage(PLAYBACK, { pageType: 1, productId: played.product_id, video_url: played.video_url })
  }

  // An open sheet or dialog takes the phone's back for itself.
  onSystemBack(() => !document.querySelector(`#page-${page.id} > .popup`) && returnTo() !== undefined)
  return () => void (returnTo() ?? back())
}
