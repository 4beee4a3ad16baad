import { type Amount, get, type Id, post, type Switch } from './endpoint.ts'
import type { OrderCheck, OrderCheckRequest, OrderPayResult, OrderStatusReply } from './order.ts'
import type { PayChannel } from './public.ts'
import type { ProductAttribute, ProductSku } from './store.ts'

/** Every purchase and every pick-up begins with such an entry. */
export interface CartCreateRequest {
  product_id: Id
  product_type: number
  /** `unique` of the chosen variant. */
  product_attr_unique: string
  cart_num: number
  /** 1 buys now, 0 leaves the goods in the cart. */
  is_new: 0 | 1
  /** A choice of teams; `cart_num` is 1. */
  team_info?: TeamChoice[]
  /** A choice of numbered boxes; `cart_num` is their count. */
  select_number?: number[]
  /** A free share won by inviting. */
  act_id?: Id
  is_free?: 1
  /** The period of a team break, the round of a chicken break. */
  schedule_id?: Id
  source?: string
  /** "no" for plain goods. */
  product_key?: string
  /** The warehouse entry that is picked up. */
  store_id?: Id
  /** `product_id` is that of a goods group. */
  is_store?: boolean
}

export interface TeamChoice {
  team_id: Id
  num: number
}

export interface CartEntry {
  cart_id: Id
  /** Goes on to the order creation. */
  product_key: string
}

export interface CartChange {
  cart_num: number
  team_info?: TeamChoice[]
  act_id?: Id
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
  product: WarehouseProduct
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

export interface WarehouseQuery {
  /** 1 official, 2 the merchants', 3 draws not drawn yet, none for all. */
  storeType?: 1 | 2 | 3
  keyword?: string
  /** 0 all, 1 base prizes only, 2 none of them. */
  is_all_base?: 0 | 1 | 2
}

export interface PickupRequest {
  address_id: Id
  cart_id: Id[]
  /** The channel that pays the postage, empty when none is due. */
  true_pay_type: string
  pay_type: 'storeItem'
  mark: Record<string, string> | never[]
}

// From the cart to the paid order

/** Resolves with every status; 610: this item cannot be picked up. */
export const addToCart = post<(entry: CartCreateRequest) => CartEntry>('user/cart/create', { noVerify: true })
export const changeCartNum = post<(cartId: Id, change: CartChange) => void>('user/cart/change/:id')
export const checkOrder = post<(order: OrderCheckRequest) => OrderCheck>('order/check')
export const getPayChannel = get<(query?: { product_id: Id }) => PayChannel[]>('config/pay_channel')
export const queryOrderStatus = get<(orderId: Id) => OrderStatusReply>('order/status/:id')
export const orderRepay = post<(orderId: Id, channel: { type: string }) => OrderPayResult>('order/pay/:id')

// The warehouse

export const getWarehouseApi = get<(query?: WarehouseQuery) => WarehouseItem[]>('user/store')
export const getProductSku = get<
  (productId: Id) => {
    store_name: string
    price: Amount
    attr: ProductAttribute[]
    sku: Record<string, ProductSku>
  }
>('store/product/sku_detail/:id', { noAuth: true })
/** The new gift's id comes in the reply's `message`. */
export const sendGift =
  post<(productId: Id, gift: { store_id: Id; num: number }) => void>('store/product/send_gift/:id')

/** The requests behind `pickupGoods`. */
export const pickupOfficialGoods = post<(pickup: PickupRequest) => OrderPayResult>('order/create_store_item')
export const pickupMerchantGoods = post<(pickup: PickupRequest) => OrderPayResult>('order/create_store_item_mer')
/** `kind` 1 picks up from the official warehouse, 2 from the merchants'. */
export const pickupGoods = (pickup: PickupRequest, kind: 1 | 2) =>
  kind === 1 ? pickupOfficialGoods(pickup) : pickupMerchantGoods(pickup)

// Warehouse items for points

/** The request behind `pointsRedemption`. */
export const redeemProduct = post<(productId: Id, item: { id: Id; num: number }) => void>('store/product/sell/:id')
export const pointsRedemption = (item: { id: Id; num: number }) => redeemProduct(item.id, item)
export const allPointsRedemption = post<() => void>('store/product/sell_all')
/** `ids` and `nums` are joined by commas, in the same order. */
export const allPointsRedemptionSearch = post<(items: { ids: string; nums: string }) => void>(
  'store/product/sell_search_all',
)
