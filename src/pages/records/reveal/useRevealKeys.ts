import { computed, ref, shallowReactive } from 'vue'
import { rubbingOpenCardInfo } from '@/api/records'
import { useLater } from '@/composables/useLater'
import { loading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { type RevealKey, TURN } from './revealKey'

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
  const total = ref<number>()
  const centre = ref(0)
  const hasFailed = ref(false)
  const turnsAll = ref(false)
  const asked = new Set<number>()
  const later = useLater()

  async function loadPage(page: number): Promise<void> {
    if (asked.has(page)) return
    asked.add(page)
    hasFailed.value = false
    const close = page === 1 ? loading() : undefined
    try {
      const { data } = await rubbingOpenCardInfo({ ...query, page, limit: PAGE }, type)
      for (const [place, key] of (data.carmi_list ?? []).entries()) {
        const index = PAGE * (page - 1) + place
        keys.set(index, shallowReactive({ ...key, index, isTurning: false, isOpen: turnsAll.value }))
      }
      if (page === 1) total.value = Number(data.carmi_num) || 0
    } catch (error) {
      asked.delete(page) // only a failed page is asked for again
      hasFailed.value = true
      tellFailure(error)
    } finally {
      close?.()
    }
  }

  const at = (index: number) => {
    const count = total.value || 1
    return ((index % count) + count) % count
  }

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

  function turn(key: RevealKey) {
    if (key.isTurning || key.isOpen) return
    key.isTurning = true
    later(TURN.seen, () => {
      key.isOpen = true
    })
    later(TURN.over, () => {
      key.isTurning = false
    })
  }

  const load = () => loadPage(1).then(loadAround)
  void load()

  return {
    keys,
    /** Not known before the first page is there. */
    total,
    centre,
    hasFailed,
    /** Begins, or asks again for what failed. */
    load,
    move,
    at,
    turn,
    current: computed(() => keys.get(centre.value)),
    allOpen: computed(
      () =>
        turnsAll.value || (keys.size > 0 && keys.size === total.value && [...keys.values()].every((key) => key.isOpen)),
    ),
    /** Keys that arrive later arrive open. */
    turnAll() {
      turnsAll.value = true
      for (const key of keys.values()) turn(key)
    },
  }
}
