import type { OrderPayResult } from '@/api/checkout'
import type { Envelope, Id } from '@/api/endpoint'
import type { Answer } from '@/api/request'
import type { Query } from '@/platform/address'
import type { openPage, PageName } from '@/platform/pages'
import type { Asking } from './asking'
import type { OpenOrder } from './openOrders'

/** What a page tells its checkout. */
export interface CheckoutSettings<Note> {
  /** Where the buyer finds his orders. */
  records: PageName
  /** What that page is opened with, after a payment by this channel. */
  recordsQuery?: (channel: string) => Query
  /** Where he sees whether he has bought, when an order got no answer; by itself his `records`. */
  tells?: Pick<OpenOrder, 'records' | 'recordsQuery'>
  /** What is bought, such as the cart's id: an open order of it is found again after a reload. */
  purchase?: string
  /** Both with the endpoint's `answer`, which tells a refusal from no word at all. */
  create?: (channel: string) => Promise<Answer<OrderPayResult>>
  /** An order that exists already. */
  order?: () => Id | undefined
  repay?: (order_id: Id, channel: string) => Promise<Answer<OrderPayResult>>
  cancel?: (order_id: Id) => Promise<unknown>
  asks?: Asking
  /** Kept with the order, for `paid` after a reload. */
  note?: () => Note
  /** `open` leads the buyer on: in this page's place, or on top of what he is looking at if he has left it meanwhile. */
  paid: (order: PaidOrder<Note>, open: Open) => unknown
  /** The server knows of no payment; it may still arrive. */
  unpaid?: (order: PaidOrder<Note>, open: Open) => unknown
  /**
   * The buyer goes to his records for an order that got no answer. They take this page's place, or, with this, open on top
   * of it: for pages that sell on, where only the purchase ends.
   */
  lost?: () => unknown
  /** The time to pay is over, or the buyer has cancelled. */
  closed?: (why: Closing) => unknown
  /**
   * Deals with a refusal for which there is no known way on; false leaves the buyer with the message alone, "again" sends
   * the order once more, for a buyer who has agreed to a change.
   */
  refused?: (reply: Envelope, channel: string) => boolean | Promise<boolean | 'again'>
}

export type Closing = 'expired' | 'cancelled'

export interface PaidOrder<Note> {
  order_id: Id
  /** Undefined when the order was found again. */
  channel?: string
  note?: Note
}

export type Open = typeof openPage

/**
 * `choosing`: nothing is ordered. `outside`: the buyer is at a payment channel. `waiting`: there is an unpaid order, to be
 * paid or cancelled. `unsure`: there is an order, and nobody has told yet what became of it.
 */
export type CheckoutState = 'choosing' | 'outside' | 'asking' | 'waiting' | 'unsure' | 'paid'
