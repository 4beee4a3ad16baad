import type { Id } from '@/api/endpoint'
import { DAY, personalNotes } from '@/services/personalNotes'

type Mark = 'ordered' | 'paid'
const notes = personalNotes<{ mark: Mark }>('unseen_draws', 30 * DAY)

/**
 * Purchases of draws whose prizes were not shown yet. The server tells them once; if the app was closed meanwhile, or the
 * network failed, this is how it still knows that there was something to see.
 */
export const unseenDraws = {
  of: (product: Id) => notes.find(String(product))?.mark,
  mark: (product: Id, mark: Mark) => notes.keep(String(product), { mark }),
  clear: (product: Id) => notes.drop(String(product)),
}
