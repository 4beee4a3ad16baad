/*
 * Queues names and shows them one at a time, 2.4 seconds apart. greet starts the timer if none
 * runs; next stops it when it finds the queue empty, which also takes the last greeting away.
 */
import { onScopeDispose, ref } from 'vue'
import { shortName } from '../wording'

const PACE = 2400
const MOST = 20

/** Greets those who come in, one after another. */
export function useJoinBanner() {
  const greeted = ref<{ id: number; name: string }>()
  let names: string[] = []
  let timer: ReturnType<typeof setInterval> | undefined
  let lastId = 0

  function next() {
    const [name, ...rest] = names
    names = rest
    greeted.value = name === undefined ? undefined : { id: ++lastId, name: shortName(name) }
    if (name !== undefined) return
    clearInterval(timer)
    timer = undefined
  }

  onScopeDispose(() => clearInterval(timer))
  return {
    greeted,
    greet(name: string) {
      // In a rush the oldest waiting names are dropped.
      names = [...names, name].slice(-MOST)
      timer ??= setInterval(next, PACE)
    },
  }
}
