import { expect, test } from 'vitest'
import { timeLeft } from '@/pages/club/tasks/useTasks'
import { familiesOf } from '@/utils/coupons'

test.each([
  [2 * 86_400 + 3 * 3600 + 4 * 60 + 5, '2天03:04:05'],
  [5 * 3600 + 4 * 60 + 3, '05:04:03'],
  [0, '0:0:0'],
])('%i seconds are left of a period', (seconds, text) => {
  expect(timeLeft(seconds)).toBe(text)
})

test.each([
  [['6'], ['6', '61', '62']],
  [
    ['3', '2', '7'],
    ['3', '7'],
  ],
  [['4', '5'], []],
])('a coupon for the kinds %j leads to %j', (range, values) => {
  expect(familiesOf(range).map(({ value }) => value)).toEqual(values)
})
