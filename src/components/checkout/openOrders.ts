import { reactive, ref } from 'vue'
import type { Id } from '@/api/endpoint'
import type { Query } from '@/platform/address'
import type { PageName } from '@/platform/pages'
import { personalNotes } from '@/services/personalNotes'
import { MINUTE } from '@/utils/time'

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
}

/** No order waits longer for its payment, in ms. */
export const PAY_TIME = 15 * MINUTE

/** Buyers whose payment was sent, by whatever page, and has no answer yet. */
export const underWay = reactive(new Set<number | null>())

/** The buyer has looked for an order without an answer, and the server may still be at work on it. */
export const lateOrder = personalNotes<OpenOrder>('late_order', MINUTE)

const notes = personalNotes<OpenOrder>('open_orders')
const kept = ref(0)

/** They outlive a reload, so that a payment under way is found again and nothing is ordered a second time. */
export const openOrders = {
  all: notes.all,
  find: (purchase = '') => notes.find(purchase),
  /** Whose creation was never answered: it may have been booked. */
  unanswered: () => notes.all().find(({ order_id }) => order_id === undefined),
  keep(order: OpenOrder) {
    kept.value++
    return notes.keep(order.purchase, order)
  },
  /** Grows with each order that is kept, for pages that show them. */
  kept,
  drop: (purchase = '') => notes.drop(purchase),
}
