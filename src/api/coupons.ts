import { type Amount, get, guest, guestList, type Id, type Paging, type Plain, post, type Switch } from './endpoint.ts'
import type { CouponRange, CouponShelf, CouponUserRecord, ProductCard } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// The user's coupons

export const getCouponList = get<(query: Paging) => { list: CouponUserRecord[] }>('coupon/list', guest)
/** Coupons granted to the user and not claimed yet. */
export const getUnclaimedList = get<() => { list: CouponUserRecord[]; count: number }>('coupon/unclaimed_lst', guest)

// One coupon

export const CheckCoupon = get<(couponId: Id) => CouponShelf>('coupon/detail/:id', guest)
export const CouponDetailNew = get<(couponId: Id) => CouponUserRecord & { exchange_code: string }>(
  'coupon/detailNew/:id',
  guest,
)
export const getCouponProduct = get<(query: Paging & { coupon_id: Id }) => ProductCard[]>(
  'coupon/couponProduct',
  guestList,
)
export const CouponReceive = post<(couponUserId: Id) => void>('coupon/receive/:id', guest)
export const UseCode = post<(record: { code: string }) => void>('coupon/code_receive', guest)

// Coupons on offer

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

export interface CouponCenterPage {
  list: CouponCenterRow[]
  head_pic: string
  head_url: string
  use_rule: string
}

export const couponCenterList =
  get<(query: Paging & { type?: Id; mer_id?: Id }) => CouponCenterPage>('coupon/centerLst')
/** A coupon on offer on a break's page. */
export type BreakCoupon = Omit<CouponCenterRow, 'mer_id' | 'status'>
/** Those that this break takes, and the merchant's others. */
export const getCouponProductList =
  get<(shop: { product_id: Id; mer_id: Id }) => { list: BreakCoupon[] }>('coupon/couponProductList')
export const getOtherCouponList =
  get<(shop: { product_id: Id; mer_id: Id } & Paging) => { list: BreakCoupon[] }>('coupon/otherCouponList')
export const getCoupons = get<(goods: { ids: Id }) => Plain[]>('coupon/product', guestList)
export const getShopCoupons = get<(merchant: Id) => { status: Id; issue: unknown }[]>('coupon/store/:id', guestList)
export const getReceiveCacheLst = get<() => Plain>('coupon/cacheLst')
export const lingquCoupon = get<(record: Plain) => Plain>('coupon/privilege', guest)

// Gift packages

export interface GiftPackage {
  package_name: string
  package_desc: string
  list: CouponUserRecord[]
  can_receive: Switch
}

/** `opt_type` 1 finds the package by its id, 2 by its code. Refused with "礼包不存在" when there is none. */
export const GiftPackageDetail = get<(query: { opt_type: 1 | 2; package_id?: Id; code?: string }) => GiftPackage>(
  'gift_package/detail',
  guest,
)
export const getCodeReceive = post<(record: { code: string }) => void>('gift_package/code_receive', guest)
export const getPackageIdReceive = post<(packageUserId: Id) => void>('gift_package/receive/:id', guest)
/** Counts a tap on the package's popup. */
export const packagePopClick = post<(record: { package_id: Id }) => void>('gift_package/package_pop_click', guest)
export const drawNewHandGuideCouponApi = post<(record: { product_id: Id }) => void>(
  'gift_package/drawNewHandGuideCoupon',
  guest,
)
