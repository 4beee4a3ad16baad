import { onScopeDispose, watch } from 'vue'
import type { Id } from '@/api/endpoint'
import { openFleetAward, SchHistory, type WonPrize } from '@/api/teams'
import { type Prize, useReveal } from '@/components/reveal/useReveal'
import { useOnce } from '@/composables/useOnce'
import { toast } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { DAY, personalNotes } from '@/services/personalNotes'
import { isLogin, uid } from '@/store/app'
import { isOn, sameId } from '@/utils/values'
import type { Boxes } from './useBoxes'
import type { TeamBreakPage } from './useTeamBreak'

export const asPrize = ({ product_image, product_name, award_product_level, ...prize }: WonPrize): Prize => ({
  ...prize,
  image: product_image,
  store_name: product_name,
  level: award_product_level,
})

const YEAR = 365 * DAY
interface Seen {
  /** The last one that was on sale at a visit. */
  period?: number
  /** By period: prizes that the server has named, perhaps only once, and nobody has shown yet. Empty: its end was told. */
  won?: Record<string, WonPrize[]>
  /** The last one in which the user had a ticket. */
  joined?: Id
}
const notes = personalNotes<Seen>('seen_periods', YEAR)
const seen = {
  find: (product: string, whose?: number | null): Seen => notes.find(product, whose) ?? {},
  add: (product: string, news: Seen, whose?: number | null) =>
    notes.keep(product, { ...notes.find(product, whose), ...news }, whose),
}
const MOST = 10 // periods that are asked for: those right after he was here, since he buys his tickets here

/**
 * When a new period has begun, the one before was drawn: the user sees what he has won in it, also when he comes back
 * later and several were drawn meanwhile. A full one may be drawn while it is still on show. The number of the last period
 * that was seen on this phone lies in the storage, under the id of the product itself, and beside it who has seen it.
 */
export function useDrawnPrizes(
  { id, period }: TeamBreakPage,
  { isDrawing }: Pick<Boxes, 'isDrawing'>,
  isFree: () => boolean,
) {
  const reveal = useReveal()
  let hasFailed = false
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })

  const { run: look } = useOnce(async () => {
    const number = Number(period.value.schedule_number)
    const product = id.value
    if (!isLogin.value || !number || !isFree() || reveal.isOpen) return
    const { period: before, won: known, joined } = seen.find(product)
    const viewer = uid.value
    const won = { ...known }
    if (before === number && !isDrawing.value && !Object.values(won).flat().length) return
    /** What was told meanwhile, on another visit, stays told. */
    const keepWon = () => void seen.add(product, { won: { ...won, ...seen.find(product, viewer).won } }, viewer)
    try {
      const history = (await SchHistory(product)).data
      const [last] = history
      const since = before ?? Number(last?.schedule_number)
      const drawn = history
        .filter(({ schedule_number }) => Number(schedule_number) >= since)
        .slice(-MOST)
        .filter(({ fleet_schedule_id }) => won[fleet_schedule_id]?.length !== 0)
      for (const { fleet_schedule_id } of drawn.reverse()) {
        const { data } = await openFleetAward(fleet_schedule_id)
        if (data.length) won[fleet_schedule_id] = data
      }
      if (isGone) return keepWon() // for his next visit
      setStorage(product, number)
      const own = drawn.find(({ fleet_schedule_id }) => sameId(fleet_schedule_id, joined))
      const prizes = Object.values(won).flat()
      if (own && isOn(own.schedule_is_cancel)) won[own.fleet_schedule_id] = []
      seen.add(product, { period: number, won: Object.fromEntries(Object.keys(won).map((id) => [id, []])) }, viewer)
      if (prizes.length) void reveal.show(prizes.map(asPrize))
      else if (isOn(own?.schedule_is_cancel))
        void toast(`第${own?.schedule_number}期取消发车，票款已退回`, { duration: 3000 })
      else if (own && hasFailed) void toast('开奖结果请在“我的车队”查看') // the server tells prizes once, and its words got lost
      hasFailed = false
    } catch {
      hasFailed = true // the next look asks again
      keepWon()
    }
  })
  watch(period, ({ schedule_id, fleetProductBuyList: tickets }) => {
    void look() // for the period that he had joined before
    const hasTicket = tickets?.some(({ user_id }) => sameId(user_id, uid.value))
    if (hasTicket && !sameId(schedule_id, seen.find(id.value).joined)) seen.add(id.value, { joined: schedule_id })
  })

  return { reveal, look }
}
