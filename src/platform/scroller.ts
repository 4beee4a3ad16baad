/** The nearest area around a part of the page that scrolls. */
export function scrollerOf(part: Element): Element | null {
  let area = part.parentElement
  while (area && !/auto|scroll/.test(getComputedStyle(area).overflowY)) area = area.parentElement
  return area
}
