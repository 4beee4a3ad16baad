interface Box {
  top: number
  left: number
  width: number
  height: number
}

const STEP = 16 // px
const NEAR = 130 // px that it steps aside for a button
const FAR = 2 * NEAR // px for a picture, where it covers no words
const TOUCH = 6 // px that it may lie on one
const TITLES = 'h1, h2, h3, .ellipsis-2'
const FIGURES = '.price, .number'
const BUTTONS = 'button, a, input, textarea, [role="button"]'

/** Whether something stands still on its page: a list scrolls away from under a bubble, a bar and its buttons don't. */
function standsStill(thing: Element, page: Element): boolean {
  for (let part: Element | null = thing; part && part !== page; part = part.parentElement) {
    const { position, overflowY } = getComputedStyle(part)
    if (position === 'fixed' || position === 'sticky') return true
    if (/auto|scroll/.test(overflowY) && part.scrollHeight > part.clientHeight) return false
  }
  return thing.closest(BUTTONS) !== null
}

/**
 * The place nearest to the wanted one where a bubble covers nothing that stands still and, if there is one close by, no button
 * of a list either, and best of all none of its titles, or figures. The bubble's box and `lowest` are in px of the page.
 */
export function clearTop(
  bubble: HTMLElement,
  page: Element,
  { top, left, width, height }: Box,
  lowest: number,
): { top: number; isFree: boolean } {
  const frame = page.getBoundingClientRect()
  const isOther = (thing: Element) => !bubble.contains(thing) && !thing.closest('[role="dialog"]')
  const isBar = (y: number) =>
    [0.2, 0.8].some((part) => {
      const found = document
        .elementsFromPoint(frame.left + left + width * part, frame.top + y)
        .find((thing) => page.contains(thing) && isOther(thing))
      return found !== undefined && standsStill(found, page)
    })
  const beneath = (selector: string, touch: number) =>
    [...page.querySelectorAll(selector)].filter(isOther).flatMap((thing) => {
      const box = thing.getBoundingClientRect()
      const isBeneath = box.height && box.right > frame.left + left && box.left < frame.left + left + width
      const isLarge = selector === BUTTONS && (box.width >= 2 * width || box.height >= 1.5 * height) // tapped beside it
      return isBeneath && !isLarge ? [{ from: box.top - frame.top + touch, to: box.bottom - frame.top - touch }] : []
    })
  const [buttons, titles, figures] = [beneath(BUTTONS, TOUCH), beneath(TITLES, 0), beneath(FIGURES, 0)]
  const rows = Array.from({ length: Math.ceil((lowest + height) / STEP) + 1 }, (_, at) => at * STEP)
  const bars = rows.filter(isBar)
  const tops = [top, ...Array.from({ length: Math.floor(lowest / 4) + 1 }, (_, at) => at * 4)]
    .filter((place) => !bars.some((y) => y > place - STEP && y < place + height + STEP))
    .sort((a, b) => Math.abs(a - top) - Math.abs(b - top))
  const clearOf = (reach: number, ...things: typeof titles) =>
    tops.find(
      (place) => Math.abs(place - top) < reach && !things.some(({ from, to }) => from < place + height && to > place),
    )
  const free =
    clearOf(FAR, ...buttons, ...titles, ...figures) ?? clearOf(NEAR, ...buttons, ...titles) ?? clearOf(NEAR, ...buttons)
  return { top: free ?? tops[0] ?? top, isFree: free !== undefined }
}
