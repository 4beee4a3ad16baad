import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { ProductCard } from './home.ts'

/** What a coupon pays for: 0 product families, 1 listed products, 2 one merchant's shop, 3 the whole platform. */
export type CouponRange = 0 | 1 | 2 | 3

/** One coupon in the hands of one user. */
export interface CouponUserRecord {
  /** This holding: claims the coupon and chooses it for an order. */
  coupon_user_id: Id
  coupon_id: Id
  coupon_title: string
  coupon_price: Amount
  /** The order amount that the coupon needs; 0 for none. */
  use_min_price: Amount
  end_time: string
  /** 0: its usable period has not begun. */
  is_use_time: Switch
  /** 1: it can be used for the order at hand. */
  can_use: Switch
  /** 1: an unpaid order holds it. */
  is_lock: Switch
  /** Chosen for the order at hand; only in the coupons of an order check. */
  checked?: boolean
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  /** The server's words for where it came from. */
  from_type: string
  use_rule: string
  coupon: CouponDefinition
  /** The products of a coupon for listed products. */
  product?: ProductCard[]
}

export interface CouponDefinition extends CouponShelf {
  coupon_id: Id
  type: CouponRange | `${CouponRange}`
  /** Codes of product families, joined by commas. */
  use_product_range?: string
  coupon_type: Switch
}

/** Either at 0: the coupon is withdrawn. */
export interface CouponShelf {
  status: number
  admin_status: number
}

/** A coupon on offer in the coupon centre, a merchant's storefront or a break's coupon sheet. */
export interface CouponCenterRow {
  /** Taking the coupon redeems this code with `UseCode`. */
  exchange_code: string
  coupon_name: string
  coupon_price: Amount
  use_min_price: Amount
  end_time: string
  type: CouponRange
  /** How many one user may take; 0 for any number. */
  user_receives_limit: number
  get_count: number
  remain_count: number
  total_count: number
  use_rule: string
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  /** 1 while the merchant serves. */
  status: number
}

export interface GiftPackage {
  package_name: string
  package_desc: string
  list: CouponUserRecord[]
  can_receive: Switch
}

// The user's coupons

export const getCouponList = get<(query: Paging) => { list: CouponUserRecord[] }>('coupon/list', { noAuth: true })
/** Coupons granted to the user and not claimed yet. */
export const getUnclaimedList = get<() => { list: CouponUserRecord[]; count: number }>('coupon/unclaimed_lst', {
  noAuth: true,
})

// One coupon

export const CheckCoupon = get<(couponId: Id) => CouponShelf>('coupon/detail/:id', { noAuth: true })
export const CouponDetail = CheckCoupon
export const CouponDetailNew = get<(couponId: Id) => CouponUserRecord & { exchange_code: string }>(
  'coupon/detailNew/:id',
  { noAuth: true },
)
export const getCouponProduct = get<(query: Paging & { coupon_id: Id }) => ProductCard[]>('coupon/couponProduct', {
  noAuth: true,
})
export const CouponReceive = post<(couponUserId: Id) => void>('coupon/receive/:id', { noAuth: true })
export const UseCode = post<(record: { code: string }) => void>('coupon/code_receive', { noAuth: true })

// Gift packages

/** `opt_type` 1 finds the package by its id, 2 by its code. Refused with "礼包不存在" when there is none. */
export const GiftPackageDetail = get<(query: { opt_type: 1 | 2; package_id?: Id; code?: string }) => GiftPackage>(
  'gift_package/detail',
  { noAuth: true },
)
export const getCodeReceive = post<(record: { code: string }) => void>('gift_package/code_receive', { noAuth: true })
export const getPackageIdReceive = post<(packageUserId: Id) => void>('gift_package/receive/:id', { noAuth: true })
/** Counts a tap on the package's popup. */
export const packagePopClick = post<(record: { package_id: Id }) => void>('gift_package/package_pop_click', {
  noAuth: true,
})
export const drawNewHandGuideCouponApi = post<(record: { product_id: Id }) => void>(
  'gift_package/drawNewHandGuideCoupon',
  { noAuth: true },
)
