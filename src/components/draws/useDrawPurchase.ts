import { computed, type MaybeRefOrGetter, reactive, ref, shallowRef } from 'vue'
import type { Id } from '@/api/endpoint'
import { takeToCart } from '@/components/checkout/cart'
import { underWay } from '@/components/checkout/openOrders'
import { useOnce } from '@/composables/useOnce'
import { toast } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { requireLogin } from '@/services/session'
import { uid } from '@/store/app'
import { KINDS, type Offer, type Purchase } from './kinds'
import { useWaitingOrder } from './useWaitingOrder'

/**
 * Buying draws on their own page: the cart entry, then the purchase sheet, which prices, pays and asks the server whether
 * it is paid. What isn't paid when the sheet closes is `waiting`, see `useWaitingOrder`.
 *
 *     const PurchaseSheet = popup(() => import('@/components/draws/PurchaseSheet.vue'))
 *     const { buy, purchase, isOpen, waiting } = useDrawPurchase('team', id, () => ({ product, sale, … }))
 *
 *     <button @click="buy()">
 *     <PurchaseSheet v-if="purchase" v-model:open="isOpen" :purchase="purchase" @bought="showPrizes" @missed="reload" />
 *
 * `ordered`: an order goes out. `bought`: it is paid. `missed`: nothing was bought, or the payment has not arrived yet;
 * what the page shows of the sale may be out of date.
 */
export function useDrawPurchase(
  kind: Purchase['kind'],
  product_id: MaybeRefOrGetter<Id>,
  offer: () => Offer | undefined,
) {
  const { product_type, open_type, records } = KINDS[kind]
  const isOpen = ref(false)
  const purchase = shallowRef<Purchase>()
  const memory = reactive({ hasAgreed: false, isReported: false })
  /** Who closes the sheet during a payment still waits for its answer: prizes would come out beneath the mask. */
  const isBuying = computed(() => isOpen.value || underWay.has(uid.value))
  const waiting = useWaitingOrder(product_id, () => isOpen.value)

  const { run: buy, busy } = useOnce(async (num: number = 1) => {
    if (!requireLogin() || !waiting.mayBuy()) return
    const offered = offer()
    if (!offered) return void toast('加载中，请稍候')
    const { product, sale } = offered
    const entry = await takeToCart(
      async () => ({
        cart_num: num,
        is_new: 1,
        product_attr_unique: product.sku?.['']?.unique ?? '',
        product_id: Number(product.product_id),
        product_type,
        ...(sale.schedule_id !== undefined && { schedule_id: sale.schedule_id }),
      }),
      { records },
    )
    if (!entry) return
    setStorage('open_type', open_type)
    purchase.value = { ...offered, kind, cart_id: entry.cart_id, num, memory }
    isOpen.value = true
  })

  return { buy, busy, purchase, isOpen, isBuying, waiting }
}
