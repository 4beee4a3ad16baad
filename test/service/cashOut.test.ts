/*
 * Tests how a request for money survives a lost reply, with the service calls mocked. file sends
 * the request, and filedBefore then looks in the list of records for the one whose fate is
 * unknown. The kind of failure decides: a network error leaves the request open, a refusal by the
 * server settles it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createExtractApi, withdrawListtApi } from '@/api/service'
import { file, filedBefore } from '@/pages/service/cashOut/filing'
import { typedAmount } from '@/utils/text'

vi.mock('@/api/service', () => ({ createExtractApi: vi.fn(), withdrawListtApi: vi.fn() }))

/**
 * Newest first: two prices get the times 2 and 1.
 */
const records = (...prices: string[]) =>
  vi.mocked(withdrawListtApi).mockResolvedValue({
    status: 200,
    message: '',
    data: {
      list: prices.map((extract_price, at) => ({ extract_price, create_time: `${prices.length - at}`, status: 0 })),
    },
  })
const request = { alipay_code: 'a', real_name: 'b', extract_price: '12.5' }

// An open request outlasts a call, so a leftover would disturb the next test.
beforeEach(() => localStorage.clear())
afterEach(() => vi.resetAllMocks())

test.each([
  ['abc12', '12'],
  ['1..5', '1.5'],
  ['00.5', '0.5'],
  ['0012', '12'],
  ['12.345', '12.34'],
  ['1.2.3', '1.2'],
  ['.', ''],
  ['0', '0'],
])('%s is typed as %s', (text, amount) => expect(typedAmount(text)).toBe(amount))

test('a request whose reply was lost counts as filed once its record is there', async () => {
  const lost = { errMsg: 'request:fail' }
  records('30.00')
  vi.mocked(createExtractApi).mockRejectedValue(lost)
  await expect(file(request)).rejects.toBe(lost)
  await expect(filedBefore()).rejects.toContain('确认中') // it may still be on its way
  records('12.50', '30.00')
  // The record says 12.50 and the request 12.5, so they are matched by amount and not as text.
  expect(await filedBefore()).toBe('12.5')
  expect(await filedBefore()).toBeUndefined() // the next one is a new one
})

test('a refused request can be tried again at once', async () => {
  records('30.00')
  vi.mocked(createExtractApi).mockRejectedValue('提现金额有误')
  await expect(file(request)).rejects.toBe('提现金额有误')
  expect(await filedBefore()).toBeUndefined()
})
