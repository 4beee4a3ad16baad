import type { Id } from '@/api/endpoint'
import { getStorage, setStorage } from '@/platform/storage'

const UNSEEN = 'unseen_draws'
type Mark = 'ordered' | 'paid'

/**
 * Purchases of draws whose prizes were not shown yet. The server tells them once; if the app was closed meanwhile, or the
 * network failed, this is how it still knows that there was something to see.
 */
const all = () => getStorage<Record<string, Mark>>(UNSEEN) ?? {}
export const unseenDraws = {
  of: (product: Id): Mark | undefined => all()[product],
  mark: (product: Id, mark: Mark) => setStorage(UNSEEN, { ...all(), [product]: mark }),
  clear(product: Id) {
    const { [product]: _, ...others } = all()
    setStorage(UNSEEN, Object.keys(others).length ? others : undefined)
  },
}
