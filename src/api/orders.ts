import type { CartGoods } from './checkout.ts'
import { type Amount, get, guest, type Id, list, type Paging, post, type Switch } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// The mall's orders

export interface OrderCounts {
  all: number
  /** Unpaid checkouts. */
  noPay: number
  /** To be shipped. */
  noPostage: number
  /** To be received. */
  noDeliver: number
}

export const orderData = get<() => OrderCounts>('order/counts')

export interface OrderProductRow {
  product_id: Id
  /** `unique` of its variant. */
  product_sku: string
  product_num: number
  /** How many can still be refunded. */
  refund_num: number
  /** 0 none, 1 and 4 under way, 2 in part, 3 in full. */
  is_refund: number
  is_revoke?: Switch
  activity_id?: Id
  cart_info: CartGoods
}

/** One merchant's order. */
export interface OrderRecord {
  order_id: Id
  order_sn: string
  group_order_id: Id
  mer_id: Id
  merchant: { mer_show_name: string; mer_logo: string; contact_code?: string }
  /** See `ORDER_STATE`. */
  status: number
  /** 1: fetched at the merchant's with `verify_code`. */
  order_type: 0 | 1
  /** Counts like `PRODUCT_TYPE`. */
  activity_type: number
  is_manghe?: Switch
  paid: Switch
  pay_type: number
  pay_type_name: string
  pay_price: Amount
  pay_postage: Amount
  total_price: Amount
  presell_price?: Amount
  coupon_id?: Id
  coupon_price: Amount
  purchase_discount?: Amount
  point_price?: Amount
  total_num: number
  create_time: string
  pay_time: string
  /** The buyer's note; `remark` is the merchant's, for the buyer's eyes when `is_abnormal` is 1. */
  mark?: string
  remark?: string
  is_abnormal?: Switch
  real_name: string
  user_phone: string
  user_address: string
  /** 1 by courier, 2 by the merchant's own person, whose name and phone the next two fields then hold. */
  delivery_type?: number
  delivery_name?: string
  delivery_id?: string
  /** 1: shipping is delayed to combine orders. */
  delay_deliver?: Switch
  /** Then 1: the buyer may urge it, 2: the buyer may refuse the delay. */
  user_status?: number
  count_down_desc?: string
  verify_code?: string
  take?: {
    mer_take_name: string
    mer_take_phone: string
    mer_take_address: string
    /** Latitude and longitude. */
    mer_take_location: [Amount, Amount]
    /** 1 to 7, Monday first. */
    mer_take_day: Id[]
    /** Opening and closing. */
    mer_take_time: [string, string]
  }
  presellOrder?: {
    /** The final payment: 0 not open yet, 1 can be made, 2 is over. */
    activeStatus: 0 | 1 | 2
    final_start_time: string
    pay_price: Amount
  }
  orderProduct: OrderProductRow[]
}

/** `status` -2: all. */
export const getOrderList =
  get<(query: Paging & { status: number }) => { list: OrderRecord[]; count: number }>('order/list')

/** An unpaid checkout. Once it is paid, each merchant's order in it stands alone. */
export interface GroupOrderRecord {
  group_order_id: Id
  group_order_sn: string
  pay_price: Amount
  total_price: Amount
  pay_postage: Amount
  coupon_price: Amount
  /** The last moment to pay. */
  cancel_time: string
  create_time: string
  add_time_y?: string
  real_name: string
  user_phone: string
  user_address: string
  orderList: Pick<
    OrderRecord,
    'order_id' | 'mer_id' | 'activity_type' | 'pay_price' | 'presellOrder' | 'orderProduct'
  >[]
}

/** Unpaid checkouts. */
export const groupOrderList = get<(query: Paging) => { list: GroupOrderRecord[] }>('order/group_order_list')
export const getOrderDetail = get<(orderId: Id) => OrderRecord>('order/detail/:id')
export const groupOrderDetail = get<(groupOrderId: Id) => GroupOrderRecord>('order/group_order_detail/:id')
/** Puts an order's goods into the cart again. */
export const orderAgain =
  post<(order: { data: { product_id: Id; product_attr_unique: string; cart_num: number }[] }) => { cart_id: Id[] }>(
    'order/again',
  )
/** Revokes a paid order; `orderCancel` gives up an unpaid checkout. */
export const orderRevoke = post<(orderId: Id) => void>('order/revoke/:id')
export const orderDel = post<(orderId: Id) => void>('order/delete/:id')
/** Confirms that the goods arrived. */
export const orderTake = post<(orderId: Id) => void>('order/take/:id')
/** `opt_type` 1 urges the merchant to ship, 2 refuses a delay. */
export const delayApi = post<(order: { order_id: Id; opt_type: 1 | 2 }) => void>('order/userDealDelayDelivery', guest)

export interface TrackingEntry {
  context?: string
  /** Stands in for an empty `context`. */
  status?: string
  time: string
}

export const express =
  get<(orderId: Id) => { order: OrderRecord; express: TrackingEntry[] | { data?: TrackingEntry[] } }>(
    'order/express/:id',
  )
/** A picture of the code that the buyer shows when fetching the goods. */
export const verifyCode = get<(orderId: Id) => { qrcode: string }>('order/verify_code/:id')

export interface RefundOrder {
  refund_order_id: Id
  refund_order_sn: string
  status_time: string
  refund_num: number
  refundProduct: { product: { cart_info: CartGoods } }[]
}

export const refundDetail = get<(refundOrderId: Id) => RefundOrder>('order/refund_detail/:id')

// Refunds and returns

/** What can be asked back of an order. */
export interface Refundable {
  order_id: Id
  mer_id: Id
  product: OrderProductRow[]
  /** 2: a presale, which goes back as a whole. */
  order_status: number
  /** 1: the form asks for a number of pieces. */
  type: number
  /** 0: not shipped yet, so that the postage comes back too. */
  status: number
  /** The most that can come back; with `type` 1 `prices` tells it for one piece, for two and so on. */
  refund_price: Amount
  prices?: Amount[]
  total_point: Amount
}
export const refundable = get<(orderId: Id) => Refundable>('order/refund/product/:id')
export const refundReasons = get<() => string[]>('order/refund/reasons', list)

export interface RefundRequest {
  /** 1 money only, 2 the goods go back. */
  refund_type: 1 | 2
  refund_price: Amount
  refund_message: string
  mark: string
  /** Pieces of the only row; without it all. */
  num?: number
  pics?: string[]
}
export const applyRefund = post<(orderId: Id, request: RefundRequest) => void>('order/refund/apply/:id')

/** An order in the list of refunds. */
export interface ReturnedOrder {
  order_id: Id
  /** -1 under way, -2 refunded; `_title` says it in words, and `_sends` 1 that the buyer may send the goods back. */
  _status: { _type: -1 | -2; _title: string; _sends: Switch }
  cartInfo: {
    cart_num: number
    productInfo: { image: string; store_name: string; price: Amount; attrInfo?: { suk: string; price: Amount } }
  }[]
  pay_price: Amount
}
export const refundedOrders = get<(query: Paging) => { list: ReturnedOrder[]; count: number }>('order/refund/list')

/** The parcel with which returned goods travel. */
export interface ReturnParcel {
  delivery_name: string
  delivery_id: string
}
export const returnParcel =
  get<(orderId: Id) => ReturnParcel & { receiver: string; couriers: string[] }>('order/refund/parcel/:id')
export const sendBack = post<(orderId: Id, parcel: ReturnParcel) => void>('order/refund/back/:id')
