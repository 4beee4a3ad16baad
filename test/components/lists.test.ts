/*
 * Drives paged lists, their sorting and renewal, a countdown and the recognition of copied codes,
 * with no server and no real waiting. The list tests hold each request open in an array, so a test
 * decides which page is answered, in which order, and which one fails. Tests with plain mock
 * loaders cover retries, remembered rows and the number of requests. The countdown runs on fake
 * timers, whose clock can be moved apart from its ticks.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useCountdown } from '@/composables/useCountdown'
import { usePagedList } from '@/composables/usePagedList'
import { SORT_KEYS, useProductList } from '@/composables/useProductList'
import { classify } from '@/services/clipboardCodes'

// Length counts as well as prefix: both accepted codes have 16 characters, and the same YHQ code
// with a 17th is nothing. The passphrase is found inside other words, by the marker given as
// second argument.
test.each([
  ['YHQ4567890123456', 'coupon'],
  ['YHLB567890123456', 'coupon_code'],
  ['YHQ45678901234567', undefined],
  ['看 ￥K1￥ 这个', 'passphrase'],
  ['晚上见', undefined],
])('the copied text %s is %s', (text, code) => {
  expect(classify(text, '￥K')).toBe(code)
})
test('without a marker nothing is a passphrase', () => expect(classify('看 ￥K1￥ 这个', '')).toBeUndefined())

/** A list whose replies come when the test says so. */
function list(ends?: 'short' | 'empty' | 'count') {
  // One entry for each call of the loader, in call order, so that asked[1] is the second request
  // whatever its page.
  const asked: { page: number; reply: (rows: unknown) => void; fail: () => void }[] = []
  const load = (page: number) => new Promise<never>((done, fail) => asked.push({ page, reply: done as never, fail }))
  return { asked, ...usePagedList<string>({ load, limit: 2, ends }) }
}
const settled = () => new Promise((done) => setTimeout(done))

// The second reload is answered first. The older reply then arrives last and must not overwrite
// the rows.
test('a late reply of an earlier load is dropped', async () => {
  const { asked, rows, reload } = list()
  void reload()
  void reload()
  asked[1]!.reply(['new', 'new'])
  asked[0]!.reply(['old', 'old'])
  await settled()
  expect(rows.value).toEqual(['new', 'new'])
})

// With a limit of 2, the reply of two rows leaves the list open and the single 'c' ends it. The
// pages asked are 1, 2, 2: the doubled loadMore asks once, the one after the failure asks nothing,
// retry repeats page 2, and the last loadMore finds the list ended.
test('a page that failed waits for the user, and the last page ends the list', async () => {
  const { asked, rows, ended, reload, loadMore, retry } = list()
  void reload()
  asked[0]!.reply(['a', 'b'])
  await settled()
  void loadMore()
  void loadMore() // while one is under way
  asked[1]!.fail()
  await settled()
  void loadMore()
  expect(asked).toHaveLength(2)
  void retry()
  asked[2]!.reply(['c'])
  await settled()
  void loadMore()
  expect(asked.map(({ page }) => page)).toEqual([1, 2, 2])
  expect(rows.value).toEqual(['a', 'b', 'c'])
  expect(ended.value).toBe(true)
})

// One row against a limit of 2 ends the list at once, so the failing reload starts from an ended
// state. Its rows must outlive the failure, and the retry must replace them, not add to them.
test('a reload that failed can be tried again, also where the list had ended', async () => {
  const { asked, rows, reload, retry } = list()
  void reload()
  asked[0]!.reply(['a'])
  await settled()
  void reload()
  asked[1]!.fail()
  await settled()
  expect(rows.value).toEqual(['a'])
  void retry()
  asked[2]!.reply(['b'])
  await settled()
  expect(rows.value).toEqual(['b'])
})

test('a sort that fails leaves the rows, and a second try asks for the order that was chosen', async () => {
  const load = vi.fn(async () => ({ data: ['a'] }) as never)
  const { list, sortBy } = useProductList<string>(load, SORT_KEYS)
  await list.reload()
  // Rejects just the next call, which is the one sortBy makes; the retry falls back to the
  // resolving loader. The closing check proves that the retry carries the new sort and page 1, not
  // the order that the visible rows still have.
  load.mockRejectedValueOnce('系统繁忙')
  sortBy(SORT_KEYS[1]!)
  await settled()
  expect(list.rows.value).toEqual(['a'])
  await list.retry()
  expect(load).toHaveBeenLastCalledWith({ queryType: 'price', sortType: 'asc', page: 1, limit: 10 })
})

test('rows of an earlier visit stay until the first reply, and without one', async () => {
  const load = vi.fn(async () => ['new'])
  const { rows, reload } = usePagedList<string>({ load, known: ['old'] })
  load.mockRejectedValueOnce('系统繁忙')
  await reload()
  expect(rows.value).toEqual(['old'])
  await reload()
  expect(rows.value).toEqual(['new'])
})

const upTo = (most: number) => (limit: number) => Math.min(most, limit)
function refuseLarge(limit: number) {
  if (limit > 20) throw '参数错误'
  return limit
}
// Each row names a server's habit, a change made after loading, and the requests one renewal may
// cost. At 20 a page, 291 rows take fifteen pages (14 × 20 = 280, then 11), which is the 15 in the
// sums. With 30 rows a page whatever is asked, nine full pages and a tenth with 21 rows make the
// 10.
test.each([
  ['stayed as it was', upTo(100), (rows: number[]) => rows, 4],
  ['got rows on top', upTo(100), (rows: number[]) => [-2, -1, ...rows], 4],
  ['lost many', upTo(100), (rows: number[]) => rows.slice(30), 4 + 15],
  ['lies on a server that gives few rows at a time', upTo(50), (rows: number[]) => rows, 4 + 15],
  ['lies on a server with pages of its own size', () => 30, (rows: number[]) => rows, 10],
  ['lies on a server that refuses large pages', refuseLarge, (rows: number[]) => rows, 4 + 15],
])('a renewal of a long list that %s has all its rows', async (_, sizeOf, change, requests) => {
  let server = Array.from({ length: 291 }, (_, row) => row)
  // Async, so that what refuseLarge throws becomes a rejected promise, as a failed request would.
  // It reads `server` at call time and therefore sees the changed rows during the renewal.
  const load = vi.fn(async (page: number, limit: number) => {
    const size = sizeOf(limit)
    return server.slice((page - 1) * size, page * size)
  })
  const { rows, ended, loadMore, renew } = usePagedList<number>({ load, limit: 20 })
  while (!ended.value) await loadMore()
  server = change(server)
  // Forgets the calls of the first loading but keeps the loader's behaviour, so the next check
  // counts the renewal alone.
  load.mockClear()
  await renew()
  expect(load).toHaveBeenCalledTimes(requests)
  // Going on after a renewal must neither repeat nor skip a row, wherever the renewal has left the
  // page position.
  await loadMore()
  expect(rows.value).toEqual(server)
})

// The limit is 2. "short" ends on fewer rows than that, "empty" only on no rows, and "count" when
// the rows held reach the total in the reply: one of 2 goes on, two of 2 ends.
test.each([
  ['short', ['a'], true],
  ['short', ['a', 'b'], false],
  ['empty', ['a'], false],
  ['empty', [], true],
  ['count', { list: ['a'], count: 2 }, false],
  ['count', { list: ['a', 'b'], count: 2 }, true],
] as const)('by "%s" the reply %o is the last: %s', async (ends, reply, last) => {
  const { asked, ended, reload } = list(ends)
  void reload()
  asked[0]!.reply(reply)
  await settled()
  expect(ended.value).toBe(last)
})

test('a countdown goes by the clock, also when the phone has held its timers back', () => {
  vi.useFakeTimers()
  const ended = vi.fn()
  const scope = effectScope()
  const { left, start } = scope.run(() => useCountdown(ended, 1))!
  start(60)
  vi.advanceTimersByTime(2000)
  expect(left.value).toBe(58)
  // Moves the clock without firing a timer. The next tick must then count 2 + 50 + 1 = 53 seconds
  // gone and show 7, where counting ticks would show 57.
  vi.setSystemTime(Date.now() + 50_000)
  vi.advanceTimersByTime(1000)
  expect(left.value).toBe(7)
  vi.advanceTimersByTime(7000)
  // Zero is shown for a full second before the callback runs: here after 60 seconds, the callback
  // at 61.
  expect(left.value).toBe(0)
  expect(ended).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(ended).toHaveBeenCalledOnce()
  start(Number(undefined)) // the server has named no time
  vi.advanceTimersByTime(9000)
  expect([left.value, ended.mock.calls.length, vi.getTimerCount()]).toEqual([0, 2, 0])
  start(5)
  // Stopping the scope must end the running countdown; otherwise the callback would come a third
  // time.
  scope.stop()
  vi.advanceTimersByTime(9000)
  expect(ended).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
