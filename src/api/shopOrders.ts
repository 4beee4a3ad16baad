import { type Amount, get, type Id, list, type Paging, post, type Switch } from './endpoint.ts'

// Orders as the staff of a shop handle them

export interface ShopOrderRecord {
  order_id: Id
  order_sn: string
  /** Its state in words. */
  title: string
  /** What can be done with it: 0 change the price while it is unpaid, 1 ship it, -1 pay it back. */
  types: 0 | 1 | -1
  /** "looks": for the buyer, who can't change anything. */
  goname?: 'looks'
  create_time: string
  /** The shop's note; with `is_told` 1 the buyer reads it too. */
  remark: string
  is_told: Switch
  user: { nickname: string; avatar: string }
  real_name: string
  user_phone: string
  user_address: string
  orderProduct: {
    product_num: number
    cart_info: {
      product: { product_id: Id; image: string; store_name: string; suk: string; price: Amount }
      productAttr: { ot_price: Amount }
    }
  }[]
  total_num: number
  total_price: Amount
  coupon_price: Amount
  pay_postage: Amount
  pay_price: Amount
  paid: Switch
  /** "offline": paid outside the app. */
  pay_type: string
  pay_type_name: string
  /** The buyer's message. */
  mark: string
  delivery_type: 'express' | 'send' | 'fictitious'
  /** 2: it has been shipped. */
  _status: number
  delivery_name: string
  delivery_id: string
  /** 1: the buyer has asked to ship it soon. */
  is_urged: Switch
  /** What the buyer wants back. */
  refund?: {
    refund_type: 1 | 2
    refund_price: Amount
    /** They come back with the full amount. */
    total_point: number
    refund_message: string
    mark: string
    pics?: string[]
    create_time: string
    /** How the goods come back: courier and number, once they are under way. */
    parcel: string
  }
}

/** By the order's id or by its number. */
export const shopOrder = get<(id: Id) => ShopOrderRecord>('admin/order/detail/:id')

export type ShopOrderState = 'unpaid' | 'unsent' | 'sent' | 'done' | 'refund'
export const shopOrders =
  get<(query: Paging & { status: ShopOrderState | ''; keyword: string }) => { list: ShopOrderRecord[]; count: number }>(
    'admin/order/list',
  )
/** How many there are of each, and what today has brought. */
export const shopOrderCounts =
  get<
    () => Record<ShopOrderState, number> & {
      mer_name: string
      today: { total: number; pay_price: Amount }
      yesterday: { total: number; pay_price: Amount }
    }
  >('admin/order/counts')

export const changeOrderPrice = post<(id: Id, price: { pay_price: Amount }) => void>('admin/order/price/:id')
export const noteOrder = post<(id: Id, note: { remark: string; is_told: 0 | 1 }) => void>('admin/order/remark/:id')
export const confirmOffline = post<(id: Id) => void>('admin/order/offline/:id')
export const refundShopOrder = post<(id: Id, refund: { refund_price: Amount }) => void>('admin/order/refund/:id')
export const refuseRefund = post<(id: Id, answer: { message: string }) => void>('admin/order/refuse/:id')

export const getCouriers = get<() => { label: string }[]>('admin/order/couriers', list)
export const shipOrder =
  post<(sn: Id, parcel: { delivery_type: 'express' | 'send'; delivery_name: string; delivery_id: string }) => void>(
    'admin/order/delivery/:id',
  )

/** Goods that the buyer fetches: whose code it is, and that they were handed out. */
export const orderOfCode = get<(code: Id) => ShopOrderRecord>('admin/order/code/:code')
export const handOver = post<(code: Id) => void>('admin/order/code/:code')

export interface OrderDay {
  /** "2026-01-31". */
  day: string
  total: number
  pay_price: Amount
}
/** Both days are counted; `before` sums up as many days before them, and a single day is told by its hours too. */
export const orderStatistics =
  get<
    (period: { start: string; end: string }) => {
      list: OrderDay[]
      hours?: OrderDay[]
      before: Omit<OrderDay, 'day'>
    }
  >('admin/order/statistics')
