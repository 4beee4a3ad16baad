import { computed, shallowReactive, watch } from 'vue'
import { type Page, topPage } from './stack'

interface Overlay {
  close: () => void
  /** None: it lies over the whole app, whichever page is on top. */
  page?: Page
}

const overlays = shallowReactive<Overlay[]>([])
/** What back closes before it leaves the page: the topmost last. */
export const inSight = computed(() => [
  ...overlays.filter(({ page }) => page && page === topPage.value),
  ...overlays.filter(({ page }) => !page),
])

/** For what lies open over a page, or over the whole app: the phone's back closes it, until the returned step is called. */
export function closeByBack(close: () => void, page?: Page): () => void {
  const overlay = { close, page }
  overlays.push(overlay)
  return () => {
    const place = overlays.indexOf(overlay)
    if (place >= 0) overlays.splice(place, 1)
  }
}

/** Closes all but the lowest `left`. */
export const closeDownTo = (left: number) => {
  for (const { close } of inSight.value.slice(left).reverse()) close()
}

interface CloseWatcher {
  onclose: () => void
  destroy: () => void
}
const { CloseWatcher } = globalThis as { CloseWatcher?: new () => CloseWatcher }

/**
 * Newer browsers ask before they move, also for the escape key and for what opened without a tap, where they would pass
 * over its entry in the history. One watcher at a time: several made without a tap would all close by one press.
 */
let watcher: CloseWatcher | undefined
watch(inSight, ({ length }) => {
  watcher?.destroy()
  watcher = CloseWatcher && length ? new CloseWatcher() : undefined
  if (watcher) watcher.onclose = () => closeDownTo(inSight.value.length - 1)
})
