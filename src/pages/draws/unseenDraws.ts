import type { DrawResult } from '@/api/draws'
import type { Id } from '@/api/endpoint'
import { DAY, personalNotes } from '@/services/personalNotes'

type Mark = 'ordered' | 'paid'
const notes = personalNotes<{ mark: Mark; won?: DrawResult[] }>('unseen_draws', 30 * DAY)

/** What the server has told of them. */
const wonOf = (product: Id) => notes.find(String(product))?.won ?? []

/**
 * Purchases of draws whose prizes were not shown yet. The server tells them once; if the page was left or the app closed
 * meanwhile, or the network failed, this is how it still knows what there was to see.
 */
export const unseenDraws = {
  of: (product: Id) => notes.find(String(product))?.mark,
  won: wonOf,
  mark: (product: Id, mark: Mark, won = wonOf(product)) => notes.keep(String(product), { mark, won }),
  /** Prizes that came after their buyer had logged out: they wait for him. */
  leave(product: Id, fresh: DrawResult[], buyer: number) {
    const { won = [] } = notes.find(String(product), buyer) ?? {}
    if (fresh.length) notes.keep(String(product), { mark: 'paid', won: [...won, ...fresh] }, buyer)
  },
  clear: (product: Id) => notes.drop(String(product)),
}
