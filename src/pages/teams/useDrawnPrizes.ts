import { watch } from 'vue'
import type { Id } from '@/api/endpoint'
import { openFleetAward, SchHistory, type WonPrize } from '@/api/teams'
import { type Prize, useReveal } from '@/components/reveal/useReveal'
import { useOnce } from '@/composables/useOnce'
import { toast } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { isLogin, uid } from '@/store/app'
import { isOn, sameId } from '@/utils/values'
import type { TeamBreakPage } from './useTeamBreak'

export const asPrize = ({ product_image, product_name, award_product_level, ...prize }: WonPrize): Prize => ({
  ...prize,
  image: product_image,
  store_name: product_name,
  level: award_product_level,
})

/**
 * When a new period has begun, the one before was drawn: the user sees what he has won in it, also when he comes back
 * later. The number of the last period that he has seen lies in the storage, under the id of the product itself.
 */
export function useDrawnPrizes({ id, period }: TeamBreakPage, isFree: () => boolean) {
  const reveal = useReveal()
  /** The last period in which the user was seen. */
  let joined: Id | undefined
  let hasFailed = false

  const { run: look } = useOnce(async () => {
    const number = Number(period.value.schedule_number)
    const product = id.value
    if (!isLogin.value || !number || !isFree() || reveal.isOpen || Number(getStorage(product)) === number) return
    try {
      const [last] = (await SchHistory(product)).data
      const won = last ? (await openFleetAward(last.fleet_schedule_id)).data : []
      setStorage(product, number)
      if (won.length) void reveal.show(won.map(asPrize))
      else if (last && sameId(last.fleet_schedule_id, joined)) {
        if (isOn(last.schedule_is_cancel))
          void toast(`第${last.schedule_number}期取消发车，票款已退回`, { duration: 3000 })
        else if (hasFailed) void toast('开奖结果请在“我的车队”查看') // the server tells prizes once, and its words got lost
      }
      hasFailed = false
    } catch {
      hasFailed = true // the next look asks again
    }
  })
  watch(period, ({ schedule_id, fleetProductBuyList: tickets }) => {
    if (tickets?.some(({ user_id }) => sameId(user_id, uid.value))) joined = schedule_id
    void look()
  })

  return { reveal, look }
}
