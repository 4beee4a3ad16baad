import { onSystemBack, redirectPage, useLeave, usePage } from '@/platform/pages'
import { openLiveRoom, openPlayback } from '@/services/openers'
import { parseJson } from '@/utils/values'

interface Played {
  product_id: string
  fleetGroupId?: string
  group_number?: number
  schedule_number?: number
  video_url: string
}

/** The way back: to the live room (1) or the recording (2) that the buyer came from, else one page. */
export function useBoxReturn() {
  const { product_id, from, param } = usePage().query
  const leave = useLeave()

  function returnTo(): Promise<boolean> | undefined {
    if (from === '1') return openLiveRoom({ product_id }, redirectPage)
    const played = from === '2' ? parseJson<Played>(param) : undefined
    return played && openPlayback({ ...played, fleet_group_id: played.fleetGroupId }, redirectPage)
  }
  onSystemBack(() => returnTo() !== undefined)
  return { isFromLive: from === '1', leave: () => void (returnTo() ?? leave()) }
}
