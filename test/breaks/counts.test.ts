/*
 * Runs the edits of a count through a table: each takes the present count and its bounds, and
 * gives the new count, with a text if the wish was not met in full.
 */
import { expect, test } from 'vitest'
import { type Bounds, type Edit, minus, most, plus, typed } from '@/components/checkout/counts'

const LIMITED = '已达到限购上限'
/**
 * `selected` covers all teams, this one included. A team may therefore have `limit - (selected -
 * count)`: with a limit of 5, 2 selected and a count of 1, the others hold 1 and 4 remain. Where
 * the others fill the limit the room is 0, yet the count stays at 1.
 */
const bounds = (max: number, selected: number, more: Partial<Bounds> = {}): Bounds => ({ max, selected, ...more })
/**
 * Binds the text first, so that typing has the same form as `plus`, `minus` and `most` in the
 * table.
 */
const type = (text: string) => (count: number, limits: Bounds) => typed(text, count, limits)

// biome-ignore format: a table
const CASES: [what: string, edit: (count: number, limits: Bounds) => Edit, from: number, limits: Bounds, result: Edit][] = [
  ['minus stops at one', minus, 1, bounds(5, 1), { count: 1 }],
  ['plus', plus, 1, bounds(5, 1), { count: 2 }],
  ['plus beyond the stock', plus, 5, bounds(5, 5), { count: 5, refusal: '已经是最大数量了' }],
  ['plus beyond a limit that other teams use up', plus, 1, bounds(9, 3, { limit: 3 }), { count: 1, refusal: LIMITED }],
  ['plus beyond the free shares', plus, 2, bounds(9, 2, { reward: 2 }), { count: 2, refusal: '可使用奖励数不足' }],
  ['MAX takes the stock', most, 1, bounds(7, 1), { count: 7 }],
  ['MAX leaves the other teams their shares', most, 1, bounds(9, 3, { limit: 5 }), { count: 3, refusal: LIMITED }],
  ['MAX never gives nothing', most, 1, bounds(9, 4, { limit: 3 }), { count: 1, refusal: LIMITED }],
  ['MAX where all is sold', most, 1, bounds(0, 1, { reward: 2 }), { count: 1, refusal: '已售罄' }],
  ['typed', type('4'), 1, bounds(9, 1), { count: 4 }],
  ['typed zero', type('0'), 2, bounds(9, 2), { count: 2, refusal: '请输入大于0的数量' }],
  ['typed letters', type('abc'), 2, bounds(9, 2), { count: 2, refusal: '请输入大于0的数量' }],
  ['typed a fraction', type('2.5'), 2, bounds(9, 2), { count: 2, refusal: '请输入整数' }],
  ['typed more than the stock', type('12'), 1, bounds(9, 1), { count: 9, refusal: '不可超过剩余库存数9' }],
  ['typed more than the limit', type('12'), 1, bounds(20, 2, { limit: 5 }), { count: 4, refusal: LIMITED }],
  ['typed more than the limit, which is more than the stock', type('12'), 1, bounds(3, 1, { limit: 5 }), { count: 3, refusal: '不可超过剩余库存数3' }],
  ['typed where nothing is left', type('2'), 1, bounds(9, 4, { limit: 3 }), { count: 1, refusal: LIMITED }],
]

// The whole result is compared, so a row without `refusal` also fails if a text is told.
test.each(CASES)('%s', (_, edit, from, limits, result) => expect(edit(from, limits)).toEqual(result))
