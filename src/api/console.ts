import type { BreakStatus, CardKey, ChecklistQuery } from './breaks.ts'
import type { ChickenTeam } from './chicken.ts'
import { type Amount, get, guest, guestList, type Id, list, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { LiveSchedule } from './live.ts'
import type { Person } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// What a merchant sold

type SalesQuery = Paging & { product_id: Id; keyword?: string }

export interface BreakSales {
  product_id: Id
  image: string
  store_name: string
  /** Shares sold, and in all. */
  secret_buy_number: number
  secret_number: number
  open_sale_time: string
  open_card_status: BreakStatus
  series: string
  specifications: string
  random_tag?: string
  secret_price: Amount
}

export const openCardDataApi = twins(
  get<(query: Partial<SalesQuery>) => { list: BreakSales[] }>('store/product/openCardData', guest),
  get<(query: Partial<SalesQuery>) => { list: BreakSales[] }>('store/product/fuBoxData', guest),
)

export interface SoldOrder {
  avatar: string
  nickname: string
  uid: Id
  total_num: number
  price: Amount
  phone: string
  create_time: string
  order_sn: string
}

export const openCardBuyRecordApi = twins(
  get<(query: SalesQuery) => { list: SoldOrder[] }>('store/product/openCardBuyRecord', guest),
  get<(query: SalesQuery) => { list: SoldOrder[] }>('store/product/fuBoxBuyRecord', guest),
)

export interface BreakBuyer {
  avatar: string
  nickname: string
  /** The phone number. */
  account: string
  total_point: number
}

/** For both kinds of break. */
export const openCardUserBankListApi = get<(query: SalesQuery) => BreakBuyer[]>(
  'store/product/openCardUserBankList',
  guestList,
)

// A broadcaster's breaks

type ConsoleQuery = Partial<Paging> & { product_id?: Id; fleet_group_id?: Id; sortType?: string }
export const liveBeginApi = get<(query: ConsoleQuery) => { list: LiveSchedule[] }>('store/product/canShow', guest)
/** `entry_status`: empty for all, 1 results entered, 2 not entered. */
export const liveEndApi = get<(query: ConsoleQuery & { entry_status?: Id }) => { list: LiveSchedule[] }>(
  'store/product/endShow',
  guest,
)

export interface ConsoleProduct {
  product_id: Id
  store_name: string
  product_type: number
  mer_id: Id
  /** 1: it can go live now. */
  can_live: Switch
}

export const getMerProductApi = get<() => ConsoleProduct[]>('store/product/merProduct', guestList)
/** For uploads to the object storage. */
export const getQlyToken = get<() => { token: string }>('upload/image/token', guest)
type Recording = { product_id: Id; record_url: string }
export const uploadOpenCardVideo = post<(recording: Recording) => void>('store/product/uploadOpenCardVideo', guest)
export const uploadFuBoxVideo = post<(recording: Recording) => void>('store/product/uploadFuBoxVideo', guest)
/** The kind comes first here. */
export const uploadOpenCardVideoApi = (kind: Id, recording: Recording) =>
  (Number(kind) === 1 ? uploadFuBoxVideo : uploadOpenCardVideo)(recording)
export const uploadScheduleVideoApi = post<(recording: { group_schedule_id: Id; record_url: string }) => void>(
  'store/product/uploadScheduleVideo',
  guest,
)

// The results of card-key breaks and lucky boxes

export interface PublishedKey extends CardKey {
  image: string[]
  is_good_card: Switch
}

export const getOpenCardKaMiInfo = post<(product: { product_id: Id }) => PublishedKey[]>(
  'store/product/getOpenCardKaMiInfo',
  list,
)
export const getFuBoxKaMiInfo = post<(product: { product_id: Id }) => PublishedKey[]>(
  'store/product/getFuBoxKaMiInfo',
  list,
)
/** 1 card-key break, 2 lucky box. */
type ResultKind = 1 | 2

/** 1, 1: the user chose it; 0, 1: another editor did. */
interface Chosen {
  is_me: Switch
  is_select: Switch
}

/** The checklist for several editors. `is_select` 1: chosen keys only. `select_num`: the user's. */
export const getKaMiSelectApi = get<
  (query: ChecklistQuery & { is_select: 0 | 1; type: ResultKind }) => {
    list: (CardKey & Chosen)[]
    select_num: number
  }
>('store/product/getKaMiSelect', guest)
/** `opt_type`: 1 takes a key, 2 gives it back. */
export const updateUserSecretApi = post<
  (choice: {
    secret_id: Id
    store_name: string
    opt_type: 1 | 2
    type: ResultKind
    product_id: Id
  }) => Chosen & { select_num: number }
>('store/product/updateUserSecret', guest)

/** A winning key with the photos of its card. */
export interface KeyResult {
  secret_id: Id
  /** The key's text. */
  store_name: string
  image: string[]
  is_good_card: Switch
}

export const getMySecretApi = post<(product: { product_id: Id; type: ResultKind }) => KeyResult[]>(
  'store/product/getMySecret',
  guestList,
)
/** `image`: all photos of the key. */
export const updateMySecretApi = post<(key: Omit<KeyResult, 'store_name'> & { type: ResultKind }) => void>(
  'store/product/updateMySecret',
  guest,
)
/** `opt_type`: 1 saves the entered keys; 2 reads them back, with an empty text in their place. */
export const openCardPreviewApi = post<
  (entry: { opt_type: 1 | 2; product_id: Id; award_product_info: KeyResult[] | '' }) => {
    product_id: Id
    award_product_info: KeyResult[]
  }
>('store/product/openCardPreview', guest)

export interface EditorResults extends Person {
  user_random_id: Id
  update_time: string
  secret_info: KeyResult[]
}

/** What several editors entered: keys, and those with photos. */
export const yuPreviewApi = get<
  (product: { product_id: Id }) => { secret_count: number; image_count: number; list: EditorResults[] }
>('store/product/yuPreview', guest)

export interface ResultPublishRequest {
  /** 1: several editors; the server has their keys already, so the list is empty. */
  is_more_operate: 0 | 1
  /** 1: the first results; 2: a change of the report. */
  opt_type: 1 | 2
  award_product_info: KeyResult[]
  product_id: Id
}

/** Publishes the results. */
export const inputOpenCardLotteryApi = twins(
  post<(results: ResultPublishRequest) => void>('store/product/inputOpenCardLottery', guest),
  post<(results: ResultPublishRequest) => void>('store/product/inputFuBoxLottery', guest),
)

// The results of chicken boxes

export const getKamiApi = get<(group: { fleet_group_id: Id }) => { group_data_id: Id; team_name: string }[]>(
  'store/product/ka_mi',
  guestList,
)
/** Hands the keys of the final draw out at random. */
export const drawKaMiApi = post<(group: { fleet_group_id: Id; product_id: Id }) => void>(
  'store/product/drawKaMi',
  guest,
)
/** The A prizes of a group. */
export const getASanProductApi = get<
  (group: { group_id: Id }) => { award_product_id: Id; product_name: string; product_image: string }[]
>('store/product/getASanProduct', guestList)
/** `ka_mi` is the winning key's text; `award_product_id` -2 stands for a chicken ticket. */
export const inputScheduleLotteryApi = post<
  (result: {
    product_id: Id
    award_product_level: 'A赏' | '吃鸡票'
    group_schedule_id: Id
    ka_mi: string
    award_product_id: Id
  }) => void
>('store/product/inputScheduleLottery', guest)

export interface RoundResult {
  fleet_name: string
  chickenFleetGroup: { group_number: number }
  schedule_number: number
  pit_count: number
  upload_time: string
  /** A prizes and chicken tickets that the group has left. */
  surplus_asan_num: number
  surplus_chicken_num: number
  /** Once it was entered. */
  award_info?: { award_product_level: string; award_star_name: string; image?: string; store_name?: string }
}

/** `opt_type`: 1 to enter the result, 2 to look at it. */
export const chickenFleetVideoInfoApi = get<(round: Id, tab: { opt_type: Id }) => RoundResult>(
  'store/product/chickenFleetVideoInfo/:id',
  guest,
)

export interface FinalResult {
  fleet_name: string
  group_number: number
  join_time: string
  /** `team_info` comes after the draw. */
  chicken_user_list: { user: { nickname: string }; ka_mi_count: number; team_info?: ChickenTeam[] }[]
}

export const chickenGroupVideoInfoApi = get<(group: Id, tab: { opt_type: Id }) => FinalResult>(
  'store/product/chickenGroupVideoInfo/:id',
  guest,
)
