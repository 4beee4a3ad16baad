import { computed, ref, shallowReactive } from 'vue'
import { rubbingOpenCardInfo } from '@/api/chicken'
import { loading, toast } from '@/platform/dialogs'
import { failureText } from '@/utils/values'
import type { RevealKey } from './revealKey'

export interface RevealQuery {
  product_id: string
  num: string
  pay_type: string
  order_id: string
}

const PAGE = 10
const AHEAD = 3 // keys on either side of the centre that are fetched before they come into sight

/** The keys of one paid order, page by page around the card in the centre. Each page is asked for once. */
export function useRevealKeys(query: RevealQuery, type: 0 | 1) {
  const keys = shallowReactive(new Map<number, RevealKey>())
  const total = ref(0)
  const centre = ref(0)
  const isLoaded = ref(false)
  const allOpen = ref(false)
  const asked = new Set<number>()

  async function loadPage(page: number): Promise<void> {
    if (asked.has(page)) return
    asked.add(page)
    const close = page === 1 ? loading() : undefined
    try {
      const { data } = await rubbingOpenCardInfo({ ...query, page, limit: PAGE }, type)
      if (page === 1) total.value = Number(data.carmi_num) || 0
      for (const [place, key] of (data.carmi_list ?? []).entries()) {
        const index = PAGE * (page - 1) + place
        keys.set(index, shallowReactive({ ...key, index, isOpen: allOpen.value }))
      }
      isLoaded.value = true
    } catch (error) {
      asked.delete(page) // only a failed page is asked for again
      void toast(failureText(error))
    } finally {
      close?.()
    }
  }

  const at = (index: number) => ((index % total.value) + total.value) % total.value

  function loadAround() {
    if (!total.value) return
    for (let index = centre.value - AHEAD; index <= centre.value + AHEAD; index++) {
      void loadPage(Math.floor(at(index) / PAGE) + 1)
    }
  }

  function move(steps: number) {
    centre.value = at(centre.value + steps)
    loadAround()
  }

  const start = () => loadPage(1).then(loadAround)
  void start()

  return {
    keys,
    total,
    centre,
    isLoaded,
    start,
    move,
    at,
    current: computed(() => keys.get(centre.value)),
    allOpen: computed(
      () =>
        allOpen.value || (keys.size > 0 && keys.size === total.value && [...keys.values()].every((key) => key.isOpen)),
    ),
    /** Keys that arrive later arrive open. */
    openAll() {
      allOpen.value = true
      for (const key of keys.values()) key.isOpen = true
    },
  }
}
