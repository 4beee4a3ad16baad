import { ref } from 'vue'

/** For buttons that send something: while the task runs, further taps do nothing. */
export function useOnce<A extends unknown[]>(task: (...args: A) => Promise<unknown>) {
  const busy = ref(false)
  async function run(...args: A): Promise<void> {
    if (busy.value) return
    busy.value = true
    try {
      await task(...args)
    } finally {
      busy.value = false
    }
  }
  return { busy, run }
}
