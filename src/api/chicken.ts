import { get, type Id, type Paging, post, twins } from './endpoint.ts'
import type { CardKey } from './openCard.ts'

type Plain = Record<string, unknown>

/** The keys of a paid order. The chicken reveal sends product and count alone. */
export interface RevealQuery {
  product_id: Id
  num: Id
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
export const getRubbingCardInfo = get<(round: { id: Id; num: Id; group_id: Id }) => RevealReply>(
  'store/product/rubbingScheduleCardInfo',
)
export const updateRubbingCard = post<(record: Plain) => void>('store/product/updateRubbingCard')

// The user's chicken boxes

export const getMyChickenFleetOnList = get<() => { list: Plain[] }>('user/getMyChickenFleetOnList')
export const getMyChickenFleetEndList = get<(paging: Paging) => Plain[]>('user/getMyChickenFleetEndList')
export const getGroupScheduleInfo = get<(group: Id) => Plain[]>('user/getGroupScheduleInfo/:id')
export const getMyChickenTickets = get<(group: Id) => Plain[]>('user/getMyChickenTickets/:id')
export const getChickenPublicList = get<(group: Id, tab: { opt_type: Id }) => Plain[]>(
  'store/product/chickenPublic/:id',
)
export const getShowChickenRewards = get<(group: Id) => { awardList: Plain[]; myCarMi: Plain[] }>(
  'store/product/showChickenRewards/:id',
)
export const joinChickenRewards = get<(group: Id) => { awardList: Plain[]; chickenInfo: Plain; otherData: Plain }>(
  'store/product/joinChickenRewards/:id',
)
export const userJoinChicken = post<(group: { fleet_group_id: Id }) => void>('store/product/userJoinChicken')
