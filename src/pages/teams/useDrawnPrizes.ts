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
import type { TeamBreakPage } from './useTeamBreak'

export const asPrize = ({ product_image, product_name, award_product_level, ...prize }: WonPrize): Prize => ({
  ...prize,
  image: product_image,
  store_name: product_name,
  level: award_product_level,
})

const YEAR = 365 * DAY
/** `won`: told by the server, which does so once, and not shown yet. */
const seen = personalNotes<{ period?: number; won?: WonPrize[] }>('seen_periods', YEAR)
const MOST = 10 // periods that are asked for: those right after he was here, since he buys his tickets here

/**
 * When a new period has begun, the one before was drawn: the user sees what he has won in it, also when he comes back
 * later and several were drawn meanwhile. The number of the last period that was seen on this phone lies in the storage,
 * under the id of the product itself, and beside it who has seen it.
 */
export function useDrawnPrizes({ id, period }: TeamBreakPage, isFree: () => boolean) {
  const reveal = useReveal()
  /** The last period in which the user was seen. */
  let joined: Id | undefined
  let hasFailed = false
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })

  const { run: look } = useOnce(async () => {
    const number = Number(period.value.schedule_number)
    const product = id.value
    if (!isLogin.value || !number || !isFree() || reveal.isOpen) return
    const { period: before, won = [] } = seen.find(product) ?? {}
    const viewer = uid.value ?? undefined
    if (before === number) return
    const keepWon = () => void (won.length && seen.keep(product, { period: before, won }, viewer))
    try {
      const history = (await SchHistory(product)).data
      const [last] = history
      const since = before ?? Number(last?.schedule_number)
      const drawn = history.filter(({ schedule_number }) => Number(schedule_number) >= since).slice(-MOST)
      for (const { fleet_schedule_id } of drawn.reverse()) won.push(...(await openFleetAward(fleet_schedule_id)).data)
      if (isGone) return keepWon() // for his next visit
      setStorage(product, number)
      seen.keep(product, { period: number })
      if (won.length) void reveal.show(won.map(asPrize))
      else if (last && sameId(last.fleet_schedule_id, joined)) {
        if (isOn(last.schedule_is_cancel))
          void toast(`第${last.schedule_number}期取消发车，票款已退回`, { duration: 3000 })
        else if (hasFailed) void toast('开奖结果请在“我的车队”查看') // the server tells prizes once, and its words got lost
      }
      hasFailed = false
    } catch {
      hasFailed = true // the next look asks again
      keepWon()
    }
  })
  watch(period, ({ schedule_id, fleetProductBuyList: tickets }) => {
    if (tickets?.some(({ user_id }) => sameId(user_id, uid.value))) joined = schedule_id
    void look()
  })

  return { reveal, look }
}
