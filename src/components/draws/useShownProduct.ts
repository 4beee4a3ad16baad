import { computed, shallowRef } from 'vue'
import type { Envelope, Id } from '@/api/endpoint'
import { keepAddress, usePage } from '@/platform/pages'
import { sameId } from '@/utils/values'

/**
 * The product that a draw's page is about. Arrows lead to the one before and the next of the `list`, on the same page;
 * `changed` then drops what belongs to the old one and loads the new.
 */
export function useShownProduct(list: () => Promise<Envelope<{ product_id?: Id }[]>>, changed: () => void) {
  const page = usePage()
  const { query } = page
  const id = computed(() => query.product_id ?? '')
  const neighbours = shallowRef<Id[]>([])

  /** Asks about the product on show, and takes the answer while it still is. */
  async function load<T>(ask: (id: Id) => Promise<{ data: T }>, take: (data: T) => void): Promise<boolean> {
    const asked = id.value
    const reply = await ask(asked).catch(() => undefined)
    if (!reply || asked !== id.value) return false
    take(reply.data)
    return true
  }

  const loadNeighbours = () =>
    load(list, (rows) => {
      neighbours.value = rows.map(({ product_id = 0 }) => product_id)
    })

  function turn(by: 1 | -1) {
    const all = neighbours.value
    const at = all.findIndex((other) => sameId(other, id.value))
    if (at < 0 || all.length < 2) return
    query.product_id = String(all[(at + by + all.length) % all.length])
    keepAddress(page)
    changed()
  }

  return { id, load, loadNeighbours, turn, canTurn: computed(() => neighbours.value.length > 1) }
}
