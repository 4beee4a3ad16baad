/*
 * Pins down the method, path and body with which the API functions reach `fetch`. The transport is
 * started anew for each test with a fixed address, and the stub reports every request to `sent` as
 * one line, such as "GET content/article/detail/7", plus the parsed body. Its HTTP status stays
 * 200; tests change only the `status` inside the JSON, which decides between success and failure.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { pushBindCid, wechatLogin } from '@/api/account'
import { compare, getSubMenuList } from '@/api/app'
import { getOpenCardDetail, getTeamList, openCardNumInfo } from '@/api/breaks'
import { orderCancel, orderPay } from '@/api/checkout'
import { uploadOpenCardVideoApi } from '@/api/console'
import { getARewardOpenProductList } from '@/api/draws'
import { getInformationDetail } from '@/api/home'
import { livePlayBack } from '@/api/live'
import { orderRevoke } from '@/api/orders'
import { goldsChange } from '@/api/points'
import { startTransport } from '@/api/request'
import { recStoreGift, sendGift } from '@/api/warehouse'

const sent = vi.fn()
let status = 200

beforeEach(() => {
  sent.mockClear()
  status = 200
  vi.stubGlobal('fetch', async (url: string | URL, { method = 'GET', body }: RequestInit = {}) => {
    // Decoded and without the common prefix, so that the tables can spell paths plainly. A request
    // without a body reports undefined.
    sent(
      `${method} ${decodeURIComponent(String(url)).replace('http://server/api/', '')}`,
      body && JSON.parse(String(body)),
    )
    return new Response(JSON.stringify({ status, message: '不行', data: null }))
  })
  const nothing = () => {}
  startTransport({
    address: 'http://server',
    legacyAddress: 'http://legacy',
    headers: () => ({}),
    log: nothing,
    logReplies: false,
    hasLogin: () => true,
    onUserRecord: nothing,
    onExpired: nothing,
    onClosed: nothing,
    onRealName: nothing,
  })
})

// Name, call, expected request and expected body. Rows without a body demand that none is sent,
// while a POST without fields still sends {}. An empty argument stays in the query as
// "team_type=", whereas a missing one gets its default, as in "cart_id=0".
test.each<[string, () => Promise<unknown> | undefined, string, unknown?]>([
  ['an argument in the path', () => getInformationDetail(7), 'GET content/article/detail/7'],
  ['an argument in a query', () => getSubMenuList(7), 'GET common/secondMenus?group_data_id=7'],
  ['an empty argument in a query', () => getTeamList(3, ''), 'GET store/product/getTeamList?product_id=3&team_type='],
  ['a missing argument', () => getOpenCardDetail(5), 'GET store/product/openCardDetail/5?cart_id=0'],
  ['a break of cards', () => openCardNumInfo(5), 'GET store/product/openCardNumInfo/5'],
  ['a lucky box', () => openCardNumInfo(5, '1'), 'GET store/product/fuBoxNumInfo/5'],
  [
    'the kind first',
    () => uploadOpenCardVideoApi(0, { product_id: 1, record_url: 'u' }),
    'POST store/product/uploadOpenCardVideo',
    { product_id: 1, record_url: 'u' },
  ],
  ['a field moved into the path', () => goldsChange({ id: 12 }), 'POST user/userExtra/exchangeGoldGoods/12', {}],
  [
    'the usual page size',
    () => getARewardOpenProductList(7, 2),
    'GET user/getARewardOpenProductList/7?page=2&limit=20',
  ],
  [
    'a query as a text',
    () => livePlayBack('?product_id=3&page=1&limit=20'),
    'GET store/product/livePlayBack?product_id=3&page=1&limit=20',
  ],
  ["a break's unpaid order", () => orderCancel(4), 'POST order/cancel/4', {}],
  ['a paid order', () => orderRevoke(4), 'POST order/revoke/4', {}],
  [
    'paying a break',
    () => orderPay(4, { type: 'a', return_url: 'b' }),
    'POST order/pay/4',
    { type: 'a', return_url: 'b' },
  ],
  ['a gift', () => sendGift(9, { store_id: 1, num: 2 }), 'POST store/product/send_gift/9', { store_id: 1, num: 2 }],
])('%s', async (_, call, request, body) => {
  await call()
  expect(sent).toHaveBeenCalledExactlyOnceWith(request, body)
})

// Each of these would change the address if pasted in: "1?x=2" would begin a query, and "%2e%2e"
// counts as ".." when a URL is parsed. The refusal must come before `fetch`, hence the second
// check.
test.each(['../sell_all', 'a/b', '', '1?x=2', '%2e%2e'])('an id like "%s" never becomes another path', async (id) => {
  await expect(recStoreGift(id)).rejects.toBe('请求参数有误')
  expect(sent).not.toHaveBeenCalled()
})

test('without an address for messages nothing is sent', () => {
  // The result is undefined itself, not a promise of it, so there is nothing to await.
  expect(pushBindCid('')).toBeUndefined()
  expect(sent).not.toHaveBeenCalled()
})

test('a login that needs a phone is an answer, not a failure', async () => {
  status = 470
  // The same 470 resolves here but rejects with the server's message in the next call.
  await expect(wechatLogin({ code: 'c' })).resolves.toMatchObject({ status: 470 })
  await expect(getInformationDetail(1)).rejects.toBe('不行')
})

// Parts are compared as numbers: 9 is less than 10, though as text "2.9" would come after "2.10".
// A missing part counts as 0, so "3" equals "3.0".
test.each([
  ['2.9', '2.10', -1],
  ['3.0', '3', 0],
  ['10.1', '9.9', 1],
])('version %s against %s', (a, b, result) => expect(compare(a, b)).toBe(result))
