import { getCurrentScope, onScopeDispose } from 'vue'

export type NetworkType = 'none' | 'wifi' | '2g' | '3g' | '4g' | '5g'

interface Connection extends EventTarget {
  type?: string
  effectiveType?: string
}
const connection = (): Connection | undefined => (navigator as { connection?: Connection }).connection

/** Many browsers tell only whether there is a network; that counts as "wifi". */
export function networkType(): NetworkType {
  if (!navigator.onLine) return 'none'
  const { type, effectiveType = '4g' } = connection() ?? {}
  return type === 'cellular' ? (effectiveType.replace('slow-', '') as NetworkType) : 'wifi'
}

/** Tells each change until `stop` is called; inside a component no longer than that component lives. */
export function onNetworkChange(listener: (type: NetworkType) => void): () => void {
  let last = networkType()
  const changed = () => {
    const now = networkType()
    if (now === last) return // going offline fires several events
    last = now
    listener(now)
  }
  const ended = new AbortController()
  const { signal } = ended
  addEventListener('online', changed, { signal })
  addEventListener('offline', changed, { signal })
  connection()?.addEventListener('change', changed, { signal })
  const stop = () => ended.abort()
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** Waits for a network. */
export const online = () =>
  new Promise<void>((done) => {
    const stop = onNetworkChange((type) => {
      if (type === 'none') return
      stop()
      done()
    })
  })
