/*
 * Loads the keys of a purchase and lays them out as a stack with a cover on top, which `next`
 * takes off one by one. Loading starts at once, and `load` can be called again after a failure.
 */
import { computed, ref, shallowRef } from 'vue'
import type { CardKey } from '@/api/breaks'
import type { Id } from '@/api/endpoint'
import { getRubbingCardInfo } from '@/api/records'
import { whileLoading } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'

/**
 * The cover is the card without a key, so `current` is undefined while it lies on top.
 */
interface StackCard {
  id: string
  key?: CardKey
}

/** The keys of a purchase under a cover, the first one next. The last one stays. */
export function useKeyStack(purchase: { id: Id; num: Id; group_id: Id }) {
  const cards = shallowRef<StackCard[]>([])
  const total = ref(0)
  const seen = ref(0)
  const hasFailed = ref(false)

  async function load() {
    hasFailed.value = false
    try {
      const { data } = await whileLoading(() => getRubbingCardInfo(purchase))
      const keys = (data.carmi_list ?? []).map((key, place): StackCard => ({ id: String(place), key }))
      // A count that is missing, 0 or no number gives way to the number of keys received.
      total.value = Number(data.carmi_num) || keys.length
      seen.value = 0
      cards.value = [{ id: 'cover' }, ...keys]
    } catch (error) {
      hasFailed.value = true
      tellFailure(error)
    }
  }
  void load()

  return {
    cards,
    total,
    seen,
    hasFailed,
    current: computed(() => cards.value[0]?.key),
    load,
    mayThrow: () => cards.value.length > 1,
    next() {
      // With three keys there are four cards: three steps bring `seen` to 3, and a fourth changes
      // nothing.
      if (cards.value.length < 2) return
      cards.value = cards.value.slice(1)
      seen.value++
    },
  }
}
