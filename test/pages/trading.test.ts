/*
 * Checks the trading pages: how a listing's age and demand are worded, what its button says and
 * does, and how goods for points are sorted, narrowed and loaded. The product list comes from a
 * mock that is reset before each test, so each test sets its own answers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { getProductslist, type MallGoods } from '@/api/mall'
import { publishedWithin, wantedBy } from '@/components/trading/listings'
import { usePointsGoods } from '@/components/trading/usePointsGoods'
import { actionsOf } from '@/pages/warehouse/trading/actions'
import { globalData } from '@/store/global'

vi.mock('@/api/mall', () => ({ getProductslist: vi.fn() }))
beforeEach(() => void vi.mocked(getProductslist).mockReset())

const HOUR = 3_600_000
// The limits belong to the shorter period: exactly 72 hours still reads 3 days, one millisecond
// more reads 7. After the last period nothing is said.
test.each([
  [-HOUR, '3天内发布'], // the phone's clock is behind
  [23 * HOUR, '今日发布'],
  [24 * HOUR + 1, '3天内发布'],
  [72 * HOUR, '3天内发布'],
  [72 * HOUR + 1, '7天内发布'],
  [8 * 24 * HOUR, ''],
])('%d ms after its publication a listing says "%s"', (age, text) => {
  expect(publishedWithin('2026-03-01 08:00:00', new Date(2026, 2, 1, 8).getTime() + age)).toBe(text)
})
test('a listing without a time says none', () => expect(publishedWithin('')).toBe(''))

// The number stops at 99, so the text can't grow longer.
test.each([
  [0, '抢先参与'],
  [99, '99人参与'],
  [100, '99人参与'],
])('%d want it: %s', (count, text) => expect(wantedBy(count)).toBe(text))

// A listing off the shelf outweighs the buyer's own state: -1 with 2 reads 商品已下架 and not 卖家已确认.
// State 0 reads as under review to its publisher alone.
test.each([
  ['publisher', 0, 0, '审核中', false],
  ['publisher', 1, 0, '商品已下架', false],
  ['publisher', 2, 0, '查看参与', true],
  ['other', 0, 0, '商品已下架', false],
  ['other', 2, 0, '我想要', true],
  ['other', 2, 1, '等待卖家应答', false],
  ['other', 2, 2, '卖家已确认', false],
  ['other', -1, 2, '商品已下架', false],
] as const)('the %s of a listing in state %d, wanted %d, reads %s', (who, product_status, user_status, title, acts) => {
  const listing = { product_status, user_status, is_publish_user: who === 'publisher' ? 1 : 0 } as const
  expect(actionsOf(listing)).toMatchObject({ title, acts, agreed: title === '卖家已确认' })
})

test('goods for points come by price and range, and end where all are hidden', async () => {
  // Hidden ids are texts while the goods carry numbers; 7 must match '7' all the same.
  globalData.not_mp_show_product_id = ['7']
  const page = (...ids: number[]) => ({
    status: 200,
    message: '',
    data: { list: ids.map((product_id) => ({ product_id }) as MallGoods) },
  })
  vi.mocked(getProductslist).mockResolvedValue(page(7, 8))
  const { list, byPrice, within } = effectScope().run(usePointsGoods)!
  await byPrice()
  await within(5)
  // Narrowing by range keeps the order chosen before and starts again at page 1.
  expect(vi.mocked(getProductslist).mock.lastCall![0]).toMatchObject({
    order: 'sell_price_desc',
    sell_price_on: 25_000,
    sell_price_off: 1_000_000_000,
    page: 1,
  })
  expect(list.rows.value.map(({ product_id }) => product_id)).toEqual([8])
  expect(list.ended.value).toBe(false)
  vi.mocked(getProductslist).mockResolvedValue(page(7))
  // This page holds hidden goods only. The list must end here, or it would go on asking without
  // ever showing more.
  await list.loadMore()
  expect(list.ended.value).toBe(true)
})
