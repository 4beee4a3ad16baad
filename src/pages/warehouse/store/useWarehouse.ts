import { ref } from 'vue'
import { getconfig } from '@/api/app'
import type { Amount } from '@/api/endpoint'
import { getWarehouseApi, type WarehouseItem } from '@/api/warehouse'
import { usePagedList } from '@/composables/usePagedList'
import { whileLoading } from '@/platform/dialogs'
import { onShow, usePage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { forAsker, requireLogin } from '@/services/session'
import { isOn, sameId } from '@/utils/values'
import { total } from '../worth'

/** The merchants' goods and the platform's own, in the numbers that links know them by. */
export const MERCHANTS = 0
export const OFFICIAL = 1
export type Store = typeof MERCHANTS | typeof OFFICIAL
const STORE_TYPES = [2, 1] as const

export const BASE_FILTERS = [
  { text: '全部', value: 0 },
  { text: '不看base赏', value: 2 },
  { text: '只看base赏', value: 1 },
] as const
export type BaseFilter = (typeof BASE_FILTERS)[number]['value']

const count = (items: WarehouseItem[]) => total(items.map(({ num }) => Number(num) || 0))

/** Merchants' goods lie in one row each, however often they came in; the first entry speaks for all. */
export function grouped(items: WarehouseItem[]): WarehouseItem[] {
  const rows = new Map<string, WarehouseItem>()
  for (const item of items) {
    const known = rows.get(String(item.product_id))
    if (known) known.num += Number(item.num)
    else rows.set(String(item.product_id), { ...item, num: Number(item.num) })
  }
  return [...rows.values()]
}

interface Choice {
  /** Hears that rows are asked for, and then which came. */
  renewing: () => (rows: WarehouseItem[]) => void
  drop: () => void
}

/** What the user owns, in two stores, and what was chosen of it. */
export function useWarehouse(choice: Choice) {
  const store = ref<Store>(isOn(usePage().query.pageType) ? OFFICIAL : MERCHANTS)
  const keyword = ref('')
  const base = ref<BaseFilter>(0)
  /** Undefined until the server has told. */
  const counts = ref<(number | undefined)[]>([])
  const rate = ref<Amount>(0)
  /** Each store as it was last seen whole: another tab, word or filter shows at once what is known of it. */
  const known: (WarehouseItem[] | undefined)[] = []

  const rowsOf = (items: WarehouseItem[]) => (store.value === MERCHANTS ? grouped(items) : items)
  const isWanted = ({ product, is_base }: WarehouseItem) =>
    product.store_name.toLowerCase().includes(keyword.value.trim().toLowerCase()) &&
    (!base.value || isOn(is_base) === (base.value === 1))

  const list = usePagedList<WarehouseItem>({
    limit: Number.POSITIVE_INFINITY, // the server sends it whole
    async load() {
      const [asked, word, is_all_base] = [store.value, keyword.value, base.value]
      const renew = choice.renewing()
      const { data: items } = await getWarehouseApi({ storeType: STORE_TYPES[asked], keyword: word, is_all_base })
      if (!word && !is_all_base) known[asked] = items
      counts.value[asked] = count(items)
      const rows = rowsOf(items)
      if (asked === store.value) renew(rows)
      return rows
    },
  })
  const reload = () => whileLoading(list.reload)

  function look() {
    choice.drop()
    const items = known[store.value]
    const found = items?.filter(isWanted)
    counts.value[store.value] = found && count(found)
    list.rows.value = rowsOf(found ?? [])
    return items ? list.reload() : whileLoading(list.restart)
  }
  function open(wanted: Store) {
    if (wanted === store.value) return
    store.value = wanted
    void look()
  }
  function search() {
    base.value = 0
    void look()
  }
  function filter(wanted: BaseFilter) {
    keyword.value = ''
    base.value = wanted
    void look()
  }

  async function loadAll() {
    const { qudou_rate, official_mer_id } = (await getconfig()).data
    rate.value = qudou_rate
    setStorage('my_reddot_show', false)
    const { data: items } = await forAsker(getWarehouseApi())
    const stores: WarehouseItem[][] = [[], []]
    for (const item of items) stores[sameId(item.product.mer_id, official_mer_id) ? OFFICIAL : MERCHANTS]!.push(item)
    stores.forEach((one, at) => {
      counts.value[at] = count(one)
      known[at] ??= one
    })
    setStorage('my_reddot_goodsNum', count(items))
  }
  if (requireLogin()) void loadAll().catch(() => {})
  onShow(() => requireLogin() && reload())

  return { store, keyword, base, counts, rate, list, reload, open, search, clear: look, filter }
}
