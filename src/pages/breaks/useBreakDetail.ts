import { computed, ref, shallowRef, watch } from 'vue'
import { bindFissionSpread, type CardBreak, type PurchaseRecord } from '@/api/breaks'
import { BREAK_STATUS } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { useCountdown } from '@/composables/useCountdown'
import { useLater } from '@/composables/useLater'
import { usePoll } from '@/composables/usePoll'
import { useProductDetail } from '@/composables/useProductDetail'
import { toast } from '@/platform/dialogs'
import { onEvent } from '@/platform/events'
import { onPullDown, onShow, topPage, useLeave, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { previewOf } from '@/services/preview'
import { isLogin } from '@/store/app'
import { newestOnly } from '@/utils/newest'
import { isOn, sameId } from '@/utils/values'
import { inviteReward } from './buyLimits'
import type { BreakKind } from './kinds'
import { buyWay } from './wording'

const POLL = 5000
const SOLD_OUT_POLL = 3000
const DRAWN = 60
const END_GRACE = 5 // seconds until the server has closed the sale

/**
 * A break as its page shows it: at once what the list knew, then the record, whose counters stay current while the buyer
 * looks.
 */
export function useBreakDetail(kind: BreakKind) {
  const page = usePage()
  const { query } = page
  const later = useLater()
  const productId = computed(() => query.product_id ?? '')
  const preview = () => previewOf<CardBreak>('product', productId.value) ?? {}

  const item = shallowRef<Partial<CardBreak>>(preview())
  const isLoaded = ref(false)
  const { product, loadProduct } = useProductDetail(() => productId.value)
  const purchases = shallowRef<PurchaseRecord[]>()
  /** Where the page was opened from; a purchase ends that. */
  const from = ref(query.from ?? '')
  const end = useCountdown(() => void Promise.all([loadQuietly(), loadProduct()]), END_GRACE)
  const limitWait = useCountdown()
  const reward = computed(() => inviteReward(item.value, query.activity_id, from.value))

  const goBack = useLeave()
  const leave = (pause: number) => later(pause, goBack)

  const begin = newestOnly()
  let latest = Promise.resolve(false)
  /** True when the record has arrived. */
  function loadItem(isQuiet = false): Promise<boolean> {
    latest = fetchItem(isQuiet)
    return latest
  }
  /** For a load that nobody asked for: its failure isn't told. */
  const loadQuietly = () => loadItem(true)

  /** A reply that a newer request has overtaken is dropped, and whoever waited for it gets the newer one's. */
  async function fetchItem(isQuiet: boolean): Promise<boolean> {
    const isNewest = begin()
    try {
      const { data } = await kind.load(productId.value)
      if (!isNewest()) return latest
      item.value = data
      isLoaded.value = true
      const endsIn = Math.max(0, Number(data.open_card_end_down) || 0)
      end.start(endsIn)
      if (!endsIn) end.stop() // over already: there is no end to wait for
      limitWait.start(Number(data.limit_type) === 2 ? Number(data.limit_buy_countdown) : 0)
      return true
    } catch (error) {
      if (!isNewest()) return latest
      if (!isQuiet || !isLoaded.value) tellFailure(error)
      if (!isLoaded.value) leave(800)
      return false
    }
  }

  async function loadPurchases() {
    const { data } = await kind.loadPurchases(productId.value)
    purchases.value = data
  }

  let mayCount = true
  async function loadCounters() {
    if (!mayCount || !kind.loadCounters) return
    const seen = latest
    const { data } = await kind.loadCounters(productId.value)
    mayCount = isOn(data.can_refresh)
    const { surplus_num, wait_pay_count, open_card_status } = data
    const counters = { surplus_num, wait_pay_count, open_card_status }
    if (seen !== latest || Object.values(counters).some((count) => !(Number(count) >= 0))) return
    const old = item.value
    const changed = old.surplus_num !== surplus_num || old.wait_pay_count !== wait_pay_count
    item.value = { ...old, ...counters }
    // Which boxes are gone stands only in the record.
    if (changed && isLoaded.value && buyWay(old) === 'boxes') await loadQuietly()
  }
  const askCounters = () => void loadCounters().catch(() => {})

  /** Loads all anew; what it gives back waits for the record alone. The rest is asked once the page is drawn. */
  function refresh(): Promise<boolean> {
    later(DRAWN, () => {
      void loadProduct()
      void loadPurchases().catch(() => {})
      askCounters()
    })
    return loadItem()
  }

  watch(productId, () => {
    mayCount = true
    isLoaded.value = false
    item.value = preview()
    product.value = undefined
    purchases.value = undefined
  })
  onEvent<{ product_id: Id }>(kind.switchEvent, ({ product_id }) => {
    query.product_id = String(product_id)
    if (topPage.value === page) void refresh()
  })

  let claimed = false
  /** Whoever comes to take a free share is led to it, once. */
  function followInvitation(buy: () => void) {
    if (from.value !== 'ap' || claimed) return
    claimed = true
    if (!sameId(query.activity_id, item.value.fission?.id)) return void toast('活动已结束')
    later(500, () => reward.value > 0 && buy())
  }

  let buyFreeShare = () => {}
  onShow(async () => {
    const { activity_id, invite_uid } = query
    if (activity_id && invite_uid && isLogin.value) void bindFissionSpread({ activity_id, invite_uid }).catch(() => {})
    if (await refresh()) followInvitation(buyFreeShare)
  })
  onPullDown(refresh)
  usePoll(loadPurchases, POLL)
  usePoll(loadCounters, POLL)
  // Shares that unpaid orders hold may still come back.
  usePoll(() => {
    const { open_card_status, surplus_num } = item.value
    return isLoaded.value && Number(open_card_status) === BREAK_STATUS.onSale && Number(surplus_num) === 0
      ? loadQuietly()
      : undefined
  }, SOLD_OUT_POLL)

  return {
    kind,
    query,
    productId,
    item,
    isLoaded,
    product,
    purchases,
    from,
    reward,
    endsIn: end.left,
    limitWait: limitWait.left,
    later,
    loadItem,
    loadProduct,
    askCounters,
    refresh,
    /** `buy` runs by itself for somebody who came to take a free share. */
    onFreeShare: (buy: () => void) => {
      buyFreeShare = buy
    },
  }
}

export type BreakDetail = ReturnType<typeof useBreakDetail>
