/*
 * Offers a titled action while the operator's switch is on, and undefined otherwise. The switch is
 * kept in `globalData` and asked for again whenever the page shows.
 */
import { computed } from 'vue'
import { getconfig } from '@/api/app'
import { arrivalNoticeApi } from '@/api/mall'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { globalData } from '@/store/global'
import { isOn } from '@/utils/values'
import type { GoodsDetail } from './useGoodsDetail'

/** What can be done with sold-out goods: the operator may offer to tell when they are back. */
export function useArrivalNotice({ id, sku }: GoodsDetail) {
  onShow(async () => {
    const reply = await getconfig().catch(() => undefined)
    // A failed request keeps the earlier value; a reply without the field stores 0.
    if (reply) globalData.arrival_notice = reply.data.procudt_increase_status ?? 0
  })
  const { run: act } = useSend(async () => {
    // Read at the tap, so it names the variant chosen by then.
    const { message } = await arrivalNoticeApi({ unique: sku.unique, product_id: id })
    void toast(message)
  })
  return computed(() => (isOn(globalData.arrival_notice) ? { title: '到货通知', act } : undefined))
}
