import { expect, test, vi } from 'vitest'
import { readClipboard, writeClipboard } from '@/platform/clipboard'

test.each([
  ['granted', 'from another app'],
  ['prompt', 'own text'],
  ['denied', 'own text'],
])('with the permission "%s" the clipboard reads "%s"', async (state, text) => {
  const readText = vi.fn(async () => 'from another app')
  const clipboard = { readText, writeText: async () => {} }
  vi.stubGlobal('navigator', { clipboard, permissions: { query: async () => ({ state }) } })
  await writeClipboard('own text')
  expect(await readClipboard()).toBe(text)
  expect(readText).toHaveBeenCalledTimes(state === 'granted' ? 1 : 0)
})

test('a copy that the browser refuses is no success', async () => {
  vi.stubGlobal('navigator', {})
  await expect(writeClipboard('text')).rejects.toThrow()
  document.execCommand = () => true
  await expect(writeClipboard('text')).resolves.toBeUndefined()
})
