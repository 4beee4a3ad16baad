import { getCurrentScope, onScopeDispose } from 'vue'

type Listener = (payload: never) => void
const listeners = new Map<string, Set<Listener>>()

/** Tells every screen that listens to `name`. One listener's failure doesn't keep the news from the others. */
export function emitEvent(name: string, payload?: unknown): void {
  for (const listener of [...(listeners.get(name) ?? [])]) {
    try {
      listener(payload as never)
    } catch (error) {
      console.error(`event ${name}:`, error)
    }
  }
}

/** Listens until `stop` is called; inside a component also no longer than that component lives. */
export function onEvent<T = void>(name: string, listener: (payload: T) => void): () => void {
  const set = listeners.get(name) ?? new Set<Listener>()
  listeners.set(name, set.add(listener))
  const stop = () => void set.delete(listener)
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}
