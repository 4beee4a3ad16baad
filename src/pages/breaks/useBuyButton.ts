import { whileLoading } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { isLimited } from './buyLimits'
import type { BreakDetail } from './useBreakDetail'
import { buyWay, STATUS } from './wording'

interface Ways {
  /** Opens the sheet of a way, or buys a plain share at once. */
  open: Record<ReturnType<typeof buyWay>, () => unknown>
  /** True when another step comes first; it has opened. */
  gate: () => boolean
}

/** What the button of a card-key break does in each of its states. */
export function useBuyButton({ item, isLoaded, productId, reward, limitWait, loadItem }: BreakDetail, ways: Ways) {
  return async () => {
    if (!requireLogin()) return
    if (!isLoaded.value) await whileLoading(() => loadItem())
    if (!isLoaded.value) return
    const status = Number(item.value.open_card_status)
    if (status === STATUS.published) {
      return void openPage('pages/tear_down_card/tear_down_card_report', { product_id: productId.value })
    }
    if (status !== STATUS.onSale || ways.gate()) return
    if (!isLimited(item.value, reward.value) && !limitWait.value) ways.open[buyWay(item.value)]()
  }
}
