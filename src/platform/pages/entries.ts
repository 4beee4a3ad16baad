import { parsePageUrl } from '../address'

/**
 * The browser's history: an entry for each page, and above it one for each sheet or dialog that back closes. Pages know
 * their entry by its place.
 */
interface Entry {
  pos: number
  /** How many sheets lie over the page, up to this entry. */
  over?: number
  /** The pages up to this one, by their places: a reload forgets all but the last. */
  trail?: string[]
}
const entry = (): Entry => history.state ?? { pos: 0 }
export const here = () => entry().pos
export const over = () => entry().over ?? 0
export const placeOfPage = () => here() - over()
/** Where the nearest page of that route lies below; negative for nowhere. */
export const placeBelow = (route: string) =>
  (entry().trail ?? []).findLastIndex((below, place) => below === route && place < placeOfPage())

/** For each entry that this run has made, the place of its page's own. */
export const written: number[] = []
export function write(how: 'pushState' | 'replaceState', url: string, pos: number, over = 0) {
  const trail = (entry().trail ?? []).slice(0, pos - over)
  trail[pos - over] = parsePageUrl(url).route
  history[how]({ pos, over, trail } satisfies Entry, '', url)
  if (how === 'pushState') written.length = pos
  else if (!over) written.fill(-1, pos) // what lay above was another page's
  written[pos] = pos - over
}

/** Browsers forget the first entries when there are more than some 50. */
export const oldest = () => Math.max(0, Math.max(written.length, here() + 1) - history.length)

/** Pages in frames have entries of their own among the app's: newer browsers can pass over them. */
function go(entries: number) {
  const { navigation } = globalThis as { navigation?: Navigation }
  const goal = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + entries]
  if (!goal) return history.go(entries)
  navigation!.traverseTo(goal.key).committed?.catch(() => {}) // a later move has taken its place
}

const LONGEST_TRAVEL = 2000 // a busy phone takes its time, and going on too early would show the wrong page
let arrive: (() => void) | undefined

export async function travelTo(pos: number): Promise<void> {
  const entries = Math.max(pos, oldest()) - here()
  if (!entries) return // history.go(0) would reload
  await new Promise<void>((done) => {
    arrive = done
    go(entries)
    setTimeout(done, LONGEST_TRAVEL)
  })
  arrive = undefined
}

/** Whether the browser has moved because the app travels, and not by itself. */
export function hasArrived(): boolean {
  arrive?.()
  return arrive !== undefined
}
