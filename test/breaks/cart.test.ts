/*
 * Checks what is sent to the cart for a share, for teams and for boxes, and how a choice of boxes
 * follows taps and the news of sold ones.
 */
import { expect, test } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import type { ProductDetail } from '@/api/mall'
import { type Choice, cartRequest } from '@/components/checkout/cart'
import { useBoxChoice } from '@/pages/breaks/useBoxChoice'

const product = { product_type: 9, sku: { '': { unique: 'u1' } } } as unknown as ProductDetail
const common = { is_new: 1, product_attr_unique: 'u1', product_id: '7', product_type: 9 }

// `cart_num` stays 1 for teams, though they hold 4 and 1 shares, but for boxes it is their number.
test.each<[string, Choice, object]>([
  ['a share', { way: 'share' }, { cart_num: 1 }],
  [
    'teams',
    { way: 'teams', teams: [5, 2].map((team_id) => ({ team_id, count: team_id - 1 })) },
    { cart_num: 1, team_info: [5, 2].map((team_id) => ({ team_id, num: team_id - 1 })) },
  ],
  ['boxes', { way: 'boxes', boxes: [7, 3, 12] }, { cart_num: 3, select_number: [7, 3, 12] }],
])('the cart entry for %s', (_, choice, own) => {
  expect(cartRequest('7', product, choice)).toEqual({ ...common, ...own })
  expect(cartRequest('7', product, choice, { activityId: '4' })).toEqual({ ...common, ...own, act_id: '4', is_free: 1 })
})

test('boxes keep the order of the taps; sold ones cannot be had, and leave the choice when others get them', async () => {
  const boxes = shallowRef({ total: 6, sold: [1], held: [1, 2] })
  const { chosen, toggle, addRandom, takeAll, clear, isAllSelected } = useBoxChoice(() => boxes.value)
  // Boxes 1 and 2 are refused, and the second tap on 3 takes it out again, which leaves 5 and 4.
  for (const box of [5, 1, 2, 3, 4, 3]) toggle(box)
  expect(chosen.value).toEqual([5, 4])
  // Four boxes are free, so the later taps find none and must change nothing.
  for (let taps = 0; taps < 9; taps++) addRandom()
  expect([...chosen.value].sort()).toEqual([3, 4, 5, 6])
  expect(isAllSelected.value).toBe(true)
  clear()
  takeAll()
  boxes.value = { total: 6, sold: [1, 4], held: [2] }
  await nextTick()
  expect(chosen.value).toEqual([3, 5, 6])
  // No box is free any more, and having all of nothing must not count as all selected.
  boxes.value = { total: 2, sold: [1], held: [2] }
  await nextTick()
  expect(isAllSelected.value).toBe(false)
})
