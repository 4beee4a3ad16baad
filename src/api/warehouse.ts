import type { OrderCreateRequest, OrderPayResult } from './checkout.ts'
import { type Amount, get, guest, type Id, list, type Paging, type Plain, post, type Switch } from './endpoint.ts'
import type { MallGoods, ProductAttribute, ProductSku } from './mall.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// What the user owns

export interface WarehouseQuery {
  /** 1 official, 2 the merchants', 3 draws not drawn yet, none for all. */
  storeType?: 1 | 2 | 3
  keyword?: string
  /** 0 all, 1 base prizes only, 2 none of them. */
  is_all_base?: 0 | 1 | 2
}

export interface WarehouseProduct {
  product_id: Id
  product_type: number
  store_name: string
  image: string
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  /** The merchant's QR code. */
  contact_code?: string
  price?: Amount
  sell_price: Amount
  sell_money?: Amount
  recycle_price?: Amount
  recycle_piece?: Amount
  /** -1: cannot be exchanged for points. */
  recycling_type: number
  /** 0: off the shelf, neither picked up nor given. */
  is_show: Switch
  /** Not 0: a prop, never picked up. */
  is_prop: number
  /** Not empty when there is a variant to choose. */
  attr: ProductAttribute[]
  sku: Record<string, ProductSku>
  unique?: string
  product_key?: string
  is_manghe?: Switch
  is_piece?: Switch
  not_sell?: Switch
  coupon_product_id?: Id
  ten_free_id?: Id
  product_group_id?: Id
}

/** What the user owns until it is picked up, exchanged or given away. */
export interface WarehouseItem {
  /** Sent as `store_id` when it is picked up or given. */
  id: Id
  product_id: Id
  num: number
  /** 1: a base prize. */
  is_base: Switch
  /** The most that one pick-up may take. */
  take_num_limit?: number
  /** Came out of a blind box that its owner hasn't seen open: how rare it is, from 0 to 4. */
  box_level?: number
  product: WarehouseProduct
}

export const getStoreList = get<(query?: WarehouseQuery) => WarehouseItem[]>('user/store', list)
export const getWarehouseApi = getStoreList
export const getProductSku = get<
  (productId: Id) => {
    store_name: string
    price: Amount
    attr: ProductAttribute[]
    sku: Record<string, ProductSku>
  }
>('store/product/sku_detail/:id', guest)

interface GroupItem {
  product_id: Id
  num: 1
}

/** The request behind `splitGroup`. */
export const splitGoodsGroup = post<
  (productId: Id, item: GroupItem) => Pick<MallGoods, 'product_id' | 'store_name' | 'image' | 'price'>[]
>('store/product/splitGroup/:id', list)
/** Splits a group item into the goods it holds. */
export const splitGroup = (item: GroupItem) => splitGoodsGroup.answer(item.product_id, item)

// Pick-ups

export interface PickupRequest {
  address_id: Id
  cart_id: Id[]
  /** The channel that pays the postage, empty when none is due. */
  true_pay_type: string
  pay_type: 'storeItem'
  /** The postage that the buyer has seen: the server refuses another. */
  real_name_price: Amount
  mark: Record<string, string> | never[]
}

/** A pick-up; `pay_type` is "storeItem". */
export const newtihuo = post<(order: OrderCreateRequest | PickupRequest) => OrderPayResult>('order/create_store_item')
export const pickupMerchantGoods = post<(pickup: PickupRequest) => OrderPayResult>('order/create_store_item_mer')
/** `kind` 1 picks up from the official warehouse, 2 from the merchants'. */
export const pickupGoods = (pickup: PickupRequest, kind: 1 | 2) =>
  (kind === 1 ? newtihuo : pickupMerchantGoods).answer(pickup)

// For points

export interface StoredItem {
  id: Id
  num: number
  /** Set, and not "no": a draw's prize. */
  product_key?: string | null
}

/** The requests behind `sellStoreItem`. */
export const sellGoods = post<(productId: Id, item: StoredItem) => void>('store/product/sell/:id')
export const sellPrize = post<(item: StoredItem & { draw_type: 'coin' }) => void>('store/product/manghe/drawProduct')
export const sellStoreItem = (productId: Id, item: StoredItem) =>
  (item.product_key ?? 'no') === 'no'
    ? sellGoods.answer(productId, item)
    : sellPrize.answer({ ...item, draw_type: 'coin' })
/** `ids` and `nums` are joined by commas, in the same order. */
export const sellStoreItemAll = post<(items: { ids: string; nums: string }) => void>('store/product/sells')
export const pointsRedemption = (item: { id: Id; num: number }) => sellGoods.answer(item.id, item)
export const allPointsRedemption = post<() => void>('store/product/sell_all')
/** `ids` and `nums` are joined by commas, in the same order. */
export const allPointsRedemptionSearch = post<(items: { ids: string; nums: string }) => void>(
  'store/product/sell_search_all',
)
export const recycleStoreItem = post<(productId: Id, item: StoredItem) => void>('store/product/recycle/:id')

// Gifts

/** The new gift's id comes in the reply's `message`. */
export const sendGift =
  post<(productId: Id, gift: { store_id: Id; num: number }) => void>('store/product/send_gift/:id')

/** Leads to what was given, once received. */
export interface CardKeyGift {
  gift_info?: {
    group_schedule_id?: Id
    pay_type?: Id
    order_id?: Id
    /** 11: a lucky box. */
    product_type?: number
  }
}

/** These three resolve with every status, which tells how the receipt went. */
export const recStoreGift = post<(giftId: Id) => void>('store/product/rec_gift/:id', { noVerify: true })
export const receiveGiftCardKey = post<(giftId: Id) => CardKeyGift | null>('store/product/rec_secret_gift/:id', {
  noVerify: true,
})
export const receiveGiftStoreProduct = post<(giftId: Id) => void>('store/storeCardBook/receiveGiftStoreProduct/:id', {
  noVerify: true,
})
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
/** `opt_type`: see `KEY_GIFT`. */
export const giftSecretRecord =
  get<(query: Paging & { type: 1 | 2; opt_type: Id }) => GiftPage>('user/giftSecretRecord')

// Pieces and their merges

/** Pays with pieces. */
export const exchangePiece =
  post<(exchange: { product_id: Id; num?: number; product_attr_unique?: string }) => void>('store/product/exchange')
export const getPieceMergeLogInfo = get<(query: Plain) => Plain>('store/product/manghe/merge_log')
export const getPieceMergeOpenLog = get<(query: Plain) => Plain>('store/product/manghe/open_log', guest)
export const getPieceList = get<(query: Plain) => Plain>('store/product/piece/list', guest)
export const getPieceExchangeList = get<(query: Plain) => Plain>('store/product/exchange/list', guest)
export const getPieceMergeList = get<(query: Plain) => Plain>('store/product/piece_merge/list', guest)
export const getPieceMergeInfo = get<(id: Id) => Plain>('store/product/piece_merge/info/:id')
export const mergePiece = post<(record: Plain) => Plain>('store/product/piece_merge/merge')
