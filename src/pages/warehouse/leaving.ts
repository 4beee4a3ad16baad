import { isUnanswered } from '@/components/checkout/answers'
import { toast } from '@/platform/dialogs'
import { back, pageStack, redirectPage } from '@/platform/pages'

const WAREHOUSE = 'pages/users/warehouse/warehouse'

/** Back to the warehouse where the buyer has left it, or to a new one. */
export const leaveToWarehouse = () =>
  pageStack().at(-2)?.route === WAREHOUSE ? back() : redirectPage(WAREHOUSE, { pageType: 1 })

/**
 * For goods that leave the warehouse at once. Without an answer they may be gone all the same: then it returns undefined,
 * and the caller shows what is left, so that nobody gives them away twice.
 */
export async function answered<T>(send: () => Promise<T>): Promise<T | undefined> {
  try {
    return await send()
  } catch (error) {
    if (!isUnanswered(error)) throw error
    void toast('网络异常，结果请以仓库中的物品为准')
    return undefined
  }
}
