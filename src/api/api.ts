import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'

type Plain = Record<string, unknown>
const guest = { noAuth: true }

// What the user took part in, gave and collected

export const getMyFleetOnList = get<() => Plain[]>('user/getMyFleetOnList')
export const getMyFleetEndList = get<(paging: Paging) => Plain[]>('user/getMyFleetEndList')
export interface WonPrize {
  product_image: string
  award_product_level: string
  product_name: string
}
export const openFleetAward = post<(period: Id) => WonPrize[]>('user/openFleetAward/:id', guest)
export const getARewardProductList = get<() => Plain[]>('user/getARewardProductList')
export const aRewardOpenProducts = get<(id: Id, paging: Paging) => Plain[]>('user/getARewardOpenProductList/:id')
export const getARewardOpenProductList = (id: Id, page: number, limit = 20) => aRewardOpenProducts(id, { page, limit })
export const giftRecord = get<(query: Paging & { type: Id }) => { list: Plain[]; count: number }>('user/giftRecord')
export const giftSecretRecord =
  get<(query: Paging & { type: Id; opt_type: Id }) => { list: Plain[]; count: number }>('user/giftSecretRecord')
/** `type`: 2 earned, 1 spent. */
export const pointLog = get<(query: Paging & { type: 1 | 2 }) => { list: Plain[]; count: number }>('user/pointLog')
export const getUserRelations = get<
  (query: Paging & { type: Id; relation_type: Id }) => { list: Plain[]; count: number }
>('user/relation/product/lst', { noVerify: true })
export const getMessageDetail = get<(paging: Paging) => { list: { message_id: Id; is_receive_subsidy: Switch }[] }>(
  'user/message/lst',
  guest,
)
/** The subsidy of a message; the second call of the page ends it. */
export const receiveSubsidy = post<(message: Id, view: Plain) => void>('store/product/group/receive/:id', guest)
export const getMessageReceive = ({ message_id, ...view }: { message_id: Id } & Plain) =>
  receiveSubsidy(message_id, view)
export const getAgentGroupReceive = post<(id: Id) => void>('user/agent_group/receive/:id', guest)
export const getSubsidyOrder = get<(record: Plain) => Plain>('store/product/group/subsidyOrder', guest)
export const userTask = get<() => Plain>('userTask/lst')
export const drawEncourageCom = post<(record: Plain) => Plain>('userTask/drawEncourageCom')
export const hasWatchedVideo = post<() => Plain>('user/userExtra/lookVideo')
export const bindingPhone = post<(proof: { phone: string; sms_code: string }) => void>('user/binding')
export const wechatPresent = post<(record: Plain) => Plain>('user/cart/wechatPresent', guest)

// Articles, regions and settings

export interface ServerArticle {
  title: string
  /** The HTML lies one deeper. */
  content: { content: string }
  store_info?: string
}
export const getArticleDetails = get<(id: Id) => ServerArticle>('article/detail/:id', guest)
export const getArticleInfo = getArticleDetails
export const articlesOf = get<(category: Id, paging: Paging) => { list: { article_id: Id; title: string }[] }>(
  'article/lst/:category',
  guest,
)
export const getArticleList = (category: Id, paging: Paging) => articlesOf(category, paging)

/** Provinces, their cities, and their districts. */
export interface Region {
  city_id: number
  name: string
  children?: Region[]
  merger_name?: string
  parent_id?: number
  level?: number
}
export const getCity = get<() => Region[]>('system/city/lst', guest)
export const getIndexData = get<
  (page: { banner_type: 'shangcheng' }) => { banner: Plain[]; menu: Plain[]; category: Plain[] }
>('common/mall', guest)
export const getTips = get<() => { tip_code: string; tip_msg: string; agent_ids: string }[]>('common/tips', guest)
export const getOpenAd = get<() => Plain>('common/open_ad', guest)
export const getShareDomain = get<() => Plain>('auth/shareDomain', guest)
export const getShareImage = get<() => Plain>('common/share_image', guest)
/** Tells an advertiser that the app was opened; the device's facts go with it. */
export const weiboAVDActivaty = get<(activation: { action_type: string } & Plain) => void>('monitor/activation', guest)

// Coupons

export const getCoupons = get<(goods: { ids: Id }) => Plain[]>('coupon/product', guest)
export const getShopCoupons = get<(merchant: Id) => { status: Id; issue: unknown }[]>('coupon/store/:id', guest)
export const getUserCoupons = get<(query: Paging & { statusTag: 1 }) => { count: Amount }>('coupon/list')
export const getReceiveCacheLst = get<() => Plain>('coupon/cacheLst')
