import { ref, shallowRef } from 'vue'
import { getProductDetail, type ProductDetail } from '@/api/mall'
import { toast } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'
import { failureText } from '@/utils/values'
import { useLater } from './useLater'

const GONE = '商品已下架'

/** The mall's record of what a page sells. When it is off the shelves, the page says so and closes. */
export function useProductDetail(id: () => string) {
  const product = shallowRef<ProductDetail>()
  /** Then the page offers no second try: it closes by itself. */
  const isGone = ref(false)
  const later = useLater()
  const leave = useLeave()

  async function loadProduct() {
    const asked = id()
    try {
      const { data } = await getProductDetail(asked)
      if (asked === id()) product.value = data
    } catch (error) {
      if (failureText(error) !== GONE || asked !== id()) return
      isGone.value = true
      void toast(GONE)
      later(1500, leave)
    }
  }
  return { product, isGone, loadProduct }
}
