/*
 * Holds the state of one prize draw and keeps it in step with the shown product. `reload` fetches
 * the parts side by side, and `changed` empties them and reloads when another product is turned
 * to. A preview may fill `detail` early, so `isLoaded` tells whether the server's own data is
 * there. useOpening works on the same refs and calls `loadOwned` and `reload` after draws are
 * opened.
 */
import { computed, ref, shallowRef } from 'vue'
import { getconfig } from '@/api/app'
import {
  FanDetail,
  FangoodsDetail,
  getCardBookStatusInfo,
  getprogress,
  type PoolPrize,
  type PrizeDraw,
  type PrizePool,
} from '@/api/draws'
import type { Id } from '@/api/endpoint'
import { getFanList } from '@/api/home'
import { getProductDetail, type ProductDetail } from '@/api/mall'
import { getStoreList } from '@/api/warehouse'
import { useShownProduct } from '@/components/draws/useShownProduct'
import { previewOf } from '@/services/preview'
import { isLogin } from '@/store/app'
import { sameId } from '@/utils/values'

const OWNED = 3

/** A prize draw as its page shows it. */
export function usePrizeDraw() {
  // `changed` can be passed before its declaration because functions are hoisted. It writes to the
  // refs below, so it must not run until they exist.
  const { id, load, loadNeighbours, turn, canTurn } = useShownProduct(() => getFanList(), changed)
  const detail = shallowRef<Partial<PrizeDraw>>(previewOf<PrizeDraw>('product', id.value) ?? {})
  const isLoaded = ref(false)
  const hasFailed = ref(false)
  const product = shallowRef<ProductDetail>()
  const pool = shallowRef<PrizePool>()
  const owned = ref(0)
  const books = shallowRef<{ is_card_book?: Id; is_compass_card_book?: Id }>({})
  const progressPrize = shallowRef<{ image?: string; store_name?: string }>()
  const notice = ref('')

  const loadDetail = () =>
    load(FanDetail, (data) => {
      detail.value = data
      isLoaded.value = true
    })
  // The result of `load` is handed on: useOpening stops its retries when it is falsy.
  const loadOwned = () =>
    load(
      () => getStoreList({ storeType: OWNED }),
      (rows) => {
        // No row for this product gives NaN, which becomes 0.
        owned.value = Number(rows.find(({ product_id }) => sameId(product_id, id.value))?.num) || 0
      },
    )

  /** The server may tell each prize only once, and one at a time: a second one waits until the first has been seen. */
  const loadProgress = () =>
    load(getprogress, (data) => {
      if (data?.image) progressPrize.value = data
    })

  // Only the three parts awaited at the end decide on `hasFailed`. The others run on their own, so
  // the page can do without them.
  async function reload() {
    hasFailed.value = false
    if (!progressPrize.value) void loadProgress()
    void loadNeighbours()
    // Books and owned draws are asked for only when somebody is logged in.
    if (isLogin.value) {
      void load(getCardBookStatusInfo, (data) => {
        books.value = data ?? {}
      })
      void loadOwned()
    }
    const parts = await Promise.all([
      loadDetail(),
      load(getProductDetail, (data) => {
        product.value = data
      }),
      load(FangoodsDetail, (data) => {
        pool.value = data
      }),
    ])
    // Just an exact `false` counts as a failure, not an undefined result.
    hasFailed.value = parts.includes(false)
  }

  /** Nothing of the old one stays that could be bought. */
  function changed() {
    detail.value = previewOf<PrizeDraw>('product', id.value) ?? {}
    isLoaded.value = false
    product.value = undefined
    pool.value = undefined
    owned.value = 0
    books.value = {}
    void reload()
  }

  // Asked once per use of the page, not on each reload. If it fails, the notice stays empty and
  // nobody is told.
  getconfig()
    .then(({ data }) => {
      notice.value = data.mall_system_tip?.FSGMTIP ?? ''
    })
    .catch(() => {})

  return {
    id,
    detail,
    isLoaded,
    hasFailed,
    product,
    pool,
    /** All prizes, level after level. */
    prizes: computed(() =>
      Object.entries(pool.value?.awardProductList ?? {}).flatMap(([level, prizes]) =>
        prizes.map((prize): PoolPrize & { level: string } => ({ ...prize, level })),
      ),
    ),
    owned,
    books,
    canTurn,
    progressPrize,
    notice,
    reload,
    loadDetail,
    loadOwned,
    turn,
  }
}

/**
 * Derived from the return value, so a member removed there shows up as a type error in useOpening.
 */
export type PrizeDrawPage = ReturnType<typeof usePrizeDraw>
