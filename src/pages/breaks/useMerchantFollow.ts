import type { Ref } from 'vue'
import type { Id, Switch } from '@/api/endpoint'
import { useRelation } from '@/composables/useRelation'
import { toast } from '@/platform/dialogs'
import { requireLogin } from '@/services/session'
import { isOn } from '@/utils/values'

/** Follows a merchant, or the one of a break, or leaves it; `to` says which, else it changes. `tells`: in words, too. */
export function useMerchantFollow<T extends { mer_id?: Id; attention_status?: Switch }>(item: Ref<T>, tells = true) {
  const change = useRelation('merchant')
  return async (to?: boolean) => {
    if (!requireLogin()) return
    const before = to === undefined ? isOn(item.value.attention_status) : !to
    const follows = await change(item.value.mer_id ?? '', before)
    if (follows === before) return
    item.value = { ...item.value, attention_status: follows ? 1 : 0 }
    if (tells) void toast(follows ? '已关注成功' : '已取消关注')
  }
}
