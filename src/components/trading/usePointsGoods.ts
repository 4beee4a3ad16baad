/*
 * Loads mall goods page by page, within a range of points and in a chosen order of price. `load`
 * reads both refs anew for each page, so `byPrice` and `within` set theirs before they have the
 * list replaced.
 */
import { ref } from 'vue'
import { getProductslist, type MallGoods } from '@/api/mall'
import { usePagedList } from '@/composables/usePagedList'
import { globalData } from '@/store/global'
import { sameId } from '@/utils/values'

const MOST = 1_000_000_000
/**
 * `value` is the entry's own index, which `within` takes and `load` looks up: 2 gives 2000 to
 * 5000.
 */
export const RANGES = [
  { text: '全部', from: 0, to: MOST },
  { text: '0-2K', from: 0, to: 2000 },
  { text: '2-5K', from: 2000, to: 5000 },
  { text: '5-10K', from: 5000, to: 10_000 },
  { text: '10-25K', from: 10_000, to: 25_000 },
  { text: '25K以上', from: 25_000, to: MOST },
].map((range, value) => ({ ...range, value }))

/**
 * Repeated taps go round: unsorted, dearest first, cheapest first, unsorted again.
 */
const NEXT = { '': 'sell_price_desc', sell_price_desc: 'sell_price_asc', sell_price_asc: '' } as const

const isShown = ({ product_id }: MallGoods) =>
  !globalData.not_mp_show_product_id.some((hidden) => sameId(hidden, product_id))

/** The mall's goods in a range of points, by price. */
export function usePointsGoods() {
  const order = ref<keyof typeof NEXT>('')
  const range = ref(0)
  const list = usePagedList<MallGoods>({
    limit: 8,
    ends: 'empty',
    async load(page, limit) {
      const { from: sell_price_on, to: sell_price_off } = RANGES[range.value]!
      const query = { page, limit, pid: '', order: order.value, sell_price_off, sell_price_on }
      const { data } = await getProductslist(query)
      // Hidden goods go after the server has cut the page, so fewer than `limit` may remain.
      return data.list.filter(isShown)
    },
  })

  return {
    order,
    range,
    list,
    byPrice() {
      order.value = NEXT[order.value]
      return list.replace()
    },
    within(chosen: number) {
      range.value = chosen
      return list.replace()
    },
  }
}
