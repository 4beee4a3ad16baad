import { expect, test } from 'vitest'
import { missedText, newestOf } from '@/pages/records/details/orderTexts'

test('an order tells how far its card has come, in whatever order the carrier does', () => {
  const [sent, arrived] = [{ time: '2026-12-20 09:00:00' }, { time: '2026-12-21 10:00:00' }]
  expect(newestOf([sent, arrived])).toBe(arrived)
  expect(newestOf([arrived, sent])).toBe(arrived)
  expect(newestOf([])).toBeUndefined()
})

test('a purchase of which nothing came is told as such', () => {
  expect([0, 4, 7, 8, 9, 10, 11, '8', undefined].map((status) => Boolean(missedText(status)))).toEqual(
    [0, 0, 0, 1, 1, 1, 1, 1, 0].map(Boolean),
  )
})
