import { expect, test, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { changeCartNum, checkOrder } from '@/api/cart'
import { getOpenCardDetail } from '@/api/openCard'
import { getAddressList } from '@/api/user'
import { plus } from '@/components/checkout/counts'
import { useBreakOrder } from '@/pages/breaks/order/useBreakOrder'

vi.mock('@/platform/pages', () => ({
  onAnswer: vi.fn(),
  onShow: vi.fn(),
  useLeave: vi.fn(),
  answerSlot: vi.fn(),
  topPage: {},
}))
vi.mock('@/api/openCard', () => ({ getOpenCardDetail: vi.fn() }))
vi.mock('@/api/cart', () => ({ changeCartNum: vi.fn(), checkOrder: vi.fn() }))
vi.mock('@/api/user', () => ({ getAddressList: vi.fn() }))
vi.mock('@/api/public', () => ({ getconfig: () => Promise.reject() }))

const PRICE = 10
const reply = (data: unknown) => ({ status: 200, message: '', data }) as never
const later = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** A server whose cart holds `inCart` shares, and that takes its time. */
function open(inCart: number, refusesChange = false) {
  vi.mocked(getOpenCardDetail).mockResolvedValue(reply({ price: PRICE, fit_surplus_num: 9 }))
  vi.mocked(getAddressList).mockResolvedValue(reply({ list: [{ address_id: 1 }] }))
  vi.mocked(changeCartNum).mockImplementation(async (_, { cart_num }) => {
    if (refusesChange) throw '系统繁忙'
    await later(50)
    inCart = cart_num
    return reply(null)
  })
  vi.mocked(checkOrder).mockImplementation(async () => {
    const total = String(inCart * PRICE)
    const order = [{ mer_id: 1, coupon: [], order: { total_num: inCart, total_price: total, pay_price: total } }]
    await later(60)
    return reply({ order, order_price: total, total_price: total })
  })
  const order = effectScope().run(() => useBreakOrder({ product_id: '7', cart_id: '1' }))!
  const line = order.lines.value[0]!
  // Whatever comes late or fails: a price stands beside the count that it pays for, or there is none.
  const wrong: number[] = []
  watch(order.total, (total) => total !== undefined && total !== line.count * PRICE && wrong.push(total), {
    flush: 'sync',
  })
  const settled = async (count: number) => {
    await vi.waitFor(() => expect([line.count, order.total.value]).toEqual([count, count * PRICE]), 3000)
    expect(wrong).toEqual([])
  }
  return { order, line, settled }
}

test('a page that was loaded anew shows what its cart holds', async () => {
  await open(5).settled(5)
})

test('a tap during a slow price check', async () => {
  const { order, line, settled } = open(1)
  await settled(1)
  order.edit(line, plus)
  await later(80)
  order.edit(line, plus)
  await settled(3)
})

test('a change that the server refuses', async () => {
  const { order, line, settled } = open(2, true)
  await settled(2)
  order.edit(line, plus)
  await settled(2)
})
