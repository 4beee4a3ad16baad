import { onScopeDispose } from 'vue'

/** Steps that follow a moment later, unless their page has closed by then. */
export function useLater() {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))
  return (pause: number, step: () => unknown) => void timers.add(setTimeout(step, pause))
}
