/*
 * Tries reading, writing and the taking of codes against a fake navigator whose text lives in the
 * shared variable `copied`. Writing through the app changes it, while a test that assigns it
 * directly plays another app. Tests therefore call phone() first, then set `copied`, then look at
 * what the services return and what is left in it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { readClipboard, writeClipboard } from '@/platform/clipboard'
import { productOfPassphrase, takeClipboardCode } from '@/services/clipboardCodes'
import { globalData } from '@/store/global'

/**
 * vi.mock is moved above the imports, so the function its factory uses has to be hoisted along
 * with it.
 */
const analyzesPassphrase = vi.hoisted(() => vi.fn())
vi.mock('@/api/breaks', () => ({ analyzesPassphrase }))

let copied = ''
function phone(state: string) {
  const clipboard = {
    readText: vi.fn(async () => copied),
    writeText: async (text: string) => {
      copied = text
    },
  }
  vi.stubGlobal('navigator', { clipboard, permissions: { query: async () => ({ state }) } })
  return clipboard
}
beforeEach(() => localStorage.clear())

test.each([
  ['granted', 'from another app'],
  ['prompt', ''],
  ['denied', ''],
])('with the permission "%s" the clipboard reads "%s"', async (state, text) => {
  const { readText } = phone(state)
  await writeClipboard('own text')
  // The app's own text reads as empty even where reading is granted.
  expect(await readClipboard()).toBe('')
  copied = 'from another app'
  expect(await readClipboard()).toBe(text)
  // Without a granted permission readText isn't touched at all. With it both reads reach the
  // browser, the one of the app's own text included.
  expect(readText).toHaveBeenCalledTimes(state === 'granted' ? 2 : 0)
})

const COUPON = 'YHQ1234567890123'

test.each([
  ['a code that was copied elsewhere', COUPON, { code: 'coupon', text: COUPON }],
  ['a passphrase', '「盒」#5# 打开', { code: 'passphrase', text: '「盒」#5# 打开' }],
  ['any other text', '13800000000', undefined],
])('%s', async (_, text, taken) => {
  globalData.JTFXKLM = '打开'
  phone('granted')
  copied = text
  // Two looks at the same moment share one clipboard, yet just the first may get the code.
  expect(await Promise.all([takeClipboardCode(), takeClipboardCode()])).toEqual([taken, undefined])
  // A code that was taken is overwritten with a single space, and other text stays as it was.
  expect(copied).toBe(taken ? ' ' : text)
})

test.each([
  ['got lost is asked again at the next look', { errMsg: 'request:fail' }, { code: 'passphrase', text: '#5# 打开' }],
  ['was refused is not', '口令已失效', undefined],
])('a passphrase that %s', async (_, failure, next) => {
  globalData.JTFXKLM = '打开'
  phone('granted')
  copied = '#5# 打开'
  const { text } = (await takeClipboardCode())!
  analyzesPassphrase.mockRejectedValueOnce(failure)
  expect(await productOfPassphrase(text)).toBeUndefined()
  copied = 'copied since'
  // After a lost request the passphrase comes from memory, as the clipboard already holds
  // something else. It is handed out once more, then no longer.
  expect([await takeClipboardCode(), await takeClipboardCode()]).toEqual([next, undefined])
  expect(copied).toBe('copied since')
})

test('what the app has written itself stays', async () => {
  phone('granted')
  await writeClipboard(COUPON)
  expect(await takeClipboardCode()).toBeUndefined()
  expect(copied).toBe(COUPON)
})

test('a copy that the browser refuses is no success', async () => {
  // With no clipboard in the navigator, success hangs on what execCommand reports.
  vi.stubGlobal('navigator', {})
  await expect(writeClipboard('text')).rejects.toThrow()
  document.execCommand = () => true
  await expect(writeClipboard('text')).resolves.toBeUndefined()
})

test.each([
  ['takes promises, and nothing after the tap', class {}, 'refuses'],
  ['knows no promises', undefined, 'writes'],
])('words that are still to come are copied by a browser that %s', async (_, ClipboardItem, later) => {
  const write = vi.fn(async (_items: unknown[]) => {})
  const writeText = vi.fn(async () => {
    if (later === 'refuses') throw new Error('NotAllowedError')
  })
  vi.stubGlobal('navigator', { clipboard: { write, writeText } })
  vi.stubGlobal('ClipboardItem', ClipboardItem)
  document.execCommand = () => false
  const copying = writeClipboard(Promise.resolve('passphrase'))
  // The browser has to get the promise within the tap itself, so write is expected before anything
  // is awaited. Without ClipboardItem the words are awaited and go through writeText.
  expect(write).toHaveBeenCalledTimes(later === 'refuses' ? 1 : 0) // before the words are there
  await copying
  expect(writeText).toHaveBeenCalledTimes(later === 'refuses' ? 0 : 1)
  await expect(writeClipboard(Promise.reject(new Error('offline')))).rejects.toThrow('offline')
})
