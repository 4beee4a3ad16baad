/*
 * Checks that news without a listener is kept, the latest replacing the earlier, until someone
 * registers with 'before'.
 */
import { expect, test } from 'vitest'
import { emitEvent, onEvent } from '@/platform/events'

test('the latest news waits for a screen that opens only then, and is told once', () => {
  const heard: unknown[] = []
  const hear = (news: unknown) => heard.push(news)
  emitEvent('choose', 1)
  emitEvent('choose', 2)
  onEvent('choose', () => {}) // one that doesn't care about what was
  const stop = onEvent('choose', hear, 'before')
  expect(heard).toEqual([2])
  emitEvent('choose', 3)
  stop()
  // 3 was heard live, so nothing waits here.
  onEvent('choose', hear, 'before')
  expect(heard).toEqual([2, 3])
})
