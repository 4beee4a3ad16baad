import { onScopeDispose } from 'vue'

/** Steps of a show, each after its pause. They end with the component. */
export function useLater() {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))
  return (pause: number, step: () => void) => void timers.add(setTimeout(step, pause))
}
