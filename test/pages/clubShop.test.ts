/*
 * Checks three small rules of the club's shop and tasks: how remaining time is written, which
 * product kinds a coupon opens, and which sort orders are offered. The shelf gets a loader that
 * only notes what it is asked for.
 */
import { expect, test } from 'vitest'
import { useShelf } from '@/pages/club/shop/useShelf'
import { timeLeft } from '@/pages/club/tasks/useTasks'
import { familiesOf } from '@/utils/coupons'

// The days appear only from one full day on, and zero is written without padding.
test.each([
  [2 * 86_400 + 3 * 3600 + 4 * 60 + 5, '2天03:04:05'],
  [5 * 3600 + 4 * 60 + 3, '05:04:03'],
  [0, '0:0:0'],
])('%i seconds are left of a period', (seconds, text) => {
  expect(timeLeft(seconds)).toBe(text)
})

// Kind 6 brings 61 and 62 along; kinds without an entry, like 2, fall away.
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

test('the order that holds is not offered again', async () => {
  const asked: number[] = []
  const { otherSorts, chooseSort } = useShelf({
    limit: 10,
    all: '',
    sorts: [1, 4, 5],
    load: async ({ sort }) => {
      asked.push(sort)
      return []
    },
  })
  const offered = () => otherSorts.value.map(({ value }) => value)
  expect(offered()).toEqual([4, 5])
  await chooseSort(4)
  expect(offered()).toEqual([1, 5])
  // The first order holds from the start without a load; only the choice of 4 asks.
  expect(asked).toEqual([4])
})
