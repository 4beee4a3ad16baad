import type { CartChange, TeamChoice, WarehouseItem, WarehouseQuery } from './cart.ts'
import type { CouponUserRecord } from './coupon.ts'
import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'

type Plain = Record<string, unknown>

/** Goods as they lie in a cart entry and later in the order. */
export interface CartGoods {
  product: {
    product_id: Id
    product_type: number
    store_name: string
    image: string
    /** When not empty, the first one is shown with their count. */
    fit_image_new?: string[]
    price?: Amount
    is_hide_price?: Switch
    /** 1: points may pay part of it. */
    is_point_buy?: Switch
    is_manghe?: Switch
    manghe_rate?: {
      level?: { name: string; probability: number }[]
      data?: { manghe_label?: string }
    }
    erp_product_id?: Id
  }
  productAttr?: {
    product_id?: Id
    image?: string
    sku?: string
    price: Amount
    /** The price before the discount. */
    ot_price?: Amount
    detail?: Record<string, string>
  }
  productPresell?: {
    store_name: string
    /** 1 all at once, 2 a deposit now and the rest later. */
    presell_type: 1 | 2
    /** 1: `delivery_day` counts from the payment, else from the end of the presale. */
    delivery_type: number
    delivery_day: number
    final_start_time?: string
    final_end_time?: string
  }
  productPresellAttr?: { image?: string; presell_price: Amount; down_price?: Amount; final_price?: Amount }
  productAssistAttr?: { assist_price: Amount }
  activeSku?: { active_price?: Amount; product_group_id?: Id }
}

// The order check

export interface OrderCheckRequest {
  /** None, or 0, where nothing is sent. */
  address_id?: Id | null
  cart_id: Id[]
  pay_type: 'storeItem' | ''
}

export interface OrderCheck {
  order: OrderCheckGroup[]
  /** Goes on to the order creation. */
  order_type: Id
  /** What is to pay. */
  order_price: Amount
  /** What the goods cost. */
  total_price: Amount
  postage_price: Amount
  full_reduction_amount?: Amount
  /** "finish": the address can be served. */
  status?: string
}

/** One merchant's part of the order. */
export interface OrderCheckGroup {
  mer_id: Id
  mer_name: string
  mer_show_name: string
  mer_logo: string
  order: OrderCheckAmounts
  /** The user's coupons for this part; the chosen ones are `checked`. */
  coupon: CouponUserRecord[]
  list: OrderCheckLine[]
  /** 1: the buyer fetches the goods. */
  isTake?: 0 | 1
  take?: {
    /** 0: nothing can be fetched here. */
    mer_take_status: Switch
    mer_take_name: string
    mer_take_address: string
    /** Latitude and longitude. */
    mer_take_location: [Amount, Amount]
  }
  /** 1: invoices are offered. */
  openReceipt?: Switch
  invoiceData?: { receipt_title?: string }
}

export interface OrderCheckAmounts {
  pay_price: Amount
  total_price: Amount
  /** What the coupon in use takes off. */
  coupon_price: Amount
  /** Its face value and its threshold. */
  coupon_old_price?: Amount
  use_min_price?: Amount
  /** Above 0: a coupon is in use. */
  use_store_coupon: Amount
  use_coupon_product?: ProductCoupons
  /** To pay when the goods are fetched. */
  org_price?: Amount
  postage_price?: Amount
  purchase_discount?: Amount
  total_num?: number
}

export interface OrderCheckLine extends CartGoods {
  cart_num: number
  product_id: Id
  product_type: number
  /** The address is out of reach for it. */
  undelivered?: boolean | Switch
}

// The order creation

/** From a product's id to the `coupon_user_id` that pays for it; an empty list when none does. */
export type ProductCoupons = Record<string, Id> | never[]

/** One merchant's coupons by their `coupon_user_id`. An empty text is none. */
export interface CouponChoice {
  product: ProductCoupons
  /** For anything but listed products; it wins over `product`. */
  general?: Id
  /** The mall checkout sends this one in place of `general`. */
  store?: Id
}

export interface OrderCreateRequest {
  cart_id: Id[]
  address_id: Id | null
  /** By `mer_id`. A free order sends a single empty choice. */
  coupon: Record<string, CouponChoice> | CouponChoice
  /** The pay channel's `value`, "balance" when nothing is left to pay. */
  pay_type: string
  /** The buyer's remarks by `mer_id`. */
  mark: Record<string, string>
  /** From the order check. */
  order_type: Id
  /** The merchants whose goods the buyer fetches. */
  take: Id[]
  /** The invoice, empty without one. */
  receipt_data: Plain
  /** From the cart entry. */
  product_key: string
  is_fast_group: 0
  /** Points that pay part of it. */
  point?: Amount
  /** The amount that the buyer saw. */
  real_name_price?: Amount
  is_anonymous_buy?: 0 | 1
  /** 1: bought by choosing teams. */
  is_xuandui_page?: 0 | 1
  /** The chosen boxes. */
  select_number?: number[]
  /** 1: any box will do, the chosen ones were taken. */
  is_random_select_fu_box?: 0 | 1
  /** The activity that gives a free order. */
  act_id?: Id
}

/** Answers every creation and payment of an order. */
export interface OrderPayResult {
  /**
   * Tells the outcome when `result` names no pay channel: "success" and "balance" are paid, "ORDER_EXIST",
   * "EXTEND_ORDER", "PAY_ERROR" and "error" are not. Others name a channel.
   */
  status: string
  result: PaymentLaunch
}

/** Each pay channel fills its own fields. */
export interface PaymentLaunch {
  order_id?: Id
  pay_price?: Amount
  /** The server's name of the channel. */
  paytype?: string
  pay_key?: string
  /** Alipay's order text, or a record of a WeChat channel. */
  config?: string | Plain
  payurl?: string
  referer?: string
  /** HTML with a form named `pay_form`. */
  payhtml?: string
  /** The checkout address for the mini program, encoded. */
  mp_payurl?: string
  args?: Plain
  token?: string
  pay_ysf_tn?: string
  pay_ylsw_ali?: { appPayRequest: Plain }
  pay_ylsw_wx?: MiniProgramPayment
  pay_hlb_wx?: MiniProgramPayment
  pay_yee_wx?: MiniProgramPayment
  pay_hfb_wx?: { timeStamp: string; nonceStr: string; package: string; signType: string; paySign: string }
  alipay_mini_data?: { trade_no: string }
}

export interface MiniProgramPayment {
  order_id: Id
  order_type?: Id
  recharge_type?: Id
  [more: string]: unknown
}

/** A purchase paid with points. */
export interface PointsPurchase {
  product_id: Id
  num: number
  address_id?: Id
  is_anonymous_buy?: 0 | 1
  is_xuandui_page?: 0 | 1
  team_info?: TeamChoice[]
  select_number?: number[]
  is_random_select_fu_box?: 0 | 1
}

// Whether an order is paid

export interface OrderStatusReply {
  orderList: { order_id: Id; order_sn: string; paid: Switch; pay_time: string; create_time: string }[]
  /** Repays and cancels the order. */
  group_order_id: Id
  group_order_sn: string
  /** Seconds left to pay; 0 or less: too late. */
  count_down_pay: number
}

export interface GroupOrderCheck {
  paid: Switch
  pay_price: Amount
  pay_type: Id
  pay_time: string
  uid: Id
  order_id: Id
  group_order_sn: string
  total_num: number
  product_id: Id
  erp_product_id?: Id
  group_buying_id?: Id
  collageOrder?: { is_manghe: Switch }
}

export interface PaidOrder {
  paid: Switch
  pay_price: Amount
  /** 0 the balance, 7 a pick-up, "offline" an offline payment. */
  pay_type: Id
  pay_type_name: string
  create_time: string
  product_id: Id
  erp_product_id?: Id
  /** 4: group buying. */
  activity_type: number
  activity_id?: Id
  orderList: { order_id: Id; is_manghe?: Switch }[]
  /** Coupons that came with the order. */
  give_coupon?: {
    title: string
    coupon_price: Amount
    use_min_price: Amount
    /** 1: valid from `use_start_time` to `use_end_time`, 0: for `coupon_time` days. */
    coupon_type: 0 | 1
    use_start_time?: string
    use_end_time?: string
    coupon_time?: number
  }[]
}

// Mall orders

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

/** One merchant's order. */
export interface OrderRecord {
  order_id: Id
  order_sn: string
  group_order_id: Id
  mer_id: Id
  merchant: { mer_show_name: string; mer_logo: string; contact_code?: string }
  /**
   * 0 to be shipped, 1 on its way, 2 received, 3 done, 9 group buying waits for others, 10 a presale's final payment is
   * due, 11 it was missed, 31 revocation asked for, -1 refunded, -2 revoked.
   */
  status: number
  /** 1: fetched at the merchant's with `verify_code`. */
  order_type: 0 | 1
  /** 2 presale, 4 group buying. */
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

export interface TrackingEntry {
  context?: string
  /** Stands in for an empty `context`. */
  status?: string
  time: string
}

export interface RefundOrder {
  refund_order_id: Id
  refund_order_sn: string
  status_time: string
  refund_num: number
  refundProduct: { product: { cart_info: CartGoods } }[]
}

export interface OrderCounts {
  all: number
  /** Unpaid checkouts. */
  noPay: number
  /** To be shipped. */
  noPostage: number
  /** To be received. */
  noDeliver: number
}

// Warehouse items

export interface StoredItem {
  id: Id
  num: number
  /** Set, and not "no": a draw's prize. */
  product_key?: string | null
}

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

// Buying and paying

export const orderConfirm = post<(order: OrderCheckRequest) => OrderCheck>('order/check')
export const orderCreate = post<(order: OrderCreateRequest) => OrderPayResult>('order/create')
/**
 * Resolves with every status. 450: the real-name check comes first; 230803: the chosen keys or boxes are gone; 230726: the
 * chosen lucky boxes were taken.
 */
export const orderCreateNoVerify = post<(order: OrderCreateRequest) => OrderPayResult>('order/create', {
  noAuth: true,
  noVerify: true,
})
/** `type` is the pay channel's `value`. */
export const orderPay = post<(orderId: Id, channel: { type: string }) => OrderPayResult>('order/pay/:id')
/** The final payment of a presale order. */
export const presellOrderPay = post<(orderId: Id, channel: { type: string }) => OrderPayResult>('order/presell_pay/:id')
export const orderHlbPay = post<(orderId: Id, record: Plain) => Plain>('order/payHlbWxApplet/:id')

export const buyStoreItem = post<(purchase: PointsPurchase) => { order_id: Id }>('store/product/buy')
/** Resolves with every status: 230726 and 450 as in `orderCreateNoVerify`. */
export const buyStoreItemNoVerify = post<(purchase: PointsPurchase) => { order_id: Id }>('store/product/buy', {
  noVerify: true,
})
/** Paid with star value. */
export const starBuyStoreItem = post<(purchase: { product_id: Id; num: number }) => void>(
  'store/product/starBuyStoreItem',
)
export const getCDKey = post<(record: Plain) => Plain>('store/product/cdkey/exchange')

export const changeCartNum = post<(cartId: Id, change: CartChange) => void>('user/cart/change/:id')
export const getCartCounts = get<() => { count: number }[]>('user/cart/count')
/** A random discount; `fleet_schedule_id` is 0 for a prize draw. */
export const getcartRandom = post<
  (purchase: { product_id: Id; num: number; coupon_id: Id; fleet_schedule_id: Id }) => { randomAmout: Amount }
>('user/cart/randomSubtractAmount')
export const getCouponsOrderPrice = get<(totalPrice: Amount, cart: { cartId: Id }) => CouponUserRecord[]>(
  'coupon/order_price?total_price=:price',
)
export const getShareCallback = post<() => Plain>('user/cart/shareCreate')

// Whether an order is paid

export const groupOrderCheck = get<(orderId: Id) => GroupOrderCheck>('order/group_order_check/:id')
export const groupOrderNewCheck = get<(orderId: Id) => GroupOrderCheck>('collage/check/:id')
export const checkRecharge =
  get<
    (query: { orderId: Id }) => {
      paid: Switch
      recharge_type: Id
      price: Amount
      pay_time: string
      uid: Id
      order_id: Id
    }
  >('user/check_recharge')
export const getPayOrder = get<(orderId: Id) => PaidOrder>('order/pay_order/:id')

// Mall orders

export const orderData = get<() => OrderCounts>('order/counts')
/** `status` -2 all, 0 to be shipped, 1 on their way, 10 presales awaiting the final payment. */
export const getOrderList =
  get<(query: Paging & { status: number }) => { list: OrderRecord[]; count: number }>('order/list')
/** Unpaid checkouts. */
export const groupOrderList = get<(query: Paging) => { list: GroupOrderRecord[] }>('order/group_order_list')
export const getOrderDetail = get<(orderId: Id) => OrderRecord>('order/detail/:id')
export const groupOrderDetail = get<(groupOrderId: Id) => GroupOrderRecord>('order/group_order_detail/:id')
/** Puts an order's goods into the cart again. */
export const orderAgain =
  post<(order: { data: { product_id: Id; product_attr_unique: string; cart_num: number }[] }) => { cart_id: Id[] }>(
    'order/again',
  )
/** Revokes a paid order; `unOrderCancel` gives up an unpaid checkout. */
export const orderCancel = post<(orderId: Id) => void>('order/revoke/:id')
export const unOrderCancel = post<(groupOrderId: Id) => void>('order/cancel/:id')
export const orderDel = post<(orderId: Id) => void>('order/delete/:id')
/** Confirms that the goods arrived. */
export const orderTake = post<(orderId: Id) => void>('order/take/:id')
/** `opt_type` 1 urges the merchant to ship, 2 refuses a delay. */
export const delayApi = post<(order: { order_id: Id; opt_type: 1 | 2 }) => void>('order/userDealDelayDelivery', {
  noAuth: true,
})
export const express =
  get<(orderId: Id) => { order: OrderRecord; express: TrackingEntry[] | { data?: TrackingEntry[] } }>(
    'order/express/:id',
  )
/** A picture of the code that the buyer shows when fetching the goods. */
export const verifyCode = get<(orderId: Id) => { qrcode: string }>('order/verify_code/:id')
export const refundDetail = get<(refundOrderId: Id) => RefundOrder>('order/refund_detail/:id')

// The warehouse

export const getStoreList = get<(query?: WarehouseQuery) => WarehouseItem[]>('user/store')
/** A pick-up; `pay_type` is "storeItem". */
export const newtihuo = post<(order: OrderCreateRequest) => OrderPayResult>('order/create_store_item')
export const recycleStoreItem = post<(productId: Id, item: StoredItem) => void>('store/product/recycle/:id')

/** The requests behind `sellStoreItem`. */
export const sellGoods = post<(productId: Id, item: StoredItem) => void>('store/product/sell/:id')
export const sellPrize = post<(item: StoredItem & { draw_type: 'coin' }) => void>('store/product/manghe/drawProduct')
export const sellStoreItem = (productId: Id, item: StoredItem) =>
  (item.product_key ?? 'no') === 'no' ? sellGoods(productId, item) : sellPrize({ ...item, draw_type: 'coin' })
/** `ids` and `nums` are joined by commas, in the same order. */
export const sellStoreItemAll = post<(items: { ids: string; nums: string }) => void>('store/product/sells')

// Gifts

/** The new gift's id comes in the reply's `message`. */
export const sendStoreGift = post<(productId: Id, item: StoredItem) => void>('store/product/send_gift/:id')
/** These three resolve with every status, which tells how the receipt went. */
export const recStoreGift = post<(giftId: Id) => void>('store/product/rec_gift/:id', { noVerify: true })
export const receiveGiftCardKey = post<(giftId: Id) => CardKeyGift | null>('store/product/rec_secret_gift/:id', {
  noVerify: true,
})
export const receiveGiftStoreProduct = post<(giftId: Id) => void>('store/storeCardBook/receiveGiftStoreProduct/:id', {
  noVerify: true,
})

// Blind boxes

/** The requests behind `openManghe`. */
export const openOwnManghe = post<(boxId: Id, record: Plain) => Plain>('store/product/manghe/open/:id')
export const openShareManghe = post<(record: Plain) => Plain>('store/product/manghe/openShareManghe')
export const openManghe = (boxId: Id, shareId: Id | undefined, record: Plain) =>
  shareId && String(shareId) === String(boxId) ? openShareManghe(record) : openOwnManghe(boxId, record)
export const tryOpenManghe = post<(boxId: Id) => Plain>('store/product/manghe/try_open/:id', { noAuth: true })
