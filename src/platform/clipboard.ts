let written = ''

/** Never makes the browser ask: without a permission given earlier it is the text that the app itself wrote last. */
export async function readClipboard(): Promise<string> {
  try {
    const { state } = await navigator.permissions.query({ name: 'clipboard-read' as PermissionName })
    return state === 'granted' ? await navigator.clipboard.readText() : written
  } catch {
    return written
  }
}

/** Shows nothing; fails when the browser refuses. */
export async function writeClipboard(text: string): Promise<void> {
  written = text
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    if (!copySelection(text)) throw new Error('The clipboard is closed')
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
