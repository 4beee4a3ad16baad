import type { Ref } from 'vue'
import type { CardBreak } from '@/api/openCard'
import { addCollectOrLike, deleteCollectOrLike } from '@/api/public'
import { useOnce } from '@/composables/useOnce'
import { toast, whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { requireLogin } from '@/services/session'
import { isOn } from '@/utils/values'

/** Follows the merchant of a break, or leaves it; `to` says which, else it changes. */
export function useMerchantFollow(item: Ref<Partial<CardBreak>>) {
  return useOnce(async (to?: boolean) => {
    if (!requireLogin()) return
    const follows = to ?? !isOn(item.value.attention_status)
    const relation = { type: 10, type_id: item.value.mer_id ?? '', relation_type: 2 } as const
    try {
      await whileLoading(() => (follows ? addCollectOrLike : deleteCollectOrLike)(relation), '请稍等')
      item.value = { ...item.value, attention_status: follows ? 1 : 0 }
      void toast(follows ? '已关注成功' : '已取消关注')
    } catch (error) {
      tellFailure(error)
    }
  })
}
