/*
 * Checks that newestOf finds the entry with the latest time wherever it stands, and gives
 * undefined for an empty list.
 */
import { expect, test } from 'vitest'
import { newestOf } from '@/pages/records/details/orderTexts'

test('an order tells how far its card has come, in whatever order the carrier does', () => {
  const [sent, arrived] = [{ time: '2026-12-20 09:00:00' }, { time: '2026-12-21 10:00:00' }]
  expect(newestOf([sent, arrived])).toBe(arrived)
  expect(newestOf([arrived, sent])).toBe(arrived)
  expect(newestOf([])).toBeUndefined()
})
