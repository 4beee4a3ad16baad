import { onScopeDispose } from 'vue'

/** Steps that follow after a pause, unless their component has gone by then. */
export function useLater() {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))
  return (pause: number, step: () => unknown) => void timers.add(setTimeout(step, pause))
}
