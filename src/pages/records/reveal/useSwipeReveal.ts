import { computed, ref, shallowRef } from 'vue'
import type { CardKey } from '@/api/breaks'
import { rubbingOpenCardInfo } from '@/api/records'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import type { RevealQuery } from './useRevealKeys'

const PAGE = 10
const AHEAD = 3 // cards left on the stack when the next page is asked for

/** A card on the stack; the one that covers them all has no key. */
export interface StackCard {
  id: string
  key?: CardKey
}

/** The keys of a paid order in a stack, the top card first. Each card that is thrown away shows the next. */
export function useSwipeReveal(order: RevealQuery, type: 0 | 1) {
  const stack = shallowRef<StackCard[]>([])
  const total = ref(0)
  const seen = ref(0)
  const hasFailed = ref(false)
  let page = 0
  let isLoading = false

  async function fetch(wanted: number): Promise<StackCard[]> {
    const { data } = await rubbingOpenCardInfo({ ...order, page: wanted, limit: PAGE }, type)
    if (wanted === 1) total.value = Number(data.carmi_num) || 0
    return (data.carmi_list ?? []).map((key, place) => ({ id: `${wanted}-${place}`, key }))
  }

  async function start() {
    hasFailed.value = false
    try {
      const cards = await whileLoading(() => fetch(1))
      page = 1
      seen.value = 0
      stack.value = cards.length ? [{ id: 'cover' }, ...cards] : []
    } catch (error) {
      hasFailed.value = true
      tellFailure(error)
    }
  }

  /** A page that failed is asked for again at the next throw. */
  async function loadMore() {
    if (isLoading || page * PAGE >= total.value) return
    isLoading = true
    try {
      const cards = await fetch(page + 1)
      page++
      if (seen.value < total.value) stack.value = [...stack.value, ...cards.reverse()]
    } catch (error) {
      tellFailure(error)
    } finally {
      isLoading = false
    }
  }

  function next() {
    if (seen.value === total.value) return
    stack.value = stack.value.slice(1)
    seen.value = Math.min(total.value, seen.value + 1)
    if (stack.value.length <= AHEAD) void loadMore()
  }

  /** To the last key of the order. */
  async function openAll() {
    try {
      const cards = await whileLoading(() => fetch(Math.max(1, Math.ceil(total.value / PAGE))))
      if (!cards.length) return
      seen.value = total.value
      stack.value = cards.reverse()
    } catch (error) {
      tellFailure(error)
    }
  }

  void start()
  return {
    stack,
    total,
    seen,
    hasFailed,
    isOver: computed(() => total.value > 0 && seen.value === total.value),
    current: computed(() => stack.value[0]?.key),
    start,
    next,
    openAll,
    loadMore,
  }
}
