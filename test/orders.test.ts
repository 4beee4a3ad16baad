/*
 * Checks the wording of mall orders and the figures of the order statistics. The functions take
 * plain values and return texts or numbers, so nothing is mocked, and the current day is passed in
 * where periods depend on it.
 */
import { expect, test } from 'vitest'
import { ceiling } from '@/pages/console/orders/lineChart'
import { daysOf, growth } from '@/pages/console/orders/periods'
import { dayLabel, openingHours, promiseOf } from '@/pages/mall/orders/wording'

test('opening hours and days are told as people say them', () => {
  const mer_take_time: [string, string] = ['10:00', '21:30']
  // Day 7 is Sunday, and all seven days together read 每日.
  expect(openingHours({ mer_take_day: [1, 3, 7], mer_take_time })).toBe('周一,周三,周日,10:00-21:30')
  expect(openingHours({ mer_take_day: [1, 2, 3, 4, 5, 6, 7], mer_take_time })).toBe('每日：10:00-21:30')
  expect(openingHours({})).toBe('')
  expect(dayLabel('2023-05-01 10:00:00')).toBe('05月01日 10:00:00')
})

// With 1 as the second value, the days count from the payment, or from the final payment for type
// 2; the other values shown count from the end of the presale.
test.each([
  [1, 1, '支付成功后'],
  [1, 0, '预售结束后'],
  [2, 1, '支付尾款后'],
  [2, 2, '预售结束后'],
] as const)('a presale of type %i that counts from %i', (presell_type, delivery_type, from) => {
  const productPresell = { store_name: '', presell_type, delivery_type, delivery_day: 15 }
  const product = { product_id: 1, product_type: 2, store_name: '', image: '' }
  expect(promiseOf({ product, productPresell })).toBe(`发货时间：${from}15天内`)
})

test('statistics: periods, growth, and round numbers beside the chart', () => {
  // Months count from 0, so this is 1 March 2026: yesterday falls into February, and seven days
  // include today.
  const now = new Date(2026, 2, 1, 9)
  expect(daysOf('yesterday', now)).toEqual({ start: '2026-02-28', end: '2026-02-28' })
  expect(daysOf('seven', now)).toEqual({ start: '2026-02-23', end: '2026-03-01' })
  expect(daysOf('month', now)).toEqual({ start: '2026-03-01', end: '2026-03-01' })
  // The change has no sign; rises tells the direction. With nothing before to divide by, the rate
  // is 100.00.
  expect(growth(150, 100)).toEqual({ rises: true, change: 50, rate: '50.00' })
  expect(growth(50, 100)).toEqual({ rises: false, change: 50, rate: '50.00' })
  expect(growth(50, 0).rate).toBe('100.00')
  // Each of these tops splits into four whole steps, 8000 into 2000s and 10000 into 2500s; even 0
  // gets a top above it.
  for (const [highest, top] of [
    [0, 4],
    [4822, 8000],
    [9999, 10000],
    [41, 80],
  ] as const)
    expect(ceiling(highest)).toBe(top)
})
