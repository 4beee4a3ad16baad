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

/**
 * Shows nothing; fails when the browser refuses. A text that the server still has to send is given as its promise, at once:
 * iPhones copy nothing that comes after the tap.
 */
export async function writeClipboard(words: string | Promise<string>): Promise<void> {
  const isCopied = typeof words !== 'string' && (await copyPromised(words))
  const text = await words
  if (!isCopied) {
    try {
      await navigator.clipboard.writeText(text)
    } catch {
      if (!copySelection(text)) throw new Error('The clipboard is closed')
    }
  }
  setStorage(WRITTEN, text)
}

/** False where the browser takes no promises. */
async function copyPromised(words: Promise<string>): Promise<boolean> {
  const blob = words.then((text) => new Blob([text], { type: 'text/plain' }))
  blob.catch(() => {}) // the caller hears of it from the words themselves
  try {
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': blob })])
    return true
  } catch {
    return false
  }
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
