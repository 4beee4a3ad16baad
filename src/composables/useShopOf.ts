import { ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { getProductDetail } from '@/api/mall'

/** Whose product it is, asked ahead: the way to the warehouse needn't wait for it. */
export function useShopOf(product_id: Id | undefined) {
  const mer_id = ref<Id>()
  if (product_id) {
    getProductDetail(product_id).then(
      ({ data }) => {
        mer_id.value = data.mer_id
      },
      () => {}, // the warehouse has a tab for each kind of shop
    )
  }
  return mer_id
}
