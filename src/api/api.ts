import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { Article, Banner, Video } from './home.ts'
import type { RelationRequest } from './public.ts'
import type { Merchant, Period, WonPrize } from './starCard.ts'
import type { MallGoods } from './store.ts'
import type { Message } from './user.ts'

type Plain = Record<string, unknown>
const guest = { noAuth: true }

// What the user took part in, gave and collected

type Buyers = { avatar: string }[]
/** A period of a team break that is still selling. */
export interface RunningPeriod {
  product_id: Id
  schedule_number: number
  fleet_image: string
  fleet_name: string
  total_num: number
  surplus_num: number
  fleetProductBuyList: Buyers
}
export interface EndedPeriod extends Omit<Period, 'schedule_is_cancel'> {
  image: string
  store_name: string
  open_time: string
  /** Withdrawn and refunded. */
  schedule_is_cancel: Switch | boolean
  /** The user has seen his prizes. */
  is_open: Switch | boolean
  /** His draws. */
  fleetProductBuyList?: WonPrize[]
}
export const getMyFleetOnList = get<() => RunningPeriod[]>('user/getMyFleetOnList')
export const getMyFleetEndList = get<(paging: Paging) => EndedPeriod[]>('user/getMyFleetEndList')
/** In the order of the reveal; the period then counts as seen. */
export const openFleetAward = post<(period: Id) => WonPrize[]>('user/openFleetAward/:id', guest)

export interface JoinedDraw {
  product_id: Id
  image: string
  store_name: string
  /** Of one draw. */
  price: Amount
}
export interface OpenedDraw {
  productLevel: string
  /** Empty: nothing won. */
  store_name: string
  create_time: string
}
export const getARewardProductList = get<() => JoinedDraw[]>('user/getARewardProductList')
export const aRewardOpenProducts = get<(id: Id, paging: Paging) => OpenedDraw[]>('user/getARewardOpenProductList/:id')
export const getARewardOpenProductList = (id: Id, page: number, limit = 20) => aRewardOpenProducts(id, { page, limit })

type GiftPerson = { nickname: string; user_random_id: Id }
export interface GiftRecord {
  image: string
  store_name: string
  num: number
  /** 0 waiting, 1 claimed, 2 expired. */
  status: number
  receive_time?: string
  receive_user?: GiftPerson
  from_user?: GiftPerson
  /** The order that given keys belong to. */
  pay_type?: Id
  order_id?: Id
  /** The round that a given chicken ticket belongs to. */
  group_schedule_id?: Id
}
type GiftPage = { list: GiftRecord[]; count: number }
/** `type`: 1 given, 2 received. */
export const giftRecord = get<(query: Paging & { type: 1 | 2 }) => GiftPage>('user/giftRecord')
/** `opt_type`: 1 card keys, 2 chicken tickets, 3 keys of lucky boxes. */
export const giftSecretRecord =
  get<(query: Paging & { type: 1 | 2; opt_type: Id }) => GiftPage>('user/giftSecretRecord')

export interface PointLogRow {
  /** What it was for. */
  from_type: number
  product_type: Id
  store_name: string
  num: number
  /** 2 earned, 1 spent. */
  type: number
  point: Amount
  create_time: string
}
/** `type`: 2 earned, 1 spent. */
export const pointLog =
  get<(query: Paging & { type: 1 | 2 }) => { list: PointLogRow[]; count: number }>('user/pointLog')

/** Has the record of its kind; it is empty when the thing no longer exists. */
export interface RelationRow {
  type_id?: Id
  merchant?: Pick<Merchant, 'mer_id' | 'mer_logo' | 'mer_show_name'>
  /** How many products the merchant has on sale. */
  on_sale?: number
  product?: MallGoods
  video?: Video
  article?: Article
  /** A draw: 8 chicken box, any other team break; and its current run. */
  product_type?: Id
  fleet_schedule?: {
    product_id: Id
    image: string
    store_name: string
    schedule_number: number
    fleet_group_info?: { group_number: number }
    is_end: Switch
    total_num: number
    fleetProductBuyList: Buyers
  }
}
export const getUserRelations = get<
  (query: Paging & Omit<RelationRequest, 'type_id'>) => { list: RelationRow[]; count: number }
>('user/relation/product/lst', { noVerify: true })
/** Messages of all kinds; some come with a subsidy. */
export const getMessageDetail = get<(paging: Paging) => { list: (Message & { is_receive_subsidy?: Switch })[] }>(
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
  /** Goods that it recommends. */
  store_info?: { id: Id; image: string; store_name: string; price: Amount; ot_price: Amount }
}
export const getArticleDetails = get<(id: Id) => ServerArticle>('article/detail/:id', guest)
export const getArticleInfo = getArticleDetails
type ListedArticle = { article_id: Id; title: string; content?: { content: string } }
export const articlesOf = get<(category: Id, paging: Paging) => { list: ListedArticle[] }>(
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
  (page: { banner_type: 'shangcheng' }) => { banner: Banner[]; menu: (Banner & { name: string })[]; category: Plain[] }
>('common/mall', guest)
/** `agent_ids`, joined by ",": only for these; empty for all. */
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
