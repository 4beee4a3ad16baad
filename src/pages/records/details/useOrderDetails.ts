/*
 * Loads one order of a break by the ids in the page's query. The answer fills info, from which
 * item picks the part for a lucky box or a card key, and item sets the countdown, whose end calls
 * load again. Tracking is fetched separately.
 */
import { computed, ref, shallowRef } from 'vue'
import { express, type TrackingEntry } from '@/api/orders'
import { type BreakOrderInfo, type BreakProgress, openCardOrderInfo } from '@/api/records'
import { useCountdown } from '@/composables/useCountdown'
import { whileLoading } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { isOn } from '@/utils/values'

/** An order of a break, asked for again when the sale ends. */
export function useOrderDetails() {
  const { pay_type = '', order_id = '', type: kind, errStatus } = usePage().query
  const type: 0 | 1 = isOn(kind) ? 1 : 0
  const info = shallowRef<BreakOrderInfo>()
  const tracking = shallowRef<TrackingEntry[]>([])
  const hasFailed = ref(false)
  const { left, start, stop } = useCountdown(() => void load(), 1)

  async function load() {
    hasFailed.value = false
    try {
      const { data } = await whileLoading(() => openCardOrderInfo({ pay_type, order_id }, type))
      info.value = data
      // Read after info is set, since item derives from it. A missing time gives NaN and stops the
      // countdown.
      const seconds = Number(item.value.open_card_end_down)
      if (seconds > 0) start(seconds)
      else stop()
      // Not awaited, so the order shows without waiting for the carrier.
      if (Number(data.logistics_order_id)) void track(data.logistics_order_id)
    } catch (error) {
      hasFailed.value = true
      tellFailure(error)
    }
  }
  async function track(id: BreakOrderInfo['logistics_order_id']) {
    // A failed request keeps the entries already there.
    const reply = await express(id).catch(() => undefined)
    const found = reply?.data.express
    if (reply) tracking.value = (Array.isArray(found) ? found : found?.data) ?? []
  }
  const item = computed<Partial<BreakProgress>>(
    () => (type ? info.value?.fu_box_config : info.value?.open_card_config) ?? {},
  )
  void load()

  return { type, pay_type, order_id, errStatus, info, item, tracking, left, hasFailed, load }
}
