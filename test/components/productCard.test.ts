/*
 * Checks the figures and the name on a product card against tables of server values. Prices arrive
 * as numbers, text, ranges or not at all, and come out as a text with a flag for "from".
 */
import { expect, test } from 'vitest'
import type { ProductCard } from '@/api/shared'
import { merchantOf, priceOf, soldPercent } from '@/utils/productCard'

// A "~" range shows its lower end, while "10-20" and "~20" stay whole. A first purchase without
// its own price reads 0.00 and does not fall back on the 30.
test.each<[ProductCard, string, boolean]>([
  [{ price: '12.5' }, '12.50', false],
  [{ price: 12.5 }, '12.50', false],
  [{ price: '' }, '0.00', false],
  [{}, '0.00', false],
  [{ price: '10.5~20' }, '10.5', true],
  [{ price: '10-20' }, '10-20', true],
  [{ price: '~20' }, '~20', true],
  [{ price: '30~50', is_first_buy: 1, first_buy_price: '9.9' }, '9.90', true],
  [{ price: '30', is_first_buy: 1 }, '0.00', false],
  [{ price: '30', is_first_buy: 0, first_buy_price: '9.9' }, '30.00', false],
  [{ price: '面议' }, '面议', false],
])('the price of %o reads %s', (item, text, from) => {
  expect(priceOf(item)).toEqual({ text, from })
})

// With 12 of 50 left, 38 are sold, which is 76 percent. More left than the total, or a total of 0,
// gives 0.
test.each<[ProductCard, number]>([
  [{ total_num: 50, surplus_num: 12 }, 76],
  [{ total_num: 50, surplus_num: 0 }, 100],
  [{ total_num: 0, surplus_num: 0 }, 0],
  [{}, 0],
  [{ total_num: 10, surplus_num: 12 }, 0],
])('%o is sold to %d percent', (item, percent) => {
  expect(soldPercent(item)).toBe(percent)
})

test('card-key breaks, boxes and draws name their merchant, the others their team', () => {
  const names = { mer_show_name: '星河卡社', fleet_name: '快船队' }
  const shown = [6, 7, 8, 9, 11].map((product_type) => merchantOf({ ...names, product_type }))
  expect(shown).toEqual(['快船队', '星河卡社', '快船队', '星河卡社', '星河卡社'])
})
