import { type Amount, get, type Id, list, type Plain, post, type Switch } from './endpoint.ts'
import type { CouponUserRecord, PayChannel } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// The cart

export interface TeamChoice {
  team_id: Id
  num: number
}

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

export interface CartEntry {
  cart_id: Id
  /** Goes on to the order creation. */
  product_key: string
}

export const postCartAdd = post<(entry: CartCreateRequest) => CartEntry>('user/cart/create')
/** Resolves with every status, see `REFUSED`. */
export const postCartAddNoVerify = post<(entry: CartCreateRequest) => CartEntry>('user/cart/create', { noVerify: true })
export const addToCart = postCartAddNoVerify

export interface CartChange {
  cart_num: number
  team_info?: TeamChoice[]
  act_id?: Id
}

export const changeCartNum = post<(cartId: Id, change: CartChange) => void>('user/cart/change/:id')
export const getCartCounts = get<() => { count: number }[]>('user/cart/count', list)
/** A random discount; `fleet_schedule_id` is 0 for a prize draw. */
export const getcartRandom = post<
  (purchase: { product_id: Id; num: number; coupon_id: Id; fleet_schedule_id: Id }) => { randomAmout: Amount }
>('user/cart/randomSubtractAmount')

// The order

export interface OrderCheckRequest {
  /** None, or 0, where nothing is sent. */
  address_id?: Id | null
  cart_id: Id[]
  pay_type: 'storeItem' | ''
}

/** From a product's id to the `coupon_user_id` that pays for it; an empty list when none does. */
export type ProductCoupons = Record<string, Id> | never[]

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
    /** See `PRESELL_TYPE`. */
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

export interface OrderCheckLine extends CartGoods {
  cart_num: number
  product_id: Id
  product_type: number
  /** The address is out of reach for it. */
  undelivered?: boolean | Switch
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

export const checkOrder = post<(order: OrderCheckRequest) => OrderCheck>('order/check')
export const orderConfirm = checkOrder
export const getCouponsOrderPrice = get<(totalPrice: Amount, cart: { cartId: Id }) => CouponUserRecord[]>(
  'coupon/order_price?total_price=:price',
  list,
)
export const getconfigPayChannel = get<(product?: { product_id: Id }) => PayChannel[]>('config/pay_channel', list)
/** The same request, as the sheets of the breaks know it. */
export const getPayChannel = getconfigPayChannel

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

export interface MiniProgramPayment {
  order_id: Id
  order_type?: Id
  recharge_type?: Id
  [more: string]: unknown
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

/** Answers every creation and payment of an order. */
export interface OrderPayResult {
  /**
   * Tells the outcome when `result` names no pay channel: "success" and "balance" are paid, "ORDER_EXIST",
   * "EXTEND_ORDER", "PAY_ERROR" and "error" are not. Others name a channel.
   */
  status: string
  result: PaymentLaunch
}

export const orderCreate = post<(order: OrderCreateRequest) => OrderPayResult>('order/create')
/** Resolves with every status, see `REFUSED`. */
export const orderCreateNoVerify = post<(order: OrderCreateRequest) => OrderPayResult>('order/create', {
  noAuth: true,
  noVerify: true,
})

// Paying and giving up

/** `type` is the pay channel's `value`. */
export const orderPay =
  post<(orderId: Id, payment: { type: string; return_url?: string }) => OrderPayResult>('order/pay/:id')
export const orderRepay = orderPay
/** The final payment of a presale order. */
export const presellOrderPay = post<(orderId: Id, channel: { type: string }) => OrderPayResult>('order/presell_pay/:id')
export const orderHlbPay = post<(orderId: Id, record: Plain) => Plain>('order/payHlbWxApplet/:id')
/** Gives up an unpaid checkout; `orderRevoke` revokes a paid order. */
export const orderCancel = post<(groupOrderId: Id) => void>('order/cancel/:id')
export const unOrderCancel = orderCancel

// Whether it is paid

export interface OrderStatusReply {
  orderList: { order_id: Id; order_sn: string; paid: Switch; pay_time: string; create_time: string }[]
  /** Repays and cancels the order. */
  group_order_id?: Id
  group_order_sn: string
  /** Seconds left to pay; 0 or less: too late. */
  count_down_pay: number
}

export const queryOrderStatus = get<(orderId: Id) => OrderStatusReply>('order/status/:id')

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

export interface PaidOrder {
  paid: Switch
  pay_price: Amount
  /** See `ORDER_PAID_BY`; "offline" is an offline payment. */
  pay_type: Id
  pay_type_name: string
  create_time: string
  product_id: Id
  erp_product_id?: Id
  /** Counts like `PRODUCT_TYPE`. */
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

export const getPayOrder = get<(orderId: Id) => PaidOrder>('order/pay_order/:id')

// Paying with points or star value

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
  /** The period of a team break; an empty text when there is none. */
  schedule_id?: Id
  /** `unique` of the chosen variant of goods. */
  product_attr_unique?: string
}

export const buyStoreItem = post<(purchase: PointsPurchase) => { order_id: Id }>('store/product/buy')
/** Resolves with every status, see `REFUSED`. */
export const buyStoreItemNoVerify = post<(purchase: PointsPurchase) => { order_id: Id }>('store/product/buy', {
  noVerify: true,
})
export const jifenPay = buyStoreItem
/** Paid with star value. */
export const starBuyStoreItem = post<(purchase: { product_id: Id; num: number }) => void>(
  'store/product/starBuyStoreItem',
)
