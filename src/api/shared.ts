import type { COUPON_TYPE } from './codes.ts'
import type { Amount, Id, Switch } from './endpoint.ts'

export interface Person {
  avatar: string
  nickname: string
}

export type Buyers = { avatar: string }[]
/** What a coupon pays for. */
export type CouponRange = (typeof COUPON_TYPE)[keyof typeof COUPON_TYPE]

/** Either at 0: the coupon is withdrawn. */
export interface CouponShelf {
  status: number
  admin_status: number
}

export interface CouponDefinition extends CouponShelf {
  coupon_id: Id
  type: CouponRange | `${CouponRange}`
  /** Codes of product families, joined by commas. */
  use_product_range?: string
  coupon_type: Switch
}

/** A product in lists, search and shops. */
export interface ProductCard {
  product_id?: Id
  mer_id?: Id
  product_type?: Id
  store_name?: string
  image?: string
  /** One price, or a range joined by "~" or "-". */
  price?: Amount
  is_first_buy?: Switch
  first_buy_price?: Amount
  surplus_num?: number
  total_num?: number
  is_end?: Switch
  is_live?: Switch
  open_card_status?: number
  /** The way in which shares are sold. */
  random_tag?: string
  have_fission?: Switch
  mer_logo?: string
  mer_show_name?: string
  /** The name that team breaks and chicken boxes show in place of the merchant's. */
  fleet_name?: string
  fleetProductBuyList?: { avatar: string }[]
  product_level_rate?: { level: string; rate: number }[]
  is_card_book?: Switch
  card_book_image?: string
  card_book_name_image?: string
  total_collect_number?: number
  /** 1 blue, 2 yellow, 3 orange. */
  pokemon_theme_color?: number
  pokemon_status?: number
}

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

export interface Banner {
  pic: string
  url: string
}

export interface GiftPackageOffer {
  /** 0: none. */
  package_id: Id
  pop_image?: string
  pop_image_is_show?: Switch
  float_image?: string
  float_image_is_show?: Switch
  /** Seconds left. */
  down_time?: number
}

/** A way to pay. */
export interface PayChannel {
  name: string
  value: string
  /** "0": no picture. */
  icon?: string
  title?: string
  pay_remark?: string
  /** The most that one payment may be; 0 for any amount. */
  pay_limit?: Amount
  /** 1: offered. The app sets it. */
  payStatus?: number
  /** What the user has of it, such as his balance. */
  number?: Amount
}

export interface Merchant {
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  /** Breaks that are open, and those completed. */
  opening_count: number
  complete_count: number
  /** 1: the user follows it. */
  relation_status: Switch
}

export interface Address {
  /** Above 0: an address is set. */
  address_id: Id
  real_name: string
  phone: string
  province: string
  city: string
  district: string
  detail: string
  /** 0 when the server's id isn't known. */
  city_id: Id
  is_default: Switch
  post_code?: string
}
