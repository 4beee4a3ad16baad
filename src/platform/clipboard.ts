import { getStorage, setStorage } from './storage'

/** The text that the app wrote last, also in an earlier run. */
const WRITTEN = 'clipboard_written'

/**
 * What was copied elsewhere: empty for what the app itself wrote, and without a permission given earlier, since it never
 * makes the browser ask.
 */
export async function readClipboard(): Promise<string> {
  try {
    const { state } = await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })
    const text = state === 'granted' ? await navigator.clipboard.readText() : ''
    return text === getStorage(WRITTEN) ? '' : text
  } catch {
    return ''
  }
}

/** Shows nothing; fails when the browser refuses. */
export async function writeClipboard(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    if (!copySelection(text)) throw new Error('The clipboard is closed')
  }
  setStorage(WRITTEN, text)
}

/** For pages without a secure address and for old browsers. */
function copySelection(text: string): boolean {
  const focused = document.activeElement
  const field = document.createElement('textarea')
  field.value = text
  field.readOnly = true // keeps the keyboard down
  field.style.position = 'fixed'
  field.style.opacity = '0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand?.('copy') ?? false
  field.remove()
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
  return copied
}
