/*
 * Checks which page, if any, an address leads to: a link clicked in the app, one from outside, the
 * address a visitor arrives with, a web address or a shared text. The functions that change pages
 * are replaced by spies that write each call into one shared list, and the tests compare that list
 * with the moves they expect. Routes and tabs come from the app's real tables, so a renamed page
 * shows up here. The list is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { pageUrl, parsePageUrl, type Query } from '@/platform/address'

// All other settings stay real; shop.example is the one host on the list during these tests.
vi.mock('@/config/app', async (original) => ({ ...(await original<object>()), TRUSTED_HOSTS: ['shop.example'] }))
// The tables are imported within the factory because vi.mock is lifted above the imports of the
// file.
vi.mock('@/platform/pages', async () => {
  const { routes } = await import('@/routes')
  const { TABS } = await import('@/config/tabs')
  // Each of these becomes a spy that notes its name and arguments. push returns the new length,
  // which is above 0, so every move reports success to the caller.
  const moves = ['openPage', 'redirectPage', 'relaunch', 'switchTab']
  return {
    ...Object.fromEntries(
      moves.map((move) => [move, vi.fn(async (...to: unknown[]) => moved.push([move, ...to]) > 0)]),
    ),
    // Only a route's own key counts, so a word that every object inherits, like "constructor", is
    // no page.
    isRoute: (route: string) => Object.hasOwn(routes, route),
    isTab: (route: string) => TABS.some((tab) => tab.route === route),
    topPage: { value: undefined },
  }
})
/**
 * Hoisted like the mocks that write into it, so that the list is there before any of them can be
 * called.
 */
const moved = vi.hoisted((): unknown[][] => [])

const { clickScheme, openWeb, pageForVisitor, sharedTarget } = await import('@/services/links')
const { openProduct } = await import('@/services/openers')
const { globalData } = await import('@/store/global')
// Emptied in place, since the spies keep writing into this very array.
beforeEach(() => void moved.splice(0))

/** Whether a query was handed over by itself or within an address tells nothing. */
const addresses = (moves: unknown[][]) =>
  moves.map(([move, to, more]) => {
    const { route, query } = parsePageUrl(String(to))
    return [move, pageUrl(route, { ...query, ...(more as Query) })]
  })

const WEB_PAGE = 'pages/users/official/index'
/**
 * The live cases below change single fields of this record, such as living: 0.
 */
const ITEM = { product_id: 5, product_type: 11, mer_id: 3, living: 1 }

// An address that merely contains "http" leads nowhere, nor does one of the own origin that names
// no page. A tab is reached by switchTab, but with a query, as in giftid=7, by relaunch. Other web
// addresses open inside the web page, which gets them as webSrc.
test.each([
  [undefined, []],
  ['javascript:alert(document.cookie)//http://', []],
  ['data:text/html,http', []],
  ['/pages/nobody/knows?to=http://a.example', []],
  [`${location.origin}/evil.html`, []],
  [`${location.origin}/pages/goods_details/index?id=5`, [['openPage', '/pages/goods_details/index?id=5']]],
  [
    '/pages/goods_details/index?from=http://a.example',
    [['openPage', '/pages/goods_details/index?from=http://a.example']],
  ],
  ['/pages/user/index', [['switchTab', '/pages/user/index']]],
  ['/pages/user/index?giftid=7', [['relaunch', '/pages/user/index?giftid=7']]],
  ['https://any.example/a?b=1', [['openPage', WEB_PAGE, { webSrc: 'https://any.example/a?b=1' }]]],
])('%s in the app', async (link, moves) => {
  await clickScheme(link)
  expect(addresses(moved)).toEqual(addresses(moves))
})

test.each([
  ['https://any.example/a', []],
  ['https://shop.example.evil.example/', []],
  ['https://shop.example/a', [['openPage', WEB_PAGE, { webSrc: 'https://shop.example/a' }]]],
  [`/${WEB_PAGE}?webSrc=https%3A%2F%2Fany.example`, []],
  ['/pages/users/payurl/index?payUrl=//any.example/a', []],
  ['/pages/directPay/directPay?action=hlbpay&payData={"request_url":"https://any.example/a"}', []],
  ['/pages/live/room/live_room?productId=5&roomType=0', []],
  [
    '/pages/live/room/live_room?productId=5&roomType=1',
    [['openPage', '/pages/live/room/live_room?productId=5&roomType=1']],
  ],
  [
    '/pages/live/room/live_playback?productId=5&video_url=https://any.example/a',
    [['openPage', '/pages/live/room/live_playback?productId=5&video_url=https://any.example/a']],
  ],
  ['/pages/goods_details/index?id=5&time=12:30', [['openPage', '/pages/goods_details/index?id=5&time=12:30']]],
  ['/pages/share/cashOutOver?price=9999', [['openPage', '/pages/share/index']]],
  [
    '/pages/users/user_verified/verified_error?id=5&result=骗子&title=骗子&items=["a"]&msg=骗子&orderPrice=1&orderPayType=骗子',
    [['openPage', '/pages/users/user_verified/verified_error?id=5']],
  ],
])('%s from outside', async (link, moves) => {
  // The second argument picks the stricter rules; the table before leaves it out.
  await clickScheme(link, 'outside')
  expect(addresses(moved)).toEqual(addresses(moves))
})

// The page may stand in the path or behind the #, and the one behind the # wins: "from=chat"
// before it is lost, product_id=5 after it is kept. Pages that report a result are exchanged for a
// neutral one, and texts or pictures are cut from the query. Undefined means that the address
// names no page to start on, as with the id of 4000 digits.
test.each([
  ['/pages/goods_details/index?id=5', '/pages/goods_details/index?id=5'],
  ['/#/pages/goods_details/index?id=5', '/pages/goods_details/index?id=5'],
  ['/?from=chat#/pages/tear_down_card/index?product_id=5', '/pages/tear_down_card/tear_down_card_details?product_id=5'],
  [`/#/${WEB_PAGE}?webSrc=https%3A%2F%2Fany.example`, undefined],
  ['/pages/manghe/mangheDetail/pointPayStatus?payPoint=9999', '/pages/users/warehouse/warehouse'],
  ['/#/pages/live/index?product_id=5', '/pages/live/index?product_id=5'],
  ['/#/pages/share/index?page_type=2', undefined],
  ['/pages/share/index', '/pages/share/index'],
  ['/pages/share/cashOuting?price=9999', '/pages/share/index'],
  ['/pages/users/user_verified/verified_result', '/pages/users/user_setting/index'],
  [
    '/pages/tear_down_card/show_card_swiper?images=["https://any.example/a.png"]',
    '/pages/tear_down_card/show_card_swiper',
  ],
  [
    '/pages/tear_down_card/tear_down_card_publicity?product_id=5&type=1&pageType=2&barTitle=骗子&source={"secret_arr":["骗子"]}',
    '/pages/tear_down_card/tear_down_card_publicity?product_id=5&type=1',
  ],
  [
    '/pages/tear_down_card/my_card/details?page_type=1&source={"product_name":"骗子"}',
    '/pages/tear_down_card/my_card/details?page_type=1',
  ],
  ['/pages/users/user_info/bindWechatNum?wechat=nobody', '/pages/users/user_info/bindWechatNum'],
  [`/pages/goods_details/index?id=${'5'.repeat(4000)}`, undefined],
  [
    '/pages/live/room/live_end?machineName=骗子&machineIcon=https://any.example/a&mer_id=3',
    '/pages/live/room/live_end?mer_id=3',
  ],
])('a visitor of %s', (address, page) => expect(pageForVisitor(address)).toBe(page))

// What is already encoded stays so (%2F), new values are encoded (ü becomes %C3%BC), an undefined
// value is left out, and the query goes in before the #. A row without a third entry must be
// refused.
test.each([
  ['https://any.example/a?b=%2F', { c: '/ü&', d: undefined }, 'https://any.example/a?b=%2F&c=%2F%C3%BC%26'],
  ['http://any.example/店#top', { c: 1 }, 'http://any.example/%E5%BA%97?c=1#top'],
  ['weixin://any.example/', {}],
  ['', {}],
])('the web address %s with %j', async (address, query, webSrc?: string) => {
  expect(await openWeb(address, query)).toBe(webSrc !== undefined)
  // Compared without merging, so the address has to be handed over beside the page as webSrc.
  expect(moved).toEqual(webSrc ? [['openPage', WEB_PAGE, { webSrc }]] : [])
})

/**
 * The link follows ordinary words, as in a chat message. The record is encoded because its values
 * may hold an & of their own, like the video address below.
 */
const live = (item: object) => `看直播 rozediveda://x?rules=live_room&param=${encodeURIComponent(JSON.stringify(item))}`
/**
 * What the live room gets for ITEM: product_id is passed on as productId.
 */
const room = { pageType: 1, roomType: 1, productId: 5, mer_id: 3 }

// With living: 1 the room opens, with living: 0 and a video its recording, and with living: 0
// alone the product's own page. A record that is no valid JSON leads nowhere and throws nothing.
test.each([
  ['an app link', `rozediveda://${location.origin}/?url=/pages/user/index`, [['switchTab', '/pages/user/index']]],
  ['a live break', live(ITEM), [['openPage', 'pages/live/room/live_room', room]]],
  [
    'its recording',
    live({ ...ITEM, living: 0, video_url: 'https://v.example/1?a=b&c' }),
    [
      [
        'openPage',
        'pages/live/room/live_playback',
        { pageType: 1, productId: 5, video_url: 'https://v.example/1?a=b&c' },
      ],
    ],
  ],
  [
    'a break that is over',
    live({ ...ITEM, living: 0, product_type: 6 }),
    [['openPage', 'pages/motordetail/motordetail', { product_id: 5 }]],
  ],
  ['a broken record', 'rozediveda://x?rules=live_room&param={', []],
  ['something else', 'rozediveda://x?rules=else', []],
])('a shared text leads to %s', async (_, text, moves) => {
  // The target is a function that makes the move, or nothing when the text leads nowhere.
  await sharedTarget(text)?.()
  expect(addresses(moved)).toEqual(addresses(moves))
})

test('where lives are hidden, a product opens in place of its live room', async () => {
  // The store is not set back afterwards, so a test added below this one would run with lives
  // hidden too.
  globalData.is_hide_live_telecast = '1'
  await openProduct({ ...ITEM, is_live: 1 })
  expect(moved).toEqual([['openPage', 'pages/tear_down_card/fuhe/tear_down_card_fuhe_details', { product_id: 5 }]])
})
