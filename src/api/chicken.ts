import { get, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { CardKey } from './openCard.ts'
import type { ChickenGroup, ChickenPrize, ChickenRound, ChickenTeam } from './starCard.ts'

// The keys of a paid order

/** The chicken reveal sends product and count alone. */
export interface RevealQuery {
  product_id: Id
  num: Id
  /** 1 money, 2 points. */
  pay_type?: Id
  order_id?: Id
}
export interface RevealReply {
  /** Keys in the whole order; `carmi_list` holds those of the page. */
  carmi_num: number
  carmi_list: CardKey[]
  mer_log?: string
}

export const rubbingOpenCardInfo = twins(
  get<(query: RevealQuery & Partial<Paging>) => RevealReply>('store/product/rubbingOpenCardInfo'),
  get<(query: RevealQuery & Partial<Paging>) => RevealReply>('store/product/rubbingFuBoxInfo'),
)
/** Only the order's team cards. */
export const rubbingOpenCardTeamInfo = twins(
  get<(query: RevealQuery) => RevealReply>('store/product/rubbingOpenCardTeamInfo'),
  get<(query: RevealQuery) => RevealReply>('store/product/rubbingFuBoxTeamInfo'),
)
/** The keys just bought in a round of a chicken box. */
export const getRubbingCardInfo = get<(round: { id: Id; num: Id; group_id: Id }) => RevealReply>(
  'store/product/rubbingScheduleCardInfo',
)
export const updateRubbingCard = post<(record: Record<string, unknown>) => void>('store/product/updateRubbingCard')

// The user's chicken boxes

interface Person {
  avatar: string
  nickname: string
}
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
export interface MyChickenRound extends ChickenRound {
  fleet_image: string
  fleet_name: string
  total_num: number
  draw_type: number
  is_end: Switch
  fleetProductBuyList: { avatar: string }[]
  my_prize?: { award_product_level: string }
}
export interface ChickenTicket {
  chickenFleetGroup: { group_number: number }
  chickenFleetSchedule: { schedule_number: number; group_schedule_id?: Id }
  team_info?: ChickenTeam[]
}

export const getMyChickenFleetOnList = get<() => { list: MyChickenGroup[] }>('user/getMyChickenFleetOnList')
export const getMyChickenFleetEndList = get<(paging: Paging) => MyChickenGroup[]>('user/getMyChickenFleetEndList')
export const getGroupScheduleInfo = get<(group: Id) => MyChickenRound[]>('user/getGroupScheduleInfo/:id')
export const getMyChickenTickets = get<(group: Id) => ChickenTicket[]>('user/getMyChickenTickets/:id')

// The final draw

/** A prize with its winner, or a holder of tickets. */
export interface ChickenPublicRow {
  user: Person
  product?: { image: string; store_name: string }
  chicken_team_name?: string
  team_info?: ChickenTeam[]
}
export interface ChickenResults {
  awardList: {
    product: { product_id: Id; image: string; store_name: string }
    chicken_team_name: string
    user: Person
  }[]
  myCarMi: ChickenTicket[]
}
export interface ChickenFinal {
  awardList: ChickenPrize[]
  chickenInfo: { user_id: Id; user: Person; chicken_num: number; is_join_chicken: Switch; join_time: string }[]
  /** `down_time`: seconds until the user joins by itself. */
  otherData: { down_time: number; my_join: Switch; draw_type: number; other_user_join: Switch }
}

/** `opt_type`: 1 winning keys, 2 holders of tickets. */
export const getChickenPublicList = get<(group: Id, tab: { opt_type: Id }) => ChickenPublicRow[]>(
  'store/product/chickenPublic/:id',
)
export const getShowChickenRewards = get<(group: Id) => ChickenResults>('store/product/showChickenRewards/:id')
/** Who takes part; `userJoinChicken` joins. */
export const joinChickenRewards = get<(group: Id) => ChickenFinal>('store/product/joinChickenRewards/:id')
export const userJoinChicken = post<(group: { fleet_group_id: Id }) => void>('store/product/userJoinChicken')
