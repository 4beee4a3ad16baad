/*
 * Checks the texts of an order: its newest delivery entry, its banner title and whether a purchase
 * counts as missed.
 */
import { expect, test } from 'vitest'
import type { CardKey } from '@/api/breaks'
import { bannerOf, missedText, newestOf } from '@/pages/records/details/orderTexts'

test('an order tells how far its card has come, in whatever order the carrier does', () => {
  const [sent, arrived] = [{ time: '2026-12-20 09:00:00' }, { time: '2026-12-21 10:00:00' }]
  expect(newestOf([sent, arrived])).toBe(arrived)
  expect(newestOf([arrived, sent])).toBe(arrived)
  expect(newestOf([])).toBeUndefined()
})

test('base cards wait in the warehouse of who still has their keys', () => {
  const title = (...sent: (0 | 1)[]) => {
    const keys = sent.map((is_send) => ({ is_send }) as CardKey)
    return bannerOf({ open_card_status: 3, is_prize: 0, pokemon_status: 0 }, 0, false, false, keys).title
  }
  // One key not yet sent is enough to keep the first title, and it changes when both are sent.
  expect([title(0, 0), title(1, 0), title(1, 1)]).toEqual(['已中base卡', '已中base卡', '已送出'])
})

test('a purchase of which nothing came is told as such', () => {
  // Statuses 8 to 11 give a text, also as the string '8', while undefined gives none.
  expect([0, 4, 7, 8, 9, 10, 11, '8', undefined].map((status) => Boolean(missedText(status)))).toEqual(
    [0, 0, 0, 1, 1, 1, 1, 1, 0].map(Boolean),
  )
})
