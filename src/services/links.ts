import { getUserInfo } from '@/api/account'
import { SHARE_HOST, TRUSTED_HOSTS } from '@/config/app'
import { pageUrl, parsePageUrl, parseQuery, parseUrl, type Query, queryText } from '@/platform/address'
import { whileLoading } from '@/platform/dialogs'
import { isRoute, isTab, openPage, type RouteName, relaunch, switchTab, topPage } from '@/platform/pages'
import { globalData } from '@/store/global'
import { parseJson } from '@/utils/values'
import { breakPages } from './breakPages'
import { tellFailure } from './notices'
import { type LiveItem, openLive, WAREHOUSE } from './openers'

/**
 * Opens any page of the app by an address that the server has written, if there is such a page. A tab with a query begins
 * anew, so that it reads the query.
 */
export async function openAddress(address: string): Promise<boolean> {
  const { route, query } = parsePageUrl(address)
  if (!isRoute(route)) return false
  if (!isTab(route)) return openPage(route, query)
  return Object.keys(query).length ? relaunch(route, query) : switchTab(route)
}

/** A web address that may be shown in the app: http or https, and never the app itself, whose storage it could read. */
export function webAddress(text: string): URL | undefined {
  const url = parseUrl(text)
  return url && /^https?:$/.test(url.protocol) && url.origin !== location.origin ? url : undefined
}

/** Links that come from outside the app lead to the operator's own hosts only. */
export const isTrusted = (link: string): boolean => TRUSTED_HOSTS.includes(webAddress(link)?.host ?? '')

const WEB_PAGE = 'pages/users/official/index'
/** These show or call the web address that their query names. */
const OPEN_ADDRESSES = [WEB_PAGE, 'pages/users/payurl/index', 'pages/directPay/directPay', 'pages/web_admin/web_admin']

/** From outside nobody may hand such a page a foreign address, nor open a live room as its broadcaster. */
function isHarmless(address: string): boolean {
  const { route, query } = parsePageUrl(address)
  if (route === 'pages/live/room/live_room') return Number(query.roomType ?? 1) !== 0
  return !OPEN_ADDRESSES.includes(route) || textsOf(query).every(isOwnOrTrusted)
}

function isOwnOrTrusted(text: string): boolean {
  const site = webAddress(parseUrl(text, location.href)?.href ?? '')
  return !site || isTrusted(site.href)
}

/** These say that something was done. From outside anybody could say so: such links lead to where it would be seen. */
const DONE_PAGES: Record<string, RouteName> = {
  'pages/manghe/mangheDetail/pointPayStatus': WAREHOUSE,
  'pages/share/cashOuting': 'pages/share/index',
  'pages/share/cashOutOver': 'pages/share/index',
  'pages/users/user_verified/verified_result': 'pages/users/user_setting/index',
  'pages/store/merchantDetails/index': 'pages/store/applicationRecord/index',
}
/** The pictures and names that these show, or have in their fields, stand in their address. */
const TOLD_PAGES = [
  'pages/users/user_info/bindWechatNum',
  'pages/users/user_info/changeNickname',
  'pages/tear_down_card/my_card/details',
  'pages/live/room/live_end',
  'pages/tear_down_card/show_card_swiper',
  'pages/tear_down_card/tear_down_card_publicity',
  'pages/reward/card_book_presented',
  'pages/users/tradingMarket/publish_trading',
]
/** Pages show these as they stand in their address: from outside they would be anybody's words and sums. */
const TOLD = ['result', 'title', 'items', 'msg', 'orderPrice', 'orderPayType']

/** In letters. Browsers keep addresses, and some pages what stands in theirs. */
export const LONGEST = 4000

/** The page to which an address from outside may lead. */
function pageFromOutside(address: string): string | undefined {
  if (address.length > LONGEST) return undefined
  const { route, query } = parsePageUrl(address)
  const place = DONE_PAGES[route]
  if (place) return pageUrl(place)
  const { mer_id, product_id, type, page_type } = query
  if (TOLD_PAGES.includes(route)) return pageUrl(route, { mer_id, product_id, type, page_type })
  for (const key of TOLD) delete query[key]
  return isHarmless(address) ? pageUrl(route, query) : undefined
}

/** Also what stands in the JSON that some queries carry. */
function textsOf(value: unknown): string[] {
  const inner = parseJson(value) ?? value
  return typeof inner === 'object' ? Object.values(inner ?? {}).flatMap(textsOf) : [String(inner)]
}

/** The share site's pages of products, and the app's own that show the same. */
const SHARED_PAGES: Record<string, RouteName> = {
  'pages/tear_down_card/index': breakPages(0).detail,
  'pages/tear_down_card_fuhe_details/index': breakPages(1).detail,
}

/** The page for an address that the browser was given from elsewhere: written as the app's own, or as shared, `/#/pages/…`. */
export function pageForVisitor(address: string): string | undefined {
  const { route, query } = parsePageUrl(address.replace(/^[^#]*#(?=\/)/, ''))
  // An invitation shows the app itself: its own page of that name tells who invites what he has earned.
  if (route === 'pages/share/index' && query.page_type) return undefined
  return pageFromOutside(pageUrl(SHARED_PAGES[route] ?? route, query))
}

/**
 * Follows a link: a page of the app, or a web page shown in the app. Links from `outside` (clipboard, launch arguments,
 * push messages) lead to known pages and trusted hosts only.
 */
export async function clickScheme(link: string | undefined, from?: 'outside'): Promise<boolean> {
  if (!link) return false
  const own = parseUrl(link)?.origin === location.origin
  const address = own ? link.slice(location.origin.length) : link
  const isOutside = from === 'outside'
  if (isRoute(parsePageUrl(address).route)) {
    const page = isOutside ? pageFromOutside(address) : address
    return page !== undefined && openAddress(page)
  }
  return (!isOutside || isTrusted(link)) && openWeb(link)
}

/** Shows a web page in the app. `query` holds raw values, which go behind those that the address has already. */
export async function openWeb(address: string, query: Query = {}): Promise<boolean> {
  const url = webAddress(address)
  if (!url) return false
  const more = queryText(query)
  if (more) url.search += `${url.search ? '&' : '?'}${more}`
  return openPage(WEB_PAGE, { webSrc: url.href })
}

const LINK_MARK = 'rozediveda://'

/** A text that another phone shared. */
export const isSharedLink = (text: string) => text.includes(LINK_MARK)

/** The step to the page that a shared text names: an app link behind the share site's address, or a live break. */
export function sharedTarget(text: string): (() => Promise<boolean>) | undefined {
  const link = text.split(`${SHARE_HOST}/?url=`)[1]
  if (link) return () => clickScheme(link, 'outside')
  const { rules, param } = parseQuery(text.slice(text.indexOf('?') + 1))
  if (rules !== 'live_room' || text.length > LONGEST) return undefined
  const item = parseJson<LiveItem | null>(param)
  if (!item) return async () => false
  // Names would be anybody's words: the pages ask for them.
  const { product_id, product_type, mer_id, living, video_url, fleet_group_id, group_number, schedule_number } = item
  const run = { fleet_group_id, group_number, schedule_number }
  return () => openLive({ product_id, product_type, mer_id, living, video_url, ...run })
}

/** The platform's own customer service, among those of the merchants. */
export const SERVICE_MER_ID = 65

/** The way to customer service; `query` says whose, and about which product or order. */
export async function openService(query: Query): Promise<boolean> {
  if (Number(globalData.service_platform) !== 2) return openPage('pages/chat/customer_list/chat', query)
  const page = topPage.value
  const user = await whileLoading(getUserInfo).catch(tellFailure)
  if (!user || topPage.value !== page) return false
  const { user_random_id: uid, nickname, avatar } = user.data
  const userInfo = JSON.stringify({ uid, nickname: nickname?.replace(/[&?]/g, '□'), avatar })
  return openPage('pages/chat/customer/customer', { userInfo, ...query })
}
