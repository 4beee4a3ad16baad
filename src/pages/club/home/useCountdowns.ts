import { computed, type Ref, ref, watch } from 'vue'

/** Counts seconds to moments to come, all with one timer that runs only while somebody looks. */
export function useCountdowns(isSeen: Ref<boolean>) {
  const now = ref(Date.now())
  const look = () => {
    now.value = Date.now()
  }
  watch(
    isSeen,
    (seen, _, ended) => {
      if (!seen) return
      look()
      const timer = setInterval(look, 1000)
      ended(() => clearInterval(timer))
    },
    { immediate: true },
  )

  /** `reached` runs once when the moment has come, or when somebody looks again after it. */
  function countdown(reached: () => unknown) {
    const end = ref(0)
    const left = computed(() => Math.max(0, Math.ceil((end.value - now.value) / 1000)))
    watch(left, (seconds) => {
      if (seconds || !end.value) return
      end.value = 0
      void reached()
    })
    const start = (seconds: number) => {
      look()
      end.value = seconds > 0 ? now.value + seconds * 1000 : 0
    }
    return { left, start }
  }

  /** For two texts that share a place: flips between 0 and 1. */
  const turn = (pause: number) => computed(() => Math.floor(now.value / pause) % 2)
  return { countdown, turn }
}
