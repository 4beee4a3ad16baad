/*
 * Checks where a failed price request leads the buyer. Each row gives one reply, and the test
 * compares which transport handler ran, what was told, and whether the goods are reported gone. An
 * expired login and a missing face check go to their handlers without a notice, while other
 * failures are told.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { orderConfirm } from '@/api/checkout'
import { startTransport, type TransportSetup } from '@/api/request'
import type { Purchase } from '@/components/draws/kinds'
import { usePrices } from '@/components/draws/usePrices'
import { toast } from '@/platform/dialogs'

vi.mock('@/api/checkout', () => ({ orderConfirm: { answer: vi.fn() } }))
vi.mock('@/api/app', () => ({ getconfig: async () => ({ data: {} }) }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/platform/pages', () => ({}))

const refusal = (status: number) => ({ status, message: 'words', data: null }) as never

// The last row has no `answer`, so the mock resolves to undefined, which is how a missing reply
// looks.
test.each([
  { of: 'an ended login opens the next', answer: refusal(410000), leads: 'onExpired', told: [], isGone: false },
  { of: 'a missing face check is asked for', answer: refusal(450), leads: 'onRealName', told: [], isGone: false },
  { of: 'what is sold out is gone', answer: refusal(400), told: ['words'], isGone: true },
  { of: 'without an answer it can be asked again', told: ['价格获取失败，请重试'], isGone: false },
])('a price check: $of', async ({ answer, leads, told, isGone }) => {
  const ways = { onExpired: vi.fn(), onRealName: vi.fn(), onClosed: vi.fn() }
  startTransport({ headers: () => ({}), ...ways } as unknown as TransportSetup)
  vi.mocked(orderConfirm.answer).mockResolvedValue(answer)
  vi.mocked(toast).mockClear()
  const gone = vi.fn()
  const purchase = { kind: 'pool', cart_id: 1, product: { product_id: 3501 }, sale: {}, num: 1 } as unknown as Purchase
  // The scope takes the place of a component, so that effects made by the composable have an
  // owner.
  const prices = effectScope().run(() => usePrices(purchase, gone))!
  await vi.waitFor(() => expect(prices.hasFailed.value).toBe(true))
  // Lists a name once for each call, so a handler that runs twice fails the check just as a wrong
  // one does.
  const led = Object.entries(ways).flatMap(([name, way]) => way.mock.calls.map(() => name))
  expect(led).toEqual(leads ? [leads] : [])
  expect(vi.mocked(toast).mock.calls.map(([text]) => text)).toEqual(told)
  expect(gone.mock.calls.length > 0).toBe(isGone)
})
