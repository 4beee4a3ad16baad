/*
 * Stores one note half a DAY old and one a DAY and a half old, and expects personalNotes to leave
 * just the younger.
 */
import { expect, test } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { DAY, personalNotes } from '@/services/personalNotes'

test('what a note says leaves the phone once its time is over', () => {
  const kept = { about: 'cart 1', uid: 7, time: Date.now() - DAY / 2, address: '朝阳路 1 号' }
  setStorage('some_orders', [{ ...kept, time: kept.time - DAY }, kept])
  personalNotes('some_orders')
  expect(getStorage('some_orders')).toEqual([kept])
})
