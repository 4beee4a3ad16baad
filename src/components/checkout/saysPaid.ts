import type { Id } from '@/api/endpoint'
import { personalNotes } from '@/services/personalNotes'
import { PAY_TIME } from './openOrders'

const notes = personalNotes('says_paid', PAY_TIME)

/** A buyer comes back from his bank and says that he has paid; the bank may tell the server later. */
export function keepSaysPaid(...ids: (Id | undefined)[]): void {
  for (const id of ids) if (id) notes.keep(String(id), {})
}

/** Stands before each question that would pay for such an order again, or cancel it; empty for all others. */
export const waitIfPaid = (...ids: (Id | undefined)[]): string =>
  ids.some((id) => id !== undefined && notes.find(String(id))) ? '若已付款，请稍候。' : ''
