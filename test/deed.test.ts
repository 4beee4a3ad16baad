/*
 * Tests a purchase that must not be made twice, even when its reply is lost or late. A small shop
 * takes points and counts what it sold, and `way` decides how it misbehaves. After a lost reply
 * the purse is compared with the price to learn whether the purchase took place. Fake timers move
 * requests and lookups along, and the tests compare what the shop sold with what the user was
 * told.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { type Answer, startTransport } from '@/api/request'
import { purseProof } from '@/composables/purseProof'
import { useDeed } from '@/composables/useDeed'
import { dialogs } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { commit } from '@/store/app'

vi.mock('@/platform/pages', async () => {
  // Imported inside the factory, because vi.mock is moved above this file's imports.
  const { shallowRef } = await import('vue')
  const topPage = shallowRef<unknown>()
  return { usePage: () => topPage.value, topPage, pageStack: () => [topPage.value] }
})

/** A shop that takes ten points for each piece. */
let purse = 0
let sold = 0
type Way = 'answers' | 'loses the reply' | 'refuses' | 'loses the request' | 'is slow' | 'hangs'
let way: Way = 'answers'
const UNKNOWN = '请到仓库查看'

function take() {
  purse -= 10
  sold++
}
async function sell(): Promise<Answer> {
  // Answers come after one second, a hanging request after sixty.
  await new Promise((done) => setTimeout(done, way === 'hangs' ? 60_000 : 1000))
  if (way === 'refuses') return { status: 400, message: '库存不足', data: null }
  if (way === 'loses the request') return undefined
  if (way === 'is slow' || way === 'hangs') {
    // The points go 8 seconds after the reply was given up: at second 9 for the slow server, at 68
    // for the hanging one.
    setTimeout(take, 8000)
    return undefined
  }
  take()
  return way === 'answers' ? { status: 200, message: '', data: 'card' } : undefined
}

/** Somebody opens the shop's page, anew each time. */
function open(hasProof = true) {
  // A new object on top means that any page opened before is no longer the one on show.
  Object.assign(topPage, { value: { id: Math.random() } })
  const done = vi.fn()
  const renew = vi.fn()
  const ends = vi.fn()
  const deed = useDeed({
    about: () => 'buy',
    send: sell,
    ...(hasProof && {
      proof: purseProof(
        async () => purse,
        () => 10,
      ),
    }),
    ends,
    success: '兑换成功',
    show: done,
    unknown: { text: UNKNOWN },
    renew,
  })
  return { buy: () => void deed.run(), done, ends, renew }
}
/**
 * The async form lets awaited promises run between the timers; without it the purchase would stop
 * at its first await.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
let said: (string | undefined)[] = []
// Sync, so that a note which is replaced or cleared within the same tick is recorded too. `told`
// then skips the empty entries that a vanishing note leaves.
watch(
  () => dialogs.note?.text,
  (text) => said.push(text),
  { flush: 'sync' },
)
const told = () => said.findLast(Boolean)

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  startTransport({ headers: () => ({}) } as never)
  commit.SETUID(1)
  purse = 100
  sold = 0
  way = 'answers'
  said = []
})

// When the reply is lost, the purse has gone from 100 to 90, which matches the price of 10 and
// counts as success. When the request is lost it is still 100 and the outcome stays unknown. The
// doubled buy must send one request in each case.
test.each<[Way, number, string | undefined]>([
  ['answers', 1, undefined],
  ['loses the reply', 1, undefined],
  ['refuses', 0, '库存不足'],
  ['loses the request', 0, UNKNOWN],
])('the server %s: it is told truly, with new figures', async (what, pieces, words) => {
  way = what
  const { buy, done, renew } = open()
  buy()
  buy()
  await pass(4)
  expect([sold, done.mock.calls.length]).toEqual([pieces, pieces])
  expect(renew).toHaveBeenCalledOnce()
  expect(told()).toBe(words)
})

test('a second page sends nothing while the first waits, and who has left hears of the end', async () => {
  const first = open()
  first.buy()
  const second = open()
  second.buy()
  expect(told()).toContain('正在确认')
  await pass(1)
  expect(told()).toBe('兑换成功')
  // The first page is no longer on top, so it may not show its result; its `ends` still runs, and
  // the user gets the success text as a note.
  expect(first.done).not.toHaveBeenCalled()
  expect(first.ends).toHaveBeenCalledOnce()
  expect(sold).toBe(1)
})

test('what was unknown is looked up before the next try, also after a reload, and only for the same user', async () => {
  way = 'loses the request'
  open().buy()
  await pass(4)
  purse -= 10 // it reaches the server after all
  way = 'answers'

  commit.SETUID(2)
  open().buy()
  await pass(1)
  expect(sold).toBe(1)

  // Both users share this one variable. User 2's purchase has brought it down to 80, so it is set
  // back to what user 1 would find: 100 less the 10 that arrived late.
  purse = 90
  commit.SETUID(1)
  const again = open()
  again.buy()
  await pass(1)
  expect(told()).toContain('上次的提交已成功')
  expect(sold).toBe(1)
  again.buy()
  await pass(1)
  expect(sold).toBe(2)
})

// Three tries in turn: the first ends unknown, the second comes before the points have gone and is
// told to wait, the third finds them gone and reports the earlier success. The shop has sold one
// piece throughout.
test.each<[Way, number]>([
  ['is slow', 4],
  ['hangs', 63],
])('a request that may still be on its way is not sent again: the server %s', async (what, seconds) => {
  way = what
  const { buy } = open()
  buy()
  await pass(seconds)
  expect(told()).toBe(UNKNOWN)
  buy()
  await pass(4)
  expect(told()).toContain('还在确认中')
  await pass(4)
  buy()
  await pass(4)
  expect(told()).toContain('上次的提交已成功')
  expect(sold).toBe(1)
})

// The second case sets the clock an hour back, so the time since the first try comes out negative.
// That must not block the user until the clock has caught up.
test.each([
  ['after a minute', 60_000],
  ["when the phone's clock was ahead and is right again", -3_600_000],
])('what was not done can be tried again %s', async (_, later) => {
  way = 'loses the request'
  const { buy } = open()
  buy()
  await pass(4)
  way = 'answers'
  vi.setSystemTime(Date.now() + later)
  buy()
  await pass(4)
  expect(sold).toBe(1)
})

test('without a network nothing is sent', async () => {
  const away = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const { buy } = open()
  buy()
  await pass(4)
  away.mockRestore()
  expect(told()).toContain('网络异常')
  // Sells within one second, so the offline try must not have left anything behind that would
  // first be looked up.
  buy() // nor is there anything to wait for
  await pass(1)
  expect(sold).toBe(1)
})

// An income of 3 makes the purse 103, neither the old 100 nor the expected 90, so it proves
// nothing. The question is then put to the user, and a refusal sends nothing.
test.each([
  ['there is no proof', false, 0],
  ['the purse has changed otherwise too', true, 3],
])('where %s, the user decides about a second try', async (_, hasProof, income) => {
  way = 'loses the request'
  const { buy } = open(hasProof)
  buy()
  await pass(4)
  purse += income
  buy()
  await pass(0)
  expect(dialogs.modals).toHaveLength(1)
  dialogs.modals[0]!.answer(false)
  await pass(1)
  expect(told()).toBe(UNKNOWN)
  expect(sold).toBe(0)
})
