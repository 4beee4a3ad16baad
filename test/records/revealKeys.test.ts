/*
 * Checks which pages of keys useRevealKeys fetches as the reader moves, how keys come open, and
 * which lines keyLines puts under a card. A mocked server cuts an order into pages of ten, and
 * reveal() starts the composable and waits for its first requests. Timers are faked, so replies
 * and the turning of a key advance just when a test says so.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'
import { rubbingOpenCardInfo } from '@/api/records'
import { keyLines } from '@/pages/records/reveal/revealKey'
import { useRevealKeys } from '@/pages/records/reveal/useRevealKeys'

vi.mock('@/api/records', () => ({ rubbingOpenCardInfo: vi.fn() }))
vi.mock('@/platform/dialogs', () => ({ loading: () => () => {}, toast: vi.fn() }))

const order = { product_id: '1', num: '', pay_type: '1', order_id: '7' }
const server = vi.mocked(rubbingOpenCardInfo)
const askedPages = () => server.mock.calls.map(([{ page }]) => page)
/**
 * Advancing by 0 ms moves no clock but lets the pending promises run.
 */
const settled = () => vi.advanceTimersByTimeAsync(0)
let scope: EffectScope

/** An order of so many keys; a page in `failing` fails once. */
async function reveal(count: number, failing = new Set<number>()) {
  server.mockImplementation(async ({ page = 1 }) => {
    // delete is true just while the page is still in the set, so the first request fails and the
    // next one succeeds.
    if (failing.delete(page)) throw '服务器繁忙'
    const carmi_list = Array.from({ length: count }, (_, index) => ({ secret_id: index, secret_name: '' }))
    const data = { carmi_num: count, carmi_list: carmi_list.slice(page * 10 - 10, page * 10), mer_log: '' }
    return { status: 200, message: '', data }
  })
  // Running inside a scope lets afterEach stop the composable's effects.
  const keys = scope.run(() => useRevealKeys(order, 0))!
  await settled()
  return keys
}

beforeEach(() => {
  vi.useFakeTimers()
  server.mockReset()
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

const BACK = -1
// The rows fit a reach of three keys either way, with the last key next to the first. Of 35 keys,
// six steps reach index 9, still on page 1, and the seventh reaches index 10 and asks for page 2.
// With 21 keys the three before the first are 18, 19 and 20, so pages 2 and 3 are both needed at
// the start.
test.each([
  { count: 1, start: [1] },
  { count: 2, start: [1] },
  { count: 3, start: [1] },
  { count: 11, start: [1, 2] },
  { count: 21, start: [1, 2, 3] },
  { count: 23, start: [1, 3], steps: [BACK], later: [2] },
  { count: 35, start: [1, 4], steps: Array(6).fill(1), later: [] },
  { count: 35, start: [1, 4], steps: Array(7).fill(1), later: [2] },
  { count: 35, start: [1, 4], steps: Array(17).fill(1), later: [2, 3] },
  { count: 35, start: [1, 4], steps: [BACK, BACK, BACK, 1, BACK, 1, 1, 1, BACK], later: [3] },
])(
  '$count keys: pages $start at the start, $later after $steps.length steps',
  async ({ count, start, steps = [], later = [] }) => {
    const { move } = await reveal(count)
    // Sorted, because the order of the first requests doesn't matter here.
    expect(askedPages().sort()).toEqual(start)
    for (const step of steps) {
      move(step)
      await settled()
    }
    expect(askedPages().slice(start.length)).toEqual(later)
  },
)

test('a page that failed is asked for again when the reader moves on', async () => {
  const { keys, move } = await reveal(35, new Set([4]))
  // Page 4 has failed, so just the ten keys of page 1 are there.
  expect(keys.size).toBe(10)
  move(BACK)
  await settled()
  expect(askedPages()).toEqual([1, 4, 4])
  // Keys are stored by their place in the order, counted from 0, so 34 is the last of 35.
  expect(keys.get(34)?.secret_id).toBe(34)
})

test('all is open when every key of the order has been turned, and keys that come later come open', async () => {
  const few = await reveal(2)
  for (const key of few.keys.values()) few.turn(key)
  // A key counts as open when its turn has ended, not when it begins.
  expect(few.allOpen.value).toBe(false)
  await vi.advanceTimersByTimeAsync(300)
  expect(few.allOpen.value).toBe(true)

  const many = await reveal(35)
  // Pages 2 and 3 aren't loaded yet. Key 12 arrives after the seven steps and must be open at
  // once, without turning.
  many.turnAll()
  for (let step = 0; step < 7; step++) many.move(1)
  await settled()
  expect(many.keys.get(12)).toMatchObject({ isOpen: true, isTurning: false })
})

const full = {
  player_chinese_name: '杰登',
  player_english_name: 'Jaden',
  team_name: '海港巨浪',
  xianbian: '3/25',
  kazhong: '金折射',
  star_secret: '海港巨浪 杰登',
}
// Empty parts vanish together with their separator, and a line with no parts is dropped. A lucky
// box shows star_secret alone.
test.each([
  ['a card key', full, false, ['杰登|Jaden', '海港巨浪|3/25', '金折射']],
  ['an unnumbered card', { ...full, xianbian: '' }, false, ['杰登|Jaden', '海港巨浪', '金折射']],
  ['a card without a player', { team_name: '海港巨浪' }, false, ['海港巨浪']],
  ['a lucky box', full, true, ['海港巨浪 杰登']],
])('under %s', (_, fields, isLuckyBox, lines) => {
  expect(keyLines({ secret_id: 1, secret_name: '', ...fields }, isLuckyBox)).toEqual(lines)
})
