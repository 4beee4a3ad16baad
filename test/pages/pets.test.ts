/*
 * Checks the order in which pets are shown for a level, with or without the lit ones first.
 */
import { expect, test } from 'vitest'
import type { CollectionPet } from '@/api/draws'
import { shownPets } from '@/pages/draws/pet/petOrder'

/**
 * is_light may come as number or text; 1 and '1' both mean lit.
 */
const row = (id: string, pet_level: string, pet_sort: number, weight_rate: number, is_light: number | string) =>
  ({ id, pet_level, pet_sort, weight_rate, is_light }) as CollectionPet
const PETS = [
  row('a', 'S', 2, 0.1, 0),
  row('b', 'SSR', 1, 0.2, '1'),
  row('c', 's', 1, 0.3, 0),
  row('d', 'S', 1, 0.2, 1),
  row('e', 'S', 0, 0.9, 0),
]

// Within S, pet_sort goes first and the higher weight_rate breaks a tie: e (0), c before d (both
// 1), a (2). A small s counts as S, and 全部 keeps the given order.
test.each([
  ['全部', false, 'abcde'],
  ['全部', true, 'bdace'],
  ['S', false, 'edca'],
  ['S', true, 'deca'],
  ['B', true, ''],
])('level %s, lit first: %s', (level, litFirst, ids) => {
  expect(
    shownPets(PETS, level, litFirst)
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids)
})
