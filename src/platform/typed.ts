import { type Page, pageStack } from './pages'

type Field = HTMLInputElement | HTMLTextAreaElement
type Typed = [placeholder: string, value: string][]

const KEY = 'typed'
const FIELDS = 'textarea, input:not([type="password"], [type="file"], [type="checkbox"], [type="radio"])'
const TIME_TO_APPEAR = 10_000

const layerOf = (page: Page) => document.getElementById(`page-${page.id}`)
const fieldsOf = (page: Page) => [...(layerOf(page)?.querySelectorAll<Field>(FIELDS) ?? [])]
const placeOf = ({ pos, route }: Page) => `${pos} ${route}`

/** By its place in the history, since a page below is made anew only when somebody goes back to it. */
const left = new Map<string, Typed>(takeKept())

function takeKept(): [string, Typed][] {
  try {
    const kept = sessionStorage.getItem(KEY)
    sessionStorage.removeItem(KEY)
    return JSON.parse(kept ?? '[]')
  } catch {
    return [] // some browsers forbid storage
  }
}

/** Before the app is loaded anew: remembers what stands in the fields of all open pages. */
export function keepTyped(): void {
  for (const page of pageStack()) {
    left.set(
      placeOf(page),
      fieldsOf(page).map(({ placeholder, value }) => [placeholder, value]),
    )
  }
  try {
    sessionStorage.setItem(KEY, JSON.stringify([...left]))
  } catch {} // forbidden, or full: loading anew matters more
}

/** It isn't for whoever logs in next. */
export const forgetTyped = (): void => left.clear()

/** Writes it back as the page's fields appear, each once. */
export function restoreTyped(page: Page): void {
  const typed = left.get(placeOf(page))
  if (!typed?.length) return
  left.delete(placeOf(page))
  const restored = new Set<Field>()
  const restore = () => {
    for (const [index, field] of fieldsOf(page).entries()) {
      const [placeholder, value] = typed[index] ?? []
      if (restored.has(field) || placeholder !== field.placeholder || value === undefined) continue
      restored.add(field)
      if (field.value === value) continue
      field.value = value
      field.dispatchEvent(new Event('input', { bubbles: true }))
    }
  }
  const changes = new MutationObserver(restore)
  changes.observe(layerOf(page)!, { childList: true, subtree: true })
  setTimeout(() => changes.disconnect(), TIME_TO_APPEAR)
}
