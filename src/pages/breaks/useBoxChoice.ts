import { computed, ref, watch } from 'vue'
import { toast } from '@/platform/dialogs'

export type BoxState = 'sold' | 'held' | 'free'

export interface Boxes {
  total: number
  sold?: number[]
  held?: number[]
}

/** The state of every box, in the order of their numbers from 1; what is both sold and held is sold. */
export function boxStates({ total, sold = [], held = [] }: Boxes): BoxState[] {
  const [gone, kept] = [new Set(sold.map(Number)), new Set(held.map(Number))]
  return Array.from({ length: total }, (_, index) =>
    gone.has(index + 1) ? 'sold' : kept.has(index + 1) ? 'held' : 'free',
  )
}

/** Numbered boxes of which the buyer takes some, in the order of the taps. A box that others got leaves the choice. */
export function useBoxChoice(boxes: () => Boxes) {
  const states = computed(() => boxStates(boxes()))
  const free = computed(() => states.value.flatMap((state, index) => (state === 'free' ? [index + 1] : [])))
  const chosen = ref<number[]>([])
  const pool = computed(() => free.value.filter((box) => !chosen.value.includes(box)))

  watch(free, (now) => {
    const kept = chosen.value.filter((box) => now.includes(box))
    if (kept.length === chosen.value.length) return
    chosen.value = kept
    void toast('选中的盒子已被抢走，请重新选择')
  })

  const clear = () => {
    chosen.value = []
  }
  return {
    states,
    chosen,
    /** What could be chosen yet. */
    pool,
    isAllSelected: computed(() => free.value.length > 0 && !pool.value.length),
    clear,
    toggle(box: number) {
      if (chosen.value.includes(box)) chosen.value = chosen.value.filter((one) => one !== box)
      else if (states.value[box - 1] === 'free') chosen.value.push(box)
    },
    addRandom() {
      const box = pool.value[Math.floor(Math.random() * pool.value.length)]
      if (box) chosen.value.push(box)
    },
    takeAll() {
      chosen.value = [...free.value]
    },
  }
}
