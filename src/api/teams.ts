import { type Amount, get, guest, guestList, type Id, list, type Paging, post, type Switch } from './endpoint.ts'
import type { Buyers, GiftPackageOffer, Person } from './shared.ts'

// A team break

/** What team breaks, prize draws and chicken boxes tell alike of their sale. */
export interface DrawSale {
  store_name: string
  price: Amount
  /** 1: the user's first purchase costs `first_buy_price`. */
  is_first_buy: Switch
  first_buy_price: Amount
  total_num: number
  surplus_num: number
  /** 1: the user may only buy `surplus_limit_count` more. */
  is_limit: Switch
  surplus_limit_count: number
  gift_package?: GiftPackageOffer
}

export interface TeamPrize {
  /** Or `AWARD.nothing`. */
  award_product_id: number
  award_product_name: string
  award_product_image: string
  award_product_level: string
  /** In percent. */
  award_product_rate: number
}

export interface Ticket {
  user_id: number
  /** The box; 0 while none is chosen. */
  select_number: number
  avatar?: string
}

/** The current period of a team break. */
export interface TeamBreak extends DrawSale {
  product_id: Id
  schedule_id: Id
  schedule_number: number
  image: string
  mer_logo: string
  /** 0: a partner's shop. */
  is_official_mer: Switch
  /** Sold out. */
  is_end: Switch
  /** Seconds left to choose boxes; -1: nobody chooses now. */
  select_number_time: number
  fleetProductList: TeamPrize[]
  fleetProductBuyList: Ticket[]
}

export const CarDetail = get<(id: Id) => TeamBreak>('store/product/starCard/smallTeamDetail/:id', guest)

export interface Period {
  fleet_schedule_id: Id
  schedule_number: number
  schedule_is_cancel: Switch
}

/** Newest first. */
export const SchHistory = get<(id: Id) => Period[]>('store/product/starCard/smallTeamHistorySchedule/:id', guestList)

export interface TeamDraw extends Person {
  select_number: number
  award_product_level: string
  /** Empty: nothing won. */
  product_name: string
  open_time: string
}

export const CarLog = get<(period: Id) => TeamDraw[]>('store/product/starCard/smallTeamDrawLog/:id', guestList)
export type Slots = { select_number: number[]; schedule_id: Id; product_id: Id }
export const SelectPit = post<(slots: Slots) => void>('store/product/starCard/userSelectPit', guest)

// The user's

/** A period of a team break that is still selling. */
export interface RunningPeriod {
  product_id: Id
  schedule_number: number
  fleet_image: string
  fleet_name: string
  total_num: number
  surplus_num: number
  fleetProductBuyList: Buyers
}

export const getMyFleetOnList = get<() => RunningPeriod[]>('user/getMyFleetOnList', list)

export interface WonPrize {
  product_id?: Id
  product_image: string
  product_name: string
  award_product_level: string
  /** Points that come with it. */
  gift_score?: number
}

export interface EndedPeriod extends Omit<Period, 'schedule_is_cancel'> {
  image: string
  store_name: string
  open_time: string
  /** Withdrawn and refunded. */
  schedule_is_cancel: Switch | boolean
  /** The user has seen his prizes. */
  is_open: Switch | boolean
  /** His draws. */
  fleetProductBuyList?: WonPrize[]
}

export const getMyFleetEndList = get<(paging: Paging) => EndedPeriod[]>('user/getMyFleetEndList', list)
/** In the order of the reveal; the period then counts as seen. */
export const openFleetAward = post<(period: Id) => WonPrize[]>('user/openFleetAward/:id', guestList)
