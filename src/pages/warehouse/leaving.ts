import type { Id } from '@/api/endpoint'
import { isUnanswered } from '@/components/checkout/answers'
import { toast } from '@/platform/dialogs'
import { backTo, redirectPage } from '@/platform/pages'
import { openWarehouse, WAREHOUSE } from '@/services/openers'

/** Back to the warehouse where the buyer has left it, or to a new one. */
export const leaveToWarehouse = async (mer_id?: Id) => (await backTo(WAREHOUSE)) || openWarehouse(mer_id, redirectPage)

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
