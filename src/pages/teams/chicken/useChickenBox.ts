/*
 * Holds what the page of one chicken box shows and keeps it fresh, on each show of the page and
 * through a poll. The box may start as a preview, so `isLoaded` tells when the server's own data
 * has come. Box, product and purchases load side by side, and one failing doesn't hold back the
 * others.
 */
import { computed, ref, shallowRef } from 'vue'
import { getconfig } from '@/api/app'
import { type ChickenBox, type ChickenPurchase, getKunBuy, kunMachineDetail } from '@/api/chicken'
import { usePoll } from '@/composables/usePoll'
import { useProductDetail } from '@/composables/useProductDetail'
import { onShow, usePage } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { newestOnly } from '@/utils/newest'
import { isGiven } from '@/utils/values'

const POLL = 5000

/** A chicken box as its page shows it; others buy meanwhile. */
export function useChickenBox() {
  const { product_id: id = '' } = usePage().query
  const box = shallowRef<Partial<ChickenBox>>(previewOf<ChickenBox>('product', id) ?? {})
  const isLoaded = ref(false)
  const hasFailed = ref(false)
  const { product, isGone, loadProduct } = useProductDetail(() => id)
  const purchases = shallowRef<ChickenPurchase[]>([])
  const tips = shallowRef<Partial<Record<string, string>>>({})

  const begin = newestOnly()
  /** A reply that a newer request has overtaken is dropped. */
  async function loadBox(): Promise<void> {
    // Taken before the request and asked after it: when a poll starts while a reload still waits,
    // the older reply changes nothing, not even `hasFailed`.
    const isNewest = begin()
    const reply = await kunMachineDetail(id).catch(() => undefined)
    if (!isNewest()) return
    hasFailed.value = !reply
    // After a failure the last box stays on show, and `isLoaded` keeps its value.
    if (!reply) return
    box.value = reply.data
    isLoaded.value = true
  }

  // Unlike `loadBox` this rejects on failure, so `reload` catches it to let its Promise.all
  // resolve.
  async function loadPurchases() {
    purchases.value = (await getKunBuy(id)).data
  }

  const reload = () => Promise.all([loadBox(), loadProduct(), loadPurchases().catch(() => {})])
  onShow(reload)
  // The product isn't polled; it comes again only with a reload or a call of `loadProduct`.
  usePoll(() => Promise.all([loadPurchases(), loadBox()]), POLL)

  getconfig().then(
    ({ data }) => {
      tips.value = data.mall_system_tip ?? {}
    },
    () => {}, // the page does without
  )

  return {
    id,
    box,
    isLoaded,
    hasFailed: computed(() => hasFailed.value && !isGone.value),
    product,
    purchases,
    rules: computed(() => tips.value.CJSMTIP ?? ''),
    notice: computed(() => tips.value[isGiven(box.value.is_official_mer) ? 'GFGMTIP' : 'KSGMTIP'] ?? ''),
    reload,
    loadBox,
    loadProduct,
  }
}
