import { onScopeDispose } from 'vue'
import { onHide, onShow } from '@/platform/pages'

/** Runs a task every `pause` ms while its page is in sight, the next only after the last has ended. */
export function usePoll(task: () => Promise<unknown> | undefined, pause: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(timer)
  function start() {
    stop()
    timer = setTimeout(async () => {
      const mine = timer
      await Promise.resolve(task()).catch(() => {})
      if (mine === timer) start()
    }, pause)
  }
  const end = () => {
    stop()
    timer = undefined
  }
  onShow(start)
  onHide(end)
  onScopeDispose(end)
}
