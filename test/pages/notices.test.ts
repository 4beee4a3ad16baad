/*
 * Covers what the home page remembers: notices still to be shown and words searched for, both kept
 * in the cache, and how a word is escaped for the price service.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSearchHistory } from '@/composables/useSearchHistory'
import { useNotices } from '@/pages/home/popups/useNotices'
import { oldEscape } from '@/pages/home/search/oldEscape'
import { cache } from '@/platform/cache'

test('notices come one by one, each once, though the server sends them again', () => {
  vi.useFakeTimers()
  const reports: boolean[] = []
  const queue = effectScope().run(() =>
    useNotices<{ id: number }>({ key: 'queue', idOf: ({ id }) => id, pause: 500 }, (done) => reports.push(done)),
  )!
  // Plays the server's part, which leaves its list under the queue's key.
  cache.set('queue', [{ id: 1 }, { id: 2 }])
  expect(queue.next()).toBe(true)
  expect(queue.notice).toEqual({ id: 1 })
  cache.set('queue', [{ id: 1 }, { id: 2 }]) // the server hasn't heard yet
  queue.close()
  vi.advanceTimersByTime(500)
  // Number 1 is back in the cache, so the queue itself must know what it has shown.
  expect(queue.notice).toEqual({ id: 2 })
  queue.close()
  vi.advanceTimersByTime(500)
  // False while a notice comes up, true once none is left.
  expect(reports).toEqual([false, false, true])
  expect(queue.next()).toBe(false)
  // Anything but a list counts as empty.
  cache.set('queue', 'nonsense')
  expect(queue.next()).toBe(false)
  vi.useRealTimers()
})

test('ten words are remembered, and a known one keeps its place', () => {
  for (const [newest, expected] of [
    ['first', ['w11', 'w10', 'w9', 'w8', 'w7', 'w6', 'w5', 'w4', 'w3', 'w2']],
    ['last', ['w2', 'w3', 'w4', 'w5', 'w6', 'w7', 'w8', 'w9', 'w10', 'w11']],
  ] as const) {
    // The name serves as key and as order, so the two histories stay apart.
    const history = useSearchHistory(newest, newest)
    // One word more than fits: w1, the oldest, drops out at either end.
    for (let word = 1; word <= 11; word++) history.remember(`w${word}`)
    history.remember('w5')
    history.remember('')
    // A second history under the same key reads what the first one stored.
    expect(useSearchHistory(newest, newest).words.value).toEqual(expected)
    history.forget()
    expect(useSearchHistory(newest, newest).words.value).toEqual([])
  }
})

test('the price service gets the word in the old escape form too', () => {
  // Characters above 255 become %u with four digits, those below a plain %E9, unlike
  // encodeURIComponent.
  expect(oldEscape('卡a 1')).toBe('%u5361a%201')
  expect(oldEscape('A@*_+-./é')).toBe('A@*_+-./%E9')
})
