/*
 * Follows a buyer through the variants of a product: the first choice, later choices, the count
 * and the two taps before buying. The goods are plain objects in the server's shape, whose sku
 * keys join the chosen values with commas. Each choice looks up such a key, and the count and
 * stock follow from what is found.
 */
import { expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import type { ProductDetail } from '@/api/mall'
import { firstChoice, useSku } from '@/components/goods/useSku'
import { dialogs } from '@/platform/dialogs'

vi.mock('@/platform/pages', () => ({ topPage: { value: undefined } }))

/**
 * Stock may be a number or a text such as '2', which has to come out as the number 2.
 */
const variant = (stock: number | string, unique: string) => ({
  stock: stock as number,
  unique,
  price: '10.00',
  image: '',
})
const attribute = (attr_name: string, ...attr_values: string[]) => ({
  attr_name,
  attr_value: attr_values.map((attr) => ({ attr })),
  attr_values,
})
/**
 * 白,M is sold out and 黑,L is missing altogether. The two cases differ: the first can still be
 * chosen and named, the second has no unique value.
 */
const SHIRT = {
  attr: [attribute('颜色', '白', '黑'), attribute('尺码', 'M', 'L')],
  sku: { '白,M': variant(0, 'a'), '白,L': variant('2', 'b'), '黑,M': variant(5, 'c') },
  once_count: 3,
}
const open = (goods: Partial<ProductDetail>, ceiling?: number) => useSku(shallowRef(goods), ceiling)

// JavaScript lists whole-number keys in rising order, however they were written, so '1' comes
// before '2' here.
test.each([
  ['the first in stock', SHIRT, ['白', 'L']],
  ['whole numbers rise', { attr: [attribute('号', '2', '1')], sku: { 2: variant(1, 'x'), 1: variant(1, 'y') } }, ['1']],
  ['nothing in stock', { attr: SHIRT.attr, sku: { '白,M': variant(0, 'a') } }, []],
  ['nothing to choose', { attr: [], sku: { '': variant(4, 'z') } }, []],
])('at first: %s', (_, goods, chosen) => expect(firstChoice(goods)).toEqual(chosen))

test('what is sold out can be looked at, named for a notice, and not be had', () => {
  const sku = open(SHIRT)
  expect([sku.unique, sku.count, sku.stock]).toEqual(['b', 1, 2])
  // Each value is judged together with the other one chosen: 黑 would need 黑,L, which does not
  // exist, and M would need 白,M, which has a stock of 0.
  expect([sku.hasStock(0, '黑'), sku.hasStock(1, 'M')]).toEqual([false, false])
  sku.choose(1, 'M')
  expect([sku.unique, sku.count, sku.stock]).toEqual(['a', 0, 0])
  expect(dialogs.note?.text).toBe('库存不足')
  sku.choose(0, '黑')
  expect([sku.unique, sku.count]).toEqual(['c', 1])
  sku.choose(1, 'L')
  expect([sku.unique, sku.count]).toEqual(['', 0])
})

// A step is held at the limit while a jump is not: from 2, asking for 3 stays at 2 with two in
// stock, but 9 asked from 1 stands. A ceiling of 0 sets no limit, and one of 2 allows two although
// the stock is 1.
test.each([
  ['by steps to the stock', SHIRT, 0, [2, 3], 2],
  ['a typed nothing stands too', SHIRT, 0, [0], 0],
  ['a typed one stands until the buyer acts', SHIRT, 0, [9], 9],
  ['to what one purchase may take', { ...SHIRT, sku: { '白,M': variant(9, 'a') } }, 0, [2, 3, 4], 3],
  ['to the ceiling, whatever the stock', { attr: [], sku: { '': variant(1, 'z') } }, 2, [2, 3], 2],
  ['of goods without variants', { stock: 3 }, 0, [2, 3, 4], 3],
])('the count goes %s', (_, goods, ceiling, wanted, count) => {
  const sku = open(goods, ceiling)
  for (const one of wanted) sku.setCount(one)
  expect(sku.count).toBe(count)
})

test('the first tap shows what will be had, the second acts', () => {
  const sku = open(SHIRT)
  expect([sku.mayAct(), sku.mayAct()]).toEqual([false, true])
  // Closing forgets the first tap, so the next one only shows the choice again.
  sku.isOpen = false
  expect(sku.mayAct()).toBe(false)
})
