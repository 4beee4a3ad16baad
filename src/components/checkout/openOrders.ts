import type { Id } from '@/api/endpoint'
import type { Query } from '@/platform/address'
import type { PageName } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'

/** A purchase whose end isn't known yet. */
export interface OpenOrder {
  /** What is bought, such as the cart's id. */
  purchase: string
  /** Missing while the server has not answered its creation. */
  order_id?: Id
  /** Where its buyer finds it. */
  records: PageName
  recordsQuery?: Query
  /** What the page wants to know again after a reload. */
  note?: unknown
  time: number
}

const OPEN_ORDERS = 'open_orders'
const DAY = 86_400_000

/** They outlive a reload, so that a payment under way is found again and nothing is ordered a second time. */
export const openOrders = {
  all(): OpenOrder[] {
    const kept = getStorage(OPEN_ORDERS)
    return Array.isArray(kept) ? kept.filter((order: OpenOrder) => order?.time > Date.now() - DAY) : []
  },
  find: (purchase?: string) => openOrders.all().find((order) => order.purchase === purchase),
  /** Whose creation was never answered: it may have been booked. */
  unanswered: () => openOrders.all().find(({ order_id }) => order_id === undefined),
  keep(order: OpenOrder) {
    setStorage(OPEN_ORDERS, [...openOrders.all().filter(({ purchase }) => purchase !== order.purchase), order])
  },
  drop(purchase?: string) {
    const others = openOrders.all().filter((order) => order.purchase !== purchase)
    setStorage(OPEN_ORDERS, others.length ? others : undefined)
  },
}
