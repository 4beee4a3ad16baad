import { getCurrentScope, onScopeDispose } from 'vue'

type Listener = (payload: never) => void
const listeners = new Map<string, Set<Listener>>()
/** The latest news of each name that nobody has heard. */
const unheard = new Map<string, unknown>()

/** Tells every screen that listens to `name`. One listener's failure doesn't keep the news from the others. */
export function emitEvent(name: string, payload?: unknown): void {
  const audience = [...(listeners.get(name) ?? [])]
  if (!audience.length) unheard.set(name, payload)
  for (const listener of audience) {
    try {
      listener(payload as never)
    } catch (error) {
      console.error(`event ${name}:`, error)
    }
  }
}

/**
 * Listens until `stop` is called; inside a component also no longer than that component lives. A screen that others send
 * to, and open only then, is told at once of what came `before` it.
 */
export function onEvent<T = void>(
  name: string,
  listener: (payload: T) => void,
  since: 'now' | 'before' = 'now',
): () => void {
  const set = listeners.get(name) ?? new Set<Listener>()
  listeners.set(name, set.add(listener))
  const stop = () => void set.delete(listener)
  if (getCurrentScope()) onScopeDispose(stop)
  if (since === 'before' && unheard.has(name)) {
    listener(unheard.get(name) as T)
    unheard.delete(name)
  }
  return stop
}
