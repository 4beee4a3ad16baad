/*
 * Plays useSwipeReveal against a mocked server with pages of ten, to check that no card of an
 * order is skipped or shown twice. open() starts the composable, and throwAll() then throws card
 * after card, noting which key lies on top after each throw.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { rubbingOpenCardInfo } from '@/api/records'
import { useSwipeReveal } from '@/pages/records/reveal/useSwipeReveal'

vi.mock('@/api/records', () => ({ rubbingOpenCardInfo: vi.fn() }))
vi.mock('@/services/notices', () => ({ tellFailure: vi.fn() }))

/**
 * A timeout runs after the promises already pending, so replies have arrived by then.
 */
const settled = () => new Promise((done) => setTimeout(done))

function open(total: number, failures: number[] = []) {
  vi.mocked(rubbingOpenCardInfo).mockReset()
  vi.mocked(rubbingOpenCardInfo).mockImplementation(async ({ page = 1 }) => {
    // splice removes the page from the list, so it fails once. The test passes in a copy to keep
    // its table row unchanged.
    if (failures.includes(page)) throw failures.splice(failures.indexOf(page), 1)
    const keys = Array.from({ length: total }, (_, index) => ({ secret_id: index + 1, secret_name: '' }))
    return { status: 200, message: '', data: { carmi_num: total, carmi_list: keys.slice(page * 10 - 10, page * 10) } }
  })
  return effectScope().run(() => useSwipeReveal({ product_id: '', num: '', pay_type: '', order_id: '' }, 0))!
}

async function throwAll({ stack, isOver, next, current }: ReturnType<typeof open>) {
  const shown: unknown[] = []
  // The limit of 50 ends the loop even if the reveal never reports its end.
  for (let throws = 0; !isOver.value && stack.value.length > 1 && throws < 50; throws++) {
    next()
    shown.push(current.value?.secret_id)
    await settled()
  }
  return shown
}

test.each([
  ['one key', 1, [], [1]],
  ['a second page', 15, [], [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 14, 13, 12, 11]],
  ['a page that failed once', 12, [2], [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 11]],
])('every card of an order is seen: %s', async (_, total, failures, keys) => {
  const reveal = open(total, [...failures])
  await settled()
  // No key lies on top before the first throw, which is why throwAll calls next() before it reads
  // current.
  expect(reveal.current.value).toBeUndefined()
  expect(await throwAll(reveal)).toEqual(keys)
  expect([reveal.seen.value, reveal.isOver.value]).toEqual([total, true])
})

test('all at once shows the last key of the order', async () => {
  const reveal = open(23)
  await settled()
  await reveal.openAll()
  expect([reveal.current.value?.secret_id, reveal.seen.value, reveal.isOver.value]).toEqual([23, 23, true])
  // 23 keys fill three pages, but two requests are enough to show the last key and count them all
  // as seen.
  expect(rubbingOpenCardInfo).toHaveBeenCalledTimes(2)
})
