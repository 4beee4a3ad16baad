import { get, type Id, type Paging, post, type Switch } from './endpoint.ts'

export interface TradeListing {
  product_business_id: Id
  product_title: string
  /** The picture in lists; the detail has `image` and `detail_image`. */
  product_image: string
  image?: string
  detail_image?: string[]
  product_desc?: string
  product_type?: string
  /** How many users want it. */
  partake_num: number
  create_time: string
  publish_time?: string
  mer_show_name?: string
  /** 0 in review, 1 not approved, 2 published, any other taken down. */
  product_status: number
  is_publish_user?: Switch
  /** The viewer's want: 0 none, 1 waiting for the seller, 2 the seller agreed. */
  user_status?: 0 | 1 | 2
  is_collect?: Switch | boolean
  /** In the user's own wants: 1 when the seller agreed. */
  is_reach_intention?: Switch
  publishUser?: { avatar: string; nickname: string; user_random_id: Id }
}

/** One user's want of a listing. */
export interface TradeOffer {
  business_offer_id: Id
  avatar: string
  nickname: string
  user_random_id: Id
  create_time: string
  is_reach_intention: Switch
}

export interface TradeProductType {
  group_data_id: Id
  /** The type's name; requests send it too. */
  product_type: string
  type_image: string
}

/** Goods of the user that can be listed. */
export interface TradableGoods {
  group_order_id: Id
  image: string
  store_name: string
  mer_logo: string
  mer_show_name: string
}

export interface TradePublishRequest {
  group_order_id: Id
  product_title: string
  product_desc: string
  product_type: string
}

interface Listing {
  product_business_id: Id
}

// Publishing

export const getPubProductTypeList = get<() => TradeProductType[]>('store/StoreProductBusiness/getPubProductTypeList', {
  noAuth: true,
})
export const searchProductList = get<(query: Paging & { store_name: string }) => TradableGoods[]>(
  'store/StoreProductBusiness/searchProductList',
  { noAuth: true },
)
export const publishProduct = post<(listing: TradePublishRequest) => void>(
  'store/StoreProductBusiness/publishProduct',
  { noAuth: true },
)
export const downPublishProduct = post<(listing: Listing) => void>('store/StoreProductBusiness/downPublishProduct', {
  noAuth: true,
})

// One listing and the users who want it

export const getPublishProductDetail = get<(listing: Listing) => TradeListing>(
  'store/StoreProductBusiness/getPublishProductDetail',
  { noAuth: true },
)
export const getProductOfferUserList = get<(query: Paging & Listing) => TradeOffer[]>(
  'store/StoreProductBusiness/getProductOfferUserList',
  { noAuth: true },
)
export const offerProductBusiness = post<(want: Listing & { type: 'offer' | 'cancel' }) => void>(
  'store/StoreProductBusiness/offerProductBusiness',
  { noAuth: true },
)
export const collectProductBusiness = post<(favourite: Listing & { type: 'collect' | 'cancel' }) => void>(
  'store/StoreProductBusiness/collectProductBusiness',
  { noAuth: true },
)
/** The seller agrees to trade with this user. */
export const reachIntention = post<(offer: { business_offer_id: Id }) => void>(
  'store/StoreProductBusiness/reachIntention',
  { noAuth: true },
)
/** The WeChat id comes in the reply's `message`, here and below. */
export const copyOfferUserWeichatId = get<(offerId: Id) => void>(
  'store/StoreProductBusiness/copyOfferUserWeichatId?business_offer_id=:id',
)
export const copySellUserWeichatId = get<(listingId: Id) => void>(
  'store/StoreProductBusiness/copySellUserWeichatId?product_business_id=:id',
)

// The user's own lists

export const getMyCollectList = get<(query: Paging) => TradeListing[]>('store/StoreProductBusiness/getMyCollectList')
export const getMyPublishProductList = get<
  (query: Paging & { product_title: string; product_status: 2 | 0 | -1 }) => TradeListing[]
>('store/StoreProductBusiness/getMyPublishProductList', { noAuth: true })
export const getMyOfferProductList = get<
  (query: Paging & { product_title: string; is_reach_intention: Id }) => TradeListing[]
>('store/StoreProductBusiness/getMyOfferProductList', { noAuth: true })
