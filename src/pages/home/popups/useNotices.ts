import { reactive, ref, shallowRef } from 'vue'
import { useLater } from '@/composables/useLater'
import { cache } from '@/platform/cache'
import { parseJson } from '@/utils/values'

interface Queue<T> {
  /** Where the latest of them are kept. */
  key: string
  idOf: (notice: T) => unknown
  /** Until the next one. */
  pause: number
  shown?: (notice: T) => void
}

/**
 * Notices of one kind that wait for their user, shown one after another. The server may send one again before it has heard
 * that it was seen: while the home tab lives, each is shown once.
 */
export function useNotices<T>({ key, idOf, pause, shown }: Queue<T>, report: (isDone: boolean) => void) {
  const notice = shallowRef<T>()
  const open = ref(false)
  const known = new Set<string>()
  const later = useLater()

  /** True while there is one to see. */
  function next(): boolean {
    if (notice.value) return true
    const kept = parseJson<T[]>(cache.get(key))
    const [first, ...rest] = (Array.isArray(kept) ? kept : []).filter((one) => !known.has(String(idOf(one))))
    cache.set(key, rest)
    if (!first) return false
    known.add(String(idOf(first)))
    notice.value = first
    open.value = true
    report(false)
    shown?.(first)
    return true
  }

  function close() {
    open.value = false
    later(pause, () => {
      notice.value = undefined
      if (!next()) report(true)
    })
  }
  return reactive({ notice, open, next, close })
}
