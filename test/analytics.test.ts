/*
 * Checks which requests the analytics service posts, at what time and with what content. A stubbed
 * `fetch` notes each request in `sent` with the moment of the fake clock and replies with whatever
 * `answer` yields, which a test may replace. Tests trigger something, move the clock with
 * `seconds` and only then read `sent`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

type Event = Record<string, unknown>
/**
 * Only a type: it loads nothing, so the service first runs when `beforeEach` imports it.
 */
type Analytics = typeof import('@/services/analytics')

let sent: { action: string; event: Event; at: number }[]
let answer: () => Promise<Response>
let analytics: Analytics

/** Each test has a run of the app of its own. */
beforeEach(async () => {
  vi.useFakeTimers()
  // Without this the import below would hand back the module already loaded, with the state the
  // test before left in it.
  vi.resetModules()
  sent = []
  answer = async () => Response.json({ status: 200 })
  vi.stubGlobal('fetch', (url: string, { body }: { body: string }) => {
    sent.push({ action: url.split('/pa/log/')[1]!, event: JSON.parse(body), at: Date.now() })
    return answer()
  })
  analytics = await import('@/services/analytics')
  analytics.startAnalytics()
})
afterEach(() => vi.useRealTimers())

const clicks = (...names: string[]) => {
  for (const event of names) analytics.erpTrigger('event/count', { event })
}
/**
 * The async variant lets promise callbacks run between timers, so an answer that arrives can set
 * the next timer within the same stretch.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)
const sentEvents = () => sent.filter(({ action }) => action === 'event/count').map(({ event }) => event.event)

test('off until the server switches it on, and then one event at a time', async () => {
  clicks('lost')
  analytics.setIsErpOpen('1', 42)
  clicks('a', 'b', 'c')
  await seconds(10)
  expect(sentEvents()).toEqual(['a', 'b', 'c'])
  // `slice(1)` shifts the index by one, so `sent[index]` is the request before. Just two pauses
  // also show that nothing but the three clicks was sent.
  const pauses = sent.slice(1).map(({ at }, index) => at - sent[index]!.at)
  expect(pauses).toEqual([400, 400])
})

test('a refused event goes to the back of the queue, three times in all, always the same', async () => {
  analytics.setIsErpOpen(1, 42)
  // The stub pushes a request before it calls `answer`, so the last entry is the one being
  // answered. The refusal stands in the body; the HTTP status stays 200.
  answer = async () => Response.json({ status: sent.at(-1)!.event.event === 'refused' ? 501 : 200 })
  clicks('refused', 'b')
  await seconds(10)
  expect(sentEvents()).toEqual(['refused', 'b', 'refused', 'refused'])
  const attempts = sent.filter(({ event }) => event.event === 'refused')
  expect(new Set(attempts.map(({ event }) => `${event.request_id} ${event.timestamp}`)).size).toBe(1)
})

test('a log server that hangs delays the next event by two seconds only', async () => {
  analytics.setIsErpOpen(1, 42)
  answer = () => new Promise(() => {})
  clicks('hangs', 'next')
  await seconds(4)
  expect(sentEvents()).toEqual(['hangs', 'next'])
  // The two seconds of waiting plus the usual pause of 400 ms.
  expect(sent[1]!.at - sent[0]!.at).toBe(2400)
})

// Ids of seven digits lose their million: 1234567 is told as '234567' and '1000012' as '12'. A
// missing or empty `erp_id` becomes '0'.
test.each([
  [
    { product_id: 1234567, erp_id: 'rkbox_1234567' },
    { product_id: '234567', erp_id: 'rkbox_1234567' },
  ],
  [{ product_id: '1000012' }, { product_id: '12', erp_id: '0' }],
  [
    { product_id: 0, erp_id: '' },
    { product_id: 0, erp_id: '0' },
  ],
])('of a product %o it tells %o', async (record, told) => {
  analytics.setIsErpOpen(1, 42)
  analytics.erpTrigger('product/action', record)
  await seconds(2)
  expect(sent[0]!.event).toMatchObject(told)
})

test('the app is opened once by a guest and once by each user who logs in', async () => {
  analytics.setIsErpOpen(1, null)
  await seconds(5)
  analytics.erpLogin(42)
  analytics.erpLogin(42)
  analytics.erpLogout()
  analytics.erpLogin(42)
  await seconds(5)
  // The second login of 42 in a row adds nothing, but the one after the logout counts again.
  const openings = sent.filter(({ action }) => action === 'client/open').map(({ event }) => event.user)
  expect(openings).toEqual(['0', 42, 42])
})

test.each([
  [
    { action: 'erp', data: { erp_action: 'product/action', info: { action: 'visit', productId: 7, origin: 'x' } } },
    ['product/action', { action: 'visit', is_mh: 0, product_id: '7', erp_id: '0', origin: 'x' }],
  ],
  [
    { action: 'erp', data: { erp_action: 'event/count', info: { event: 'tap' } } },
    ['event/count', { event: 'tap', param: '' }],
  ],
  [
    { action: 'kabaoDetailNew', data: { id: 1822 } },
    ['product/action', { action: 'visit_card', is_mh: 1, erp_id: 'rkbox_1822', origin: 'pk_room' }],
  ],
  [{ action: 'erp', data: { erp_action: 'client/open', info: {} } }, undefined],
])('a web page in the app reports %o', async (arg, told) => {
  const { hearWebPages } = await import('@/shell/webMessages')
  const { emitEvent } = await import('@/platform/events')
  hearWebPages()
  analytics.setIsErpOpen(1, 42)
  emitEvent('web_message', { data: { data: { name: 'postMessage', arg } }, origin: 'https://partner.example' })
  await seconds(2)
  // Where `told` is undefined, nothing at all may have been sent.
  expect(sent.map(({ action, event }) => [action, event])).toEqual(
    told ? [[told[0], expect.objectContaining(told[1])]] : [],
  )
})
