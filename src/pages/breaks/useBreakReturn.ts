import type { Ref } from 'vue'
import { PRODUCT_TYPE } from '@/api/codes'
import { back, onSystemBack, redirectPage, usePage } from '@/platform/pages'
import { openLiveRoom, openPlayback } from '@/services/openers'
import { parseJson } from '@/utils/values'

/** The way back: to the live room (1) or the recording (2) that the buyer came from, else one page. */
export function useBreakReturn(from: Ref<string>) {
  const { live_product_id, param } = usePage().query

  function returnTo(): Promise<boolean> | undefined {
    if (from.value === '1')
      return openLiveRoom({ product_type: PRODUCT_TYPE.cardKey, product_id: live_product_id }, redirectPage)
    const played = from.value === '2' ? parseJson<{ product_id: string; video_url: string }>(param) : undefined
    return played && openPlayback({ ...played, product_type: PRODUCT_TYPE.cardKey }, redirectPage)
  }

  onSystemBack(() => returnTo() !== undefined)
  return () => void (returnTo() ?? back())
}
