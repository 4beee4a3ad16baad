import { get, guest, guestList, type Id, list, type Paging, type Plain, post, type Switch } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Publishing

export interface TradeProductType {
  group_data_id: Id
  /** The type's name; requests send it too. */
  product_type: string
  type_image: string
}

export const getPubProductTypeList = get<() => TradeProductType[]>(
  'store/StoreProductBusiness/getPubProductTypeList',
  guestList,
)

/** Goods of the user that can be listed. */
export interface TradableGoods {
  group_order_id: Id
  image: string
  store_name: string
  mer_logo: string
  mer_show_name: string
}

export const searchProductList = get<(query: Paging & { store_name: string }) => TradableGoods[]>(
  'store/StoreProductBusiness/searchProductList',
  guestList,
)

export interface TradePublishRequest {
  group_order_id: Id
  product_title: string
  product_desc: string
  product_type: string
}

export const publishProduct = post<(listing: TradePublishRequest) => void>(
  'store/StoreProductBusiness/publishProduct',
  guest,
)

interface Listing {
  product_business_id: Id
}

export const downPublishProduct = post<(listing: Listing) => void>(
  'store/StoreProductBusiness/downPublishProduct',
  guest,
)

// Listings and the users who want them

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
  /** See `LISTING_STATUS`. */
  product_status: number
  is_publish_user?: Switch
  /** The viewer's want: 0 none, 1 waiting for the seller, 2 the seller agreed. */
  user_status?: 0 | 1 | 2
  is_collect?: Switch | boolean
  /** In the user's own wants: 1 when the seller agreed. */
  is_reach_intention?: Switch
  publishUser?: { avatar: string; nickname: string; user_random_id: Id }
}

/** `sort` names a field and its direction: "partake_num desc". */
export const getAllPublishProductList = get<
  (query: Paging & { product_title?: string; product_type?: string; sort: string }) => TradeListing[]
>('store/StoreProductBusiness/getAllPublishProductList', guestList)
export const getPublishProductDetail = get<(listing: Listing) => TradeListing>(
  'store/StoreProductBusiness/getPublishProductDetail',
  guest,
)

/** One user's want of a listing. */
export interface TradeOffer {
  business_offer_id: Id
  avatar: string
  nickname: string
  user_random_id: Id
  create_time: string
  is_reach_intention: Switch
}

export const getProductOfferUserList = get<(query: Paging & Listing) => TradeOffer[]>(
  'store/StoreProductBusiness/getProductOfferUserList',
  guestList,
)
export const offerProductBusiness = post<(want: Listing & { type: 'offer' | 'cancel' }) => void>(
  'store/StoreProductBusiness/offerProductBusiness',
  guest,
)
export const collectProductBusiness = post<(favourite: Listing & { type: 'collect' | 'cancel' }) => void>(
  'store/StoreProductBusiness/collectProductBusiness',
  guest,
)
/** The seller agrees to trade with this user. */
export const reachIntention = post<(offer: { business_offer_id: Id }) => void>(
  'store/StoreProductBusiness/reachIntention',
  guest,
)
/** The WeChat id comes in the reply's `message`, here and below. */
export const copyOfferUserWeichatId = get<(offerId: Id) => void>(
  'store/StoreProductBusiness/copyOfferUserWeichatId?business_offer_id=:id',
)
export const copySellUserWeichatId = get<(listingId: Id) => void>(
  'store/StoreProductBusiness/copySellUserWeichatId?product_business_id=:id',
)

// The user's own lists

export const getMyCollectList = get<(query: Paging) => TradeListing[]>(
  'store/StoreProductBusiness/getMyCollectList',
  list,
)
export const getMyPublishProductList = get<
  (query: Paging & { product_title: string; product_status: 2 | 0 | -1 }) => TradeListing[]
>('store/StoreProductBusiness/getMyPublishProductList', guestList)
export const getMyOfferProductList = get<
  (query: Paging & { product_title: string; is_reach_intention: Id }) => TradeListing[]
>('store/StoreProductBusiness/getMyOfferProductList', guestList)

// The exchange community

export const displaceLst = get<(query: Plain) => Plain>('store/product/displace/lst', guest)
export const sublist = post<(record: Plain) => Plain>('store/product/displace_list')
export const displaceProduct = post<(record: Plain) => Plain>('store/product/displace_product')
/** The request behind `productDisplace`. */
export const displaceWith = post<(id: Id, record: Plain) => Plain>('store/product/displace/:id')
export const productDisplace = (record: Plain & { bePlacedId: Id }) => displaceWith(record.bePlacedId, record)
