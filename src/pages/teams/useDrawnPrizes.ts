import { onScopeDispose, watch } from 'vue'
import type { Id } from '@/api/endpoint'
import { isRefusal } from '@/api/request'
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
  /** By period: prizes that the server has named, perhaps only once, and nobody has shown yet. Empty: they were shown. */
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
 *
 * An answer may come when its visit is over: whatever the server names is noted at once, and shown from the notes.
 */
export function useDrawnPrizes(
  { id, period }: TeamBreakPage,
  { isDrawing }: Pick<Boxes, 'isDrawing'>,
  isFree: () => boolean,
) {
  const reveal = useReveal()
  /** The last one that he had joined, if the server refused to name its prizes, or its words got lost. */
  let lost: Id | undefined
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })
  const mayShow = () => !isGone && isFree() && !reveal.isOpen

  const { run: look } = useOnce(async () => {
    const number = Number(period.value.schedule_number)
    const product = id.value
    const viewer = uid.value
    const { period: before, won: known = {}, joined } = seen.find(product)
    if (!isLogin.value || !number || !mayShow() || (before === number && !isDrawing.value)) return
    const history = (await SchHistory(product).catch(() => undefined))?.data
    if (!history) return // the next look asks again
    const last = Number(history[0]?.schedule_number)
    const since = before ?? last
    if (number < since && number <= last) return // a late reply shows a period that is over once more
    const drawn = history.filter(({ schedule_number }) => Number(schedule_number) >= since)
    const unknown = drawn.filter(({ fleet_schedule_id }) => !known[fleet_schedule_id]).slice(-MOST)
    for (const { fleet_schedule_id, schedule_number } of unknown.reverse()) {
      const answer = await openFleetAward.answer(fleet_schedule_id)
      if (answer?.status !== 200) {
        if (sameId(fleet_schedule_id, joined)) lost = joined
        if (isRefusal(answer)) continue
        return // the next look goes on here
      }
      const { won } = seen.find(product, viewer)
      if (!answer.data.length || won?.[fleet_schedule_id]) continue
      const news = { period: Number(schedule_number), won: { ...won, [fleet_schedule_id]: answer.data } }
      seen.add(product, news, viewer)
    }
    if (!mayShow()) return

    const { won = {} } = seen.find(product, viewer)
    const prizes = Object.values(won).flat()
    const own = drawn.find(
      ({ fleet_schedule_id: id, schedule_number }) =>
        sameId(id, joined) && Number(schedule_number) !== number && !won[id],
    )
    seen.add(product, { period: number, won: Object.fromEntries(Object.keys(won).map((id) => [id, []])) }, viewer)
    setStorage(product, number)
    if (prizes.length) void reveal.show(prizes.map(asPrize))
    else if (isOn(own?.schedule_is_cancel))
      void toast(`第${own?.schedule_number}期取消发车，票款已退回`, { duration: 3000 })
    else if (sameId(own?.fleet_schedule_id, lost)) void toast('开奖结果请在“我的车队”查看')
  })
  watch(period, ({ schedule_id, fleetProductBuyList: tickets }) => {
    void look() // for the period that he had joined before
    const hasTicket = tickets?.some(({ user_id }) => sameId(user_id, uid.value))
    if (hasTicket && !sameId(schedule_id, seen.find(id.value).joined)) seen.add(id.value, { joined: schedule_id })
  })

  return { reveal, look }
}
