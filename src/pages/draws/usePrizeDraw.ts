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
import { usePage } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { isLogin } from '@/store/app'
import { sameId } from '@/utils/values'

const OWNED = 3

/** A prize draw as its page shows it. Replies about a product that was left meanwhile are dropped. */
export function usePrizeDraw() {
  const { query } = usePage()
  const id = computed(() => query.product_id ?? '')
  const detail = shallowRef<Partial<PrizeDraw>>(previewOf<PrizeDraw>('product', id.value) ?? {})
  const isLoaded = ref(false)
  const hasFailed = ref(false)
  const product = shallowRef<ProductDetail>()
  const pool = shallowRef<PrizePool>()
  const owned = ref(0)
  const books = shallowRef<{ is_card_book?: Id; is_compass_card_book?: Id }>({})
  const neighbours = shallowRef<Id[]>([])
  const progressPrize = shallowRef<{ image?: string; store_name?: string }>()
  const notice = ref('')

  /** Asks about the product on show, and takes the answer while it still is. */
  async function load<T>(ask: (id: Id) => Promise<{ data: T }>, take: (data: T) => void): Promise<boolean> {
    const asked = id.value
    const reply = await ask(asked).catch(() => undefined)
    if (!reply || asked !== id.value) return false
    take(reply.data)
    return true
  }

  const loadDetail = () =>
    load(FanDetail, (data) => {
      detail.value = data
      isLoaded.value = true
    })
  const loadOwned = () =>
    load(
      () => getStoreList({ storeType: OWNED }),
      (rows) => {
        owned.value = Number(rows.find(({ product_id }) => sameId(product_id, id.value))?.num) || 0
      },
    )

  async function reload() {
    hasFailed.value = false
    void load(getprogress, (data) => {
      if (data?.image) progressPrize.value = data
    })
    void load(
      () => getFanList(),
      (rows) => {
        neighbours.value = rows.map(({ product_id = 0 }) => product_id)
      },
    )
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
    hasFailed.value = parts.includes(false)
  }

  /** To the next product of the list or the one before; nothing of the old one stays that could be bought. */
  function turn(by: 1 | -1) {
    const all = neighbours.value
    const at = all.findIndex((other) => sameId(other, id.value))
    if (at < 0 || all.length < 2) return
    query.product_id = String(all[(at + by + all.length) % all.length])
    detail.value = previewOf<PrizeDraw>('product', id.value) ?? {}
    isLoaded.value = false
    product.value = undefined
    pool.value = undefined
    owned.value = 0
    books.value = {}
    void reload()
  }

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
    neighbours,
    progressPrize,
    notice,
    reload,
    loadDetail,
    loadOwned,
    turn,
  }
}

export type PrizeDrawPage = ReturnType<typeof usePrizeDraw>
