/*
 * Holds the product, the order and the entry state chosen for the broadcaster's list, and offers
 * the choosers that change them. The products are loaded as soon as it is set up. A choice goes
 * through `choose`, which stores the value first and then calls `changed`, so a caller that reads
 * `query` there sees the new state. `isOver` is a function because the list can switch sides while
 * this state lives on.
 */
import { computed, ref, shallowRef } from 'vue'
import { type ConsoleProduct, getMerProductApi } from '@/api/console'
import type { Id } from '@/api/endpoint'
import type { useChoice } from '@/composables/useChoice'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { isOn } from '@/utils/values'

const SORTS = [
  { text: '最早售完', value: 'sold_out_time asc' },
  { text: '最新售完', value: 'sold_out_time desc' },
  { text: '最早创建', value: 'create_time asc' },
  { text: '最新创建', value: 'create_time desc' },
]
/** Only a live that is over has been uploaded. */
const UPLOAD_SORTS = [
  { text: '最早直播', value: 'upload_time asc' },
  { text: '最新直播', value: 'upload_time desc' },
]
/**
 * The empty string is a choice made by the user and shows its own text; undefined means nothing
 * was chosen yet and shows the general label.
 */
const ENTRIES = [
  { text: '查看所有', value: '' },
  { text: '只看已录入', value: 1 },
  { text: '只看未录入', value: 2 },
]

/** What the broadcaster's list leaves out, and its order. `changed` runs after a choice that makes a difference. */
export function useLiveFilters(ask: ReturnType<typeof useChoice>['ask'], isOver: () => boolean, changed: () => void) {
  const products = shallowRef<ConsoleProduct[]>([])
  const product = ref<Id>()
  const sort = ref(SORTS[0]!.value)
  const entry = ref<Id>()

  async function loadProducts() {
    try {
      products.value = (await whileLoading(() => getMerProductApi())).data
    } catch (error) {
      tellFailure(error)
    }
  }
  // A merchant with a single product has it preselected, without a call of `changed`. A failed
  // load is reported inside `loadProducts` and leaves the list empty, so nothing is selected then.
  void loadProducts().then(() => {
    if (products.value.length === 1) product.value = products.value[0]!.product_id
  })

  const canLive = (wanted: boolean) => products.value.filter(({ can_live }) => isOn(can_live) === wanted)

  async function choose<T>(place: { value: T | undefined }, title: string, items: { text: string; value: T }[]) {
    // The whole item is asked for, not its value: "全部" has the value undefined, which would
    // otherwise look like a dismissed question.
    const chosen = await ask<{ value: T }>(
      title,
      items.map((item) => ({ text: item.text, value: item })),
    )
    if (!chosen || chosen.value === place.value) return
    place.value = chosen.value
    changed()
  }

  const labelOf = (items: { text: string; value: unknown }[], value: unknown) =>
    items.find((item) => item.value === value)?.text

  return {
    query: () => ({ product_id: product.value, fleet_group_id: undefined, sortType: sort.value }),
    entry,
    labels: computed(() => ({
      product: products.value.find(({ product_id }) => product_id === product.value)?.store_name ?? '全部机台',
      sort: labelOf([...SORTS, ...UPLOAD_SORTS], sort.value),
      entry: entry.value === undefined ? '是否录入' : labelOf(ENTRIES, entry.value),
    })),
    // It sets the values without calling `changed`, so reloading is up to the caller. The default
    // order depends on `isOver`, which must already tell the new side.
    reset() {
      product.value = undefined
      entry.value = undefined
      sort.value = (isOver() ? UPLOAD_SORTS[1]! : SORTS[0]!).value
    },
    async chooseProduct() {
      // An empty list is fetched again here, which gives a failed first load another try.
      if (!products.value.length) await loadProducts()
      // Before the live only products that can go live are offered, after it only those that
      // can't.
      const rows = canLive(!isOver()).map(({ store_name, product_id }) => ({ text: store_name, value: product_id }))
      await choose<Id | undefined>(product, '全部机台', [{ text: '全部', value: undefined }, ...rows])
    },
    chooseSort: () => choose(sort, '排序', isOver() ? [...SORTS, ...UPLOAD_SORTS] : SORTS),
    chooseEntry: () => choose<Id>(entry, '全部', ENTRIES),
    /** For a live that doesn't begin from a row. */
    async productToOpen() {
      // This choice leaves the filter alone: the whole product goes back to the caller, or
      // undefined if the question is dismissed.
      if (!products.value.length) await loadProducts()
      return ask(
        '选择开播机台',
        canLive(true).map((row) => ({ text: row.store_name, value: row })),
      )
    },
  }
}
