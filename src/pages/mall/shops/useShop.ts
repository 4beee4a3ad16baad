import { computed, shallowRef } from 'vue'
import { getShopCard, type ShopCard } from '@/api/mall'
import { useRelation } from '@/composables/useRelation'
import { toast, whileLoading } from '@/platform/dialogs'
import { onShow, useLeave, usePage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { failureText, isOn } from '@/utils/values'

/** The shop that a page is about, and whether the user follows it. */
export function useShop() {
  const { id = '', mer_id = id } = usePage().query
  const shop = shallowRef<ShopCard>()
  const isFollowed = computed(() => isOn(shop.value?.care))
  const leave = useLeave()
  const relate = useRelation('merchant')

  const load = async () => {
    shop.value = (await getShopCard(mer_id)).data
  }
  /** Another page may have changed it meanwhile; without a network it stays as it was. */
  onShow(() => (shop.value ? load().catch(() => {}) : whileLoading(load).catch(fail)))
  const fail = (error: unknown) => toast(failureText(error)).then(leave)

  async function follow() {
    if (!shop.value || !requireLogin()) return
    const before = isFollowed.value
    const care = await relate(mer_id, before)
    const change = Number(care) - Number(before)
    shop.value = { ...shop.value, care, care_count: Number(shop.value.care_count) + change }
  }
  return { mer_id, shop, isFollowed, follow }
}
