import { ref, shallowRef } from 'vue'
import { getShopCard, type ShopCard } from '@/api/mall'
import { useRelation } from '@/composables/useRelation'
import { toast, whileLoading } from '@/platform/dialogs'
import { useLeave, usePage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { failureText } from '@/utils/values'

/** The shop that a page is about, and whether the user follows it. */
export function useShop() {
  const { id = '', mer_id = id } = usePage().query
  const shop = shallowRef<ShopCard>()
  const isFollowed = ref(false)
  const leave = useLeave()
  const relate = useRelation('merchant')

  whileLoading(() => getShopCard(mer_id)).then(
    ({ data }) => {
      shop.value = data
      isFollowed.value = Boolean(data.care)
    },
    (error) => toast(failureText(error)).then(leave),
  )
  async function follow() {
    if (!requireLogin()) return
    const before = isFollowed.value
    isFollowed.value = await relate(mer_id, before)
    const change = Number(isFollowed.value) - Number(before)
    if (shop.value) shop.value = { ...shop.value, care_count: Number(shop.value.care_count) + change }
  }
  return { mer_id, shop, isFollowed, follow }
}
