/*
 * Lists the buyer's orders by tab and page, with counts beside the tabs. Choosing another tab
 * restarts the list, while `reload` renews it in place; either way the counts are fetched too.
 * Rows under `UNPAID` are group orders from an endpoint of their own, so `isCheckout` has to tell
 * the two kinds apart before their fields are used.
 */
import { computed, ref } from 'vue'
import {
  type GroupOrderRecord,
  getOrderList,
  groupOrderList,
  type OrderCounts,
  type OrderRecord,
  orderData,
} from '@/api/orders'
import { usePagedList } from '@/composables/usePagedList'
import { onShow } from '@/platform/pages'
import { refreshWindow } from '@/services/refreshWindow'
import { requireLogin } from '@/services/session'
import { readOrders } from '@/utils/orderCodes'
import { reportToday } from './reports'

type Row = OrderRecord | GroupOrderRecord
export const UNPAID = 0
/** Not among the tabs: presales that wait for their final payment. */
export const PRESALES = 11

export const isCheckout = (row: Row): row is GroupOrderRecord => 'orderList' in row

/** The buyer's orders, tab by tab. */
export function useOrderList(first: number) {
  const tab = ref(first)
  const counts = ref<Partial<OrderCounts>>({})
  const tabs = computed(() => [
    { value: -1, title: '全部', count: counts.value.all },
    { value: UNPAID, title: '待付款', count: counts.value.noPay },
    { value: 1, title: '待发货', count: counts.value.noPostage },
    { value: 2, title: '待收货', count: counts.value.noDeliver },
  ])

  const list = usePagedList<Row>({ limit: 20, load })
  async function load(page: number, limit: number): Promise<Row[]> {
    // Kept before the requests: the buyer may choose another tab meanwhile, and the rows must be
    // reported under the tab they were asked for.
    const asked = tab.value
    if (asked === UNPAID) return readOrders((await groupOrderList({ page, limit })).data.list ?? [])
    // The status asked for is one lower than the tab: 1 asks for 0, 2 for 1, and `PRESALES` for
    // 10.
    const rows = readOrders((await getOrderList({ status: asked - 1, page, limit })).data.list ?? [])
    if (page === 1) reportToday(rows, asked)
    return rows
  }

  const loadCounts = () =>
    orderData().then(
      ({ data }) => {
        counts.value = data
      },
      () => {}, // the former ones stay
    )
  /** The rows stay in place meanwhile, and so does the buyer. */
  const reload = () => Promise.all([loadCounts(), list.renew()])

  function select(chosen: number) {
    if (chosen === tab.value) return
    tab.value = chosen
    void loadCounts()
    void list.restart()
  }

  onShow(() => {
    if (!requireLogin()) return
    // `take()` stands first so that it is called at each show, whatever the list's state; a
    // 'fresh' list is loaded in any case.
    const stays = refreshWindow.take() && list.state.value !== 'fresh'
    void (stays ? loadCounts() : reload())
  })
  return { tab, tabs, list, select, reload }
}
