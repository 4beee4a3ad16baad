import { type Amount, get, guest, guestList, type Id, list, type Paging, post, type Switch } from './endpoint.ts'
import type { Person } from './shared.ts'
import type { DrawSale, Slots, TeamPrize, WonPrize } from './teams.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// A chicken box: it is sold in rounds, and its chicken tickets take part in a final draw

export interface ChickenGroup {
  fleet_group_id: Id
  group_number: number
  /** See `DRAW_TYPE`. */
  draw_type: number
  chicken_ticket_count?: number
  /** Keys for each ticket. */
  chicken_ticket_draw_count?: number
  /** Keys that win the final draw. */
  chicken_count?: number
  /** See `GROUP_STATUS`. */
  group_status?: number
}

export interface ChickenRound {
  group_schedule_id: Id
  schedule_number: number
  product_id?: Id
  /** See `ROUND_STATUS`. */
  schedule_status: number
  surplus_num?: number
  schedule_is_cancel?: Switch
  /** 1: there is a recording; `display_status` 1: it may be shown. */
  is_upload_live?: Switch
  display_status?: Switch
  record_url?: string
  chickenFleetGroup?: Partial<ChickenGroup>
}

export interface ChickenPrize
  extends Pick<TeamPrize, 'award_product_id' | 'award_product_image' | 'award_product_name'> {
  /** Its own, in percent. */
  rate: Amount
}

export interface ChickenBox extends DrawSale {
  product_id: Id
  /** The round on sale. */
  schedule_id: Id
  image: string
  mer_logo: string
  is_official_mer: Switch
  fleetProductBuyList: { avatar: string }[]
  prize_product: { id: Id; award_product_image: string; award_product_name: string }[]
  /** By "吃鸡", "A赏" and "base赏"; rates in percent. */
  award_product_rate: Record<string, Amount>
  fleetProductList: Record<string, ChickenPrize[]>
  schedule_list: ChickenRound[]
  fleet_group_info: ChickenGroup
  is_live: Switch
  /** 1: there is a recording; `display_status` 1: it may be shown. */
  is_show_live: Switch
  display_status: Switch
  record_url?: string
  live_fleet_group_id?: Id
  live_group_number?: number
  live_schedule_number?: number
}

export const kunMachineDetail = get<(id: Id) => ChickenBox>('store/product/chickenFleetDetail/:id', guest)

export interface ChickenPurchase {
  user: Person
  chickenFleetGroup: { group_number: number }
  chickenFleetSchedule: { schedule_number: number }
  buy_num: number
  create_time_desc: string
}

export const getKunBuy = get<(id: Id) => ChickenPurchase[]>('store/product/getGroupBuyHistory/:id', guestList)
export const chooseKun = post<(slots: Slots) => void>('store/product/userSelectChickenPit', guest)
/** `opt_type` 1: the rounds of a group; 2: the groups of a product. Newest first. */
export const kunhistory = get<(id: Id, tab: { opt_type: Id }) => (Partial<ChickenRound> & Partial<ChickenGroup>)[]>(
  'store/product/chickenFleetHistorySchedule/:id',
  guestList,
)

export interface ChickenTeam {
  chicken_team_name: string
  is_prize: Switch
}

/** The result of one buyer: in a round, or in the final draw. */
export interface ChickenDraw {
  user: Person
  schedule_status?: number
  award_product_level?: string
  ka_mi?: string[]
  prize_team_name?: string
  /** The final draw: 1 when the ticket won. */
  is_chicken?: Switch
  team_info?: ChickenTeam[]
}

/** `opt_type` 1: the results of a round; 2: those of a group's final draw. */
export const kunhistorydetail = get<(id: Id, tab: { opt_type: Id }) => ChickenDraw[]>(
  'store/product/chickenFleetDrawLog/:id',
  guestList,
)
export const getChickenFleetGroupApi = get<(box: { product_id: Id }) => ChickenGroup[]>(
  'store/product/getChickenFleetGroup',
  guestList,
)

export interface FinalPrize {
  product_id: Id
  product_image: string
  product_name: string
  award_product_level: string
}

/** The prizes of the final draw. */
export const getkunAward = get<(group: Id) => FinalPrize[]>('store/product/chickenAward/:id', guestList)

// The user's

export interface MyChickenGroup extends ChickenGroup {
  image: string
  store_name: string
  /** 1: received as a gift. */
  is_gift: Switch
  create_time: string
  update_time: string
  /** Rounds that are finished, and all. */
  finish_count: number
  group_schedule_count: number
  /** The user's chicken tickets. */
  chicken_num: number
  /** 1: the user takes part in the final draw. */
  is_join_chicken: Switch
  /** Set: the user won it. */
  is_prize: Switch
}

export const getMyChickenFleetOnList = get<() => { list: MyChickenGroup[] }>('user/getMyChickenFleetOnList')
export const getMyChickenFleetEndList = get<(paging: Paging) => MyChickenGroup[]>('user/getMyChickenFleetEndList', list)

export interface MyChickenRound extends ChickenRound {
  fleet_image: string
  fleet_name: string
  total_num: number
  draw_type: number
  is_end: Switch
  fleetProductBuyList: { avatar: string }[]
  my_prize?: { award_product_level: string }
}

export const getGroupScheduleInfo = get<(group: Id) => MyChickenRound[]>('user/getGroupScheduleInfo/:id', list)

export interface ChickenTicket {
  chickenFleetGroup: { group_number: number }
  chickenFleetSchedule: { schedule_number: number; group_schedule_id?: Id }
  team_info?: ChickenTeam[]
}

export const getMyChickenTickets = get<(group: Id) => ChickenTicket[]>('user/getMyChickenTickets/:id', list)

export interface ChickenKey {
  id: Id
  /** Names of teams joined by "/". */
  star_secret: string
  prize_team_name: string
  is_prize: Switch
  /** "未中卡", "A赏" or "吃鸡票"; empty before the draw. */
  award_product_level: string
  /** Or one of `AWARD`. */
  award_product_id: number
  product_id?: Id
  product_image?: string
  product_name?: string
  /** Set: given away. */
  is_send: Switch
}

export interface ChickenOrder {
  chicken_fleet_schedule_info: ChickenRound & {
    fleet_group_id: Id
    fleet_image: string
    fleet_name: string
    /** The user's draws. */
    buy_count: number
    schedule_is_end: Switch
    /** Set: a chicken ticket can be given away. */
    is_show_send_menu: Switch
    chickenFleetGroup: { group_number: number; group_price: Amount; draw_type: number }
  }
  ka_mi: ChickenKey[]
  order_list: {
    total_price: Amount
    first_reduce_amount: Amount
    coupon_price: Amount
    purchase_discount: Amount
    pay_price: Amount
    /** See `PAID_WITH`. */
    pay_type: Id
    create_time: string
  }[]
}

export const kunOrderDetail = get<(round: Id) => ChickenOrder>('store/product/chickenFleetOrderInfo/:id', guest)
export const openkun = post<(round: Id) => WonPrize[]>('store/product/openChickenFleetAward/:id', guestList)

/** A round that the user took part in. */
export interface PlayedRound extends ChickenRound {
  /** "未中卡", "A赏" or "吃鸡票". */
  award_product_level: string
  /** The user's keys: names of teams joined by "/". */
  team_info: string[]
  prize_team_name: string
}

export const showMyCarmi = get<(group: Id) => PlayedRound[]>('store/product/myCarMi/:id', guestList)

// The final draw

/** A prize with its winner, or a holder of tickets. */
export interface ChickenPublicRow {
  user: Person
  product?: { image: string; store_name: string }
  chicken_team_name?: string
  team_info?: ChickenTeam[]
}

/** `opt_type`: 1 winning keys, 2 holders of tickets. */
export const getChickenPublicList = get<(group: Id, tab: { opt_type: Id }) => ChickenPublicRow[]>(
  'store/product/chickenPublic/:id',
  list,
)

export interface ChickenResults {
  awardList: {
    product: { product_id: Id; image: string; store_name: string }
    chicken_team_name: string
    user: Person
  }[]
  myCarMi?: ChickenTicket[]
}

export const getShowChickenRewards = get<(group: Id) => ChickenResults>('store/product/showChickenRewards/:id')

export interface ChickenFinal {
  awardList: FinalPrize[]
  chickenInfo?: { user_id: Id; user: Person; chicken_num: number; is_join_chicken: Switch; join_time: string }[]
  /** `down_time`: seconds until the user joins by itself. */
  otherData: { down_time: number; my_join: Switch; draw_type: number; other_user_join: Switch }
}

/** Who takes part; `userJoinChicken` joins. */
export const joinChickenRewards = get<(group: Id) => ChickenFinal>('store/product/joinChickenRewards/:id')
export const userJoinChicken = post<(group: { fleet_group_id: Id }) => void>('store/product/userJoinChicken')
