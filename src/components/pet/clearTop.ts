const STEP = 12 // px

/** Whether something stands still on its page: a list scrolls away from under a bubble, a bar and its buttons don't. */
function standsStill(thing: Element, page: Element): boolean {
  for (let part: Element | null = thing; part && part !== page; part = part.parentElement) {
    const { position, overflowY } = getComputedStyle(part)
    if (position === 'fixed' || position === 'sticky') return true
    if (/auto|scroll/.test(overflowY) && part.scrollHeight > part.clientHeight) return false
  }
  return thing.closest('button, a, input, textarea, [role="button"]') !== null
}

/** The place nearest to the wanted one where a bubble covers nothing that stands still. Lengths are in px. */
export function clearTop(bubble: HTMLElement, page: Element, wanted: number, left: number, lowest: number): number {
  const { width, height } = bubble.getBoundingClientRect()
  const frame = page.getBoundingClientRect()
  const isTaken = (y: number) =>
    [0.15, 0.5, 0.85].some((part) => {
      const found = document
        .elementsFromPoint(frame.left + left + width * part, frame.top + y)
        .find((thing) => page.contains(thing) && !bubble.contains(thing) && !thing.closest('[role="dialog"]'))
      return found !== undefined && standsStill(found, page)
    })
  const rows = Array.from({ length: Math.ceil((lowest + height) / STEP) + 1 }, (_, at) => at * STEP)
  const taken = rows.filter(isTaken)
  const tops = [wanted, ...rows.filter((top) => top <= lowest)]
  const free = tops.filter((top) => !taken.some((y) => y > top - STEP / 2 && y < top + height + STEP / 2))
  return free.sort((a, b) => Math.abs(a - wanted) - Math.abs(b - wanted))[0] ?? wanted
}
