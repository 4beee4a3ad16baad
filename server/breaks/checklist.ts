/*
 * Lists the keys of a break, searched, ordered and paged. Both endpoints, for card keys and lucky
 * boxes, give the same answer through `checklist`.
 */
import { getOpenCardKaMiApi } from '../../src/api/breaks.ts'
import { answer } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import type { World } from '../core/world.ts'
import type { Break } from './records.ts'
import { breakOf } from './state.ts'
import { cardKey } from './views.ts'

/**
 * Values may come as text or as numbers, so they are converted before they are compared: '1' and 1
 * act alike.
 */
export interface Query {
  product_id: number | string
  keyword?: number | string
  is_xianbian?: number | string
  page?: number | string
  limit?: number | string
}

/** All keys of a break, sold or not, in the order of their teams. */
export function findKeys(product: Break, query: Query) {
  const word = String(query.keyword ?? '')
    .trim()
    .toLowerCase()
  // Sorting works in place, so it is done on a copy; otherwise a mere query would reorder the
  // break's own keys. Keys of the same team follow their `secret_id`.
  return [...product.keys]
    .sort((a, b) => a.team_id - b.team_id || a.secret_id - b.secret_id)
    .filter(({ run }) => run || Number(query.is_xianbian) !== 1)
    .map((key) => cardKey(product, key))
    .filter(
      (row) =>
        !word || `${row.secret_name} ${row.player_english_name} ${row.kazhongbianhao}`.toLowerCase().includes(word),
    )
}

function checklist(world: World, query: Query) {
  const rows = findKeys(breakOf(world, query.product_id), query)
  // The count covers all matching rows, not just the page.
  return { list: paged(rows, query), count: rows.length }
}

answer(getOpenCardKaMiApi.cardKey, { guest: true }, ({ world }, query) => checklist(world, query))
answer(getOpenCardKaMiApi.luckyBox, { guest: true }, ({ world }, query) => checklist(world, query))
