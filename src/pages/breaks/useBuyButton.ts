import { BREAK_STATUS } from '@/api/codes'
import { whileLoading } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import type { BreakDetail } from './useBreakDetail'

/** What the button of a break does in each of its states: while it is on sale, `buy`. */
export function useBuyButton({ kind, item, isLoaded, productId, loadItem }: BreakDetail, buy: () => unknown) {
  return async () => {
    if (!requireLogin()) return
    if (!isLoaded.value) await whileLoading(() => loadItem())
    if (!isLoaded.value) return
    const status = Number(item.value.open_card_status)
    if (status === BREAK_STATUS.onSale) return void buy()
    if (status !== BREAK_STATUS.published) return
    const query = { product_id: productId.value, ...(kind.type && { type: kind.type }) }
    void openPage('pages/tear_down_card/tear_down_card_report', query)
  }
}
