import { onScopeDispose, ref } from 'vue'

/**
 * Counts whole seconds down to 0. It reckons from the deadline, since phones slow the timers of hidden pages.
 * `ended` runs once, `grace` seconds after 0 was reached.
 */
export function useCountdown(ended?: () => void, grace = 0) {
  const left = ref(0)
  let deadline = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function tick() {
    const rest = deadline - Date.now()
    const seconds = Math.ceil(rest / 1000)
    left.value = Math.max(0, seconds)
    if (rest <= -grace * 1000) ended?.()
    else timer = setTimeout(tick, rest - (seconds - 1) * 1000) // when the next second begins
  }

  function stop() {
    clearTimeout(timer)
  }

  /** A time that is missing or over is 0. */
  function start(time: number) {
    stop()
    const seconds = Math.max(0, time || 0)
    deadline = Date.now() + seconds * 1000
    left.value = Math.ceil(seconds)
    timer = setTimeout(tick, Math.min(1000, seconds * 1000))
  }

  onScopeDispose(stop)
  return { left, start, stop }
}
