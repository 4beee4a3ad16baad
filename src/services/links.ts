import type { Amount, Id, Switch } from '@/api/endpoint'
import { getUserInfo } from '@/api/user'
import { SHARE_HOST, TRUSTED_HOSTS } from '@/config/app'
import { parsePageUrl, parseQuery, parseUrl, type Query, queryText } from '@/platform/address'
import { isRoute, isTab, openPage, redirectPage, relaunch, switchTab, topPage } from '@/platform/pages'
import { globalData } from '@/store/global'
import { isOn, parseJson } from '@/utils/values'
import { keepPreview } from './preview'

/** Opens any page of the app by its address. A tab with a query begins anew, so that it reads the query. */
export function openAddress(address: string): Promise<boolean> {
  const { route, query } = parsePageUrl(address)
  if (!isTab(route)) return openPage(address)
  return Object.keys(query).length ? relaunch(address) : switchTab(address)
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
export function isHarmless(address: string): boolean {
  const { route, query } = parsePageUrl(address)
  if (route === 'pages/live/room/live_room') return Number(query.roomType ?? 1) !== 0
  return !OPEN_ADDRESSES.includes(route) || textsOf(query).every(isOwnOrTrusted)
}

function isOwnOrTrusted(text: string): boolean {
  const site = webAddress(parseUrl(text, location.href)?.href ?? '')
  return !site || isTrusted(site.href)
}

/** Also what stands in the JSON that some queries carry. */
function textsOf(value: unknown): string[] {
  const inner = parseJson(value) ?? value
  return typeof inner === 'object' ? Object.values(inner ?? {}).flatMap(textsOf) : [String(inner)]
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
  if (isRoute(parsePageUrl(address).route)) return (!isOutside || isHarmless(address)) && openAddress(address)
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

/** What lists know of a product when it is tapped. */
export interface ProductLink {
  product_id?: Id
  product_type?: number | string
  mer_id?: Id
  is_live?: Switch
}

const DETAIL_PAGES: Record<string, string> = {
  6: 'pages/motordetail/motordetail',
  7: 'pages/reward/reward',
  8: 'pages/kun/eatkun',
  9: 'pages/tear_down_card/tear_down_card_details',
  11: 'pages/tear_down_card/fuhe/tear_down_card_fuhe_details',
}

type Open = (route: string, query: Query) => Promise<boolean>

/** Card-key breaks and lucky boxes share one kind of live room. */
const roomKind = (item: ProductLink) => (['9', '11'].includes(String(item.product_type)) ? 1 : 0)

const LIVE_ROOM = 'pages/live/room/live_room'
const PLAYBACK = 'pages/live/room/live_playback'

export const openLiveRoom = (item: ProductLink, open: Open = openPage) =>
  open(LIVE_ROOM, {
    pageType: roomKind(item),
    roomType: 1,
    productId: item.product_id,
    mer_id: item.mer_id,
  })

/** The one rule from an item to its page: the live room while it is live, else the page of its kind. */
export async function clickProductDetail(item: ProductLink, open: Open = openPage): Promise<boolean> {
  if (isOn(item.is_live) && !isOn(globalData.is_hide_live_telecast)) return openLiveRoom(item, open)
  const page = DETAIL_PAGES[String(item.product_type)]
  keepPreview('product', item.product_id, item)
  return page ? open(page, { product_id: item.product_id }) : false
}

/** The same of goods: in the mall, in the warehouse and among a draw's prizes. */
export interface GoodsLink {
  product_id?: Id
  product_type?: number | string
  is_manghe?: Switch
  origin?: string
  isFromMangheDetail?: boolean
  isFromMangheOpen?: boolean
  isCheck?: Switch
  payType?: string
  product_key?: string
  sell_price?: Amount
  manghe_id?: Id
}

/** Flash sales, presales and group purchases: the app has no page for them, nor for blind boxes. */
const WITHOUT_PAGE = ['1', '2', '4']

/** The one rule from goods to their page. False: they are of another kind, and the caller knows what to do with them. */
export async function goShopDetail(item: GoodsLink): Promise<boolean> {
  const { product_id: id, origin, isCheck, payType, product_key, sell_price, manghe_id } = item
  const kind = String(item.product_type)
  if (isOn(item.is_manghe)) return true
  if (item.isFromMangheDetail) await openPage('pages/manghe/goodsDetail/singleImg', { id, origin })
  else if (item.isFromMangheOpen) {
    const query = { id, isCheck, payType, product_key, sell_price, manghe_id }
    await openPage('pages/manghe/goodsDetail/singleSlide', query)
  } else if (kind === '0') await openPage('pages/goods_details/index', { id, origin })
  else return WITHOUT_PAGE.includes(kind)
  return true
}

export interface LiveItem extends ProductLink {
  living?: number
  video_url?: string
  group_number?: number
  schedule_number?: number
}

/** Opens a live break from a link. It takes the place of another room, and never disturbs a broadcaster. */
export async function liveHomeClick(item: LiveItem): Promise<boolean> {
  const route = topPage.value?.route ?? ''
  if (route === LIVE_ROOM && topPage.value?.query.roomType === '0') return false
  const open: Open = route === LIVE_ROOM || route === PLAYBACK ? redirectPage : openPage
  if (isOn(globalData.is_hide_live_telecast)) {
    return open('pages/tear_down_card/tear_down_card_shop', { mer_id: item.mer_id })
  }
  if (isOn(item.living)) return openLiveRoom(item, open)
  if (item.video_url) return openPlayback(item, open)
  return clickProductDetail({ ...item, is_live: 0 }, open)
}

export const openPlayback = (item: LiveItem, open: Open = openPage) =>
  open(PLAYBACK, {
    ...(roomKind(item) === 1
      ? { pageType: 1, productId: item.product_id }
      : { productId: item.product_id, schedule_number: item.schedule_number, group_number: item.group_number }),
    video_url: item.video_url,
  })

const LINK_MARK = 'rozediveda://'

/** A text that another phone shared. */
export const isSharedLink = (text: string) => text.includes(LINK_MARK)

/** The step to the page that a shared text names: an app link behind the share site's address, or a live break. */
export function sharedTarget(text: string): (() => Promise<boolean>) | undefined {
  const link = text.split(`${SHARE_HOST}/?url=`)[1]
  if (link) return () => clickScheme(link, 'outside')
  const { rules, param } = parseQuery(text.slice(text.indexOf('?') + 1))
  if (rules !== 'live_room') return undefined
  const item = parseJson<LiveItem | null>(param)
  return async () => (item ? liveHomeClick(item) : false)
}

/** The platform's own customer service, among those of the merchants. */
export const SERVICE_MER_ID = 65

/** The way to customer service; `query` says whose, and about which product or order. */
export async function openService(query: Query): Promise<boolean> {
  if (Number(globalData.service_platform) !== 2) return openPage('pages/chat/customer_list/chat', query)
  const user = await getUserInfo().catch(() => undefined)
  if (!user) return false
  const { user_random_id: uid, nickname = '', avatar } = user.data
  const userInfo = JSON.stringify({ uid, nickname: nickname.replace(/[&?]/g, '□'), avatar })
  return openPage('pages/chat/customer/customer', { userInfo, ...query })
}
