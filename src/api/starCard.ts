import { type Amount, get, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { ProductCard, SortQuery } from './home.ts'
import type { LiveSchedule } from './live.ts'
import type { CardKey, GiftPackageOffer } from './openCard.ts'

const guest = { noAuth: true }

interface Person {
  avatar: string
  nickname: string
}

// Product lists

export interface TeamBreakCard extends ProductCard {
  fleet_image?: string
  /** "A赏" and so on. */
  product_level?: string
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

/** `no_kun` 1 leaves the chicken boxes out. Without a record all rows come. */
export const getCarList = get<(sort?: SortQuery & { no_kun?: 1 }) => TeamBreakCard[]>(
  'store/product/starCard/smallTeamList',
  guest,
)
/** Without a record all rows come. */
export const getFanList = get<(sort?: SortQuery) => ProductCard[]>('store/product/starCard/aRewardList', guest)
export const getFuheList = get<(sort: SortQuery) => ProductCard[]>('store/product/fuBoxLst', guest)
export const getOpenCardList = get<(sort: SortQuery) => ProductCard[]>('store/product/openCardLst', guest)
export const getPokemonList = get<(sort: SortQuery) => ProductCard[]>('store/product/pokemonList', guest)
export const getOriginBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/originalBoxList', guest)
export const getBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/chickenFleetList', guest)
export const merchantList = get<(paging: Paging) => { list: Merchant[] }>('store/merchant/list', guest)

// Team breaks

/** What team breaks, prize draws and chicken boxes tell alike of their sale. */
interface DrawSale {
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
export interface TeamPrize {
  /** -1: nothing. */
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
export interface Period {
  fleet_schedule_id: Id
  schedule_number: number
  schedule_is_cancel: Switch
}
export interface TeamDraw extends Person {
  select_number: number
  award_product_level: string
  /** Empty: nothing won. */
  product_name: string
  open_time: string
}
export interface WonPrize {
  product_id?: Id
  product_image: string
  product_name: string
  award_product_level: string
  /** Points that come with it. */
  gift_score?: number
}
type Slots = { select_number: number[]; schedule_id: Id; product_id: Id }

export const CarDetail = get<(id: Id) => TeamBreak>('store/product/starCard/smallTeamDetail/:id', guest)
/** Newest first. */
export const SchHistory = get<(id: Id) => Period[]>('store/product/starCard/smallTeamHistorySchedule/:id', guest)
export const CarLog = get<(period: Id) => TeamDraw[]>('store/product/starCard/smallTeamDrawLog/:id', guest)
export const SelectPit = post<(slots: Slots) => void>('store/product/starCard/userSelectPit', guest)
/** In the order of the reveal. */
export const openFleetAward = post<(period: Id) => WonPrize[]>('user/openFleetAward/:id', guest)
/** Paid with points. `schedule_id` is an empty text when there is none. */
export const jifenPay = post<(purchase: { num: number; product_id: Id; schedule_id: Id }) => void>(
  'store/product/buy',
  guest,
)

// Prize draws

export interface PrizeDraw extends DrawSale {
  limit_count: number
  /** Draws towards the next progress prize, of those that earn one; 0: there is none. */
  progressOpenCount: number
  progressOpenRate: number
  btn_bubble_img?: string
  gift_point_rate?: Amount
}
/** By level, in the order to show. */
export interface PrizePool {
  awardProductList: Record<string, PoolPrize[]>
  /** In percent. */
  awardRateList: Record<string, Amount>
}
export interface PoolPrize {
  award_product_id: Id
  image: string
  store_name: string
  award_product_surplus: number
  award_product_total: number
  /** In percent. */
  award_product_rate: Amount
  /** In points; absent or 0: points don't buy it back. */
  sell_price?: Amount
}
export interface DrawLogEntry extends Person {
  productLevel: string
  image: string
  store_name: string
  create_time: string
}
export interface DrawResult {
  /** -1: nothing won. */
  product_id: number
  image: string
  level: string
  store_name: string
  /** Points that come with it. */
  gift_score: number
}

export const FangoodsDetail = get<(id: Id) => PrizePool>('store/product/starCard/aRewardDetail/:id', guest)
export const FanDetail = get<(id: Id) => PrizeDraw>('store/product/starCard/getRewardManghe/:id', guest)
export const FanLog = get<(id: Id) => DrawLogEntry[]>('store/product/starCard/getOpenMangheLog/:id', guest)
/** A trial; nothing of it is kept. */
export const FanTry = post<(id: Id) => DrawResult>('store/product/starCard/openARewardTry/:id', guest)
export const FanOpen = post<(id: Id) => DrawResult>('store/product/starCard/openAReward/:id', guest)
/** Opens all draws that the user has paid, in the order of the reveal. */
export const NewOpenFleetAward = post<(id: Id) => { product_list: DrawResult[]; open_point_total: number }>(
  'user/openARewardAward/:id',
  guest,
)
/** A progress prize that was just won; without an `image` there is none. */
export const getprogress = post<(id: Id) => { image?: string; store_name?: string }>(
  'user/openARewardProgress/:id',
  guest,
)
/** 1: there are card books; 1: one of them has news. */
export const getCardBookStatusInfo = get<(id: Id) => { is_card_book: Switch; is_compass_card_book: Switch }>(
  'store/product/starCard/getCardBookStatusInfo/:id',
)

// Chicken lucky boxes: a box is sold in rounds, and its chicken tickets take part in a final draw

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
  fleetProductList: Record<string, Pick<TeamPrize, 'award_product_id' | 'award_product_image' | 'award_product_name'>[]>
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
export interface ChickenGroup {
  fleet_group_id: Id
  group_number: number
  /** 1: drawn as soon as a round is sold out; 2: opened live. */
  draw_type: number
  chicken_ticket_count?: number
  /** Keys for each ticket. */
  chicken_ticket_draw_count?: number
  /** Keys that win the final draw. */
  chicken_count?: number
  /** 6 with `draw_type` 2: sold out and not opened yet. */
  group_status?: number
}
export interface ChickenRound {
  group_schedule_id: Id
  schedule_number: number
  product_id?: Id
  /** 1 not started, 2 on sale or waiting to be opened, 3 drawn. */
  schedule_status: number
  surplus_num?: number
  schedule_is_cancel?: Switch
  /** 1: there is a recording; `display_status` 1: it may be shown. */
  is_upload_live?: Switch
  display_status?: Switch
  record_url?: string
  chickenFleetGroup?: Partial<ChickenGroup>
}
/** A round that the user took part in. */
export interface PlayedRound extends ChickenRound {
  /** "未中卡", "A赏" or "吃鸡票". */
  award_product_level: string
  /** The user's keys: names of teams joined by "/". */
  team_info: string[]
  prize_team_name: string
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
export interface ChickenTeam {
  chicken_team_name: string
  is_prize: Switch
}
export interface ChickenPrize {
  product_id: Id
  product_image: string
  product_name: string
  award_product_level: string
}
export interface ChickenPurchase {
  user: Person
  chickenFleetGroup: { group_number: number }
  chickenFleetSchedule: { schedule_number: number }
  buy_num: number
  create_time_desc: string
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
    /** 2: paid with points. */
    pay_type: Id
    create_time: string
  }[]
}
export interface ChickenKey {
  id: Id
  /** Names of teams joined by "/". */
  star_secret: string
  prize_team_name: string
  is_prize: Switch
  /** "未中卡", "A赏" or "吃鸡票"; empty before the draw. */
  award_product_level: string
  /** -2: a chicken ticket. */
  award_product_id: number
  product_id?: Id
  product_image?: string
  product_name?: string
  /** Set: given away. */
  is_send: Switch
}

export const kunMachineDetail = get<(id: Id) => ChickenBox>('store/product/chickenFleetDetail/:id', guest)
export const kunOrderDetail = get<(round: Id) => ChickenOrder>('store/product/chickenFleetOrderInfo/:id', guest)
/** `opt_type` 1: the rounds of a group; 2: the groups of a product. Newest first. */
export const kunhistory = get<(id: Id, tab: { opt_type: Id }) => (Partial<ChickenRound> & Partial<ChickenGroup>)[]>(
  'store/product/chickenFleetHistorySchedule/:id',
  guest,
)
/** `opt_type` 1: the results of a round; 2: those of a group's final draw. */
export const kunhistorydetail = get<(id: Id, tab: { opt_type: Id }) => ChickenDraw[]>(
  'store/product/chickenFleetDrawLog/:id',
  guest,
)
export const chooseKun = post<(slots: Slots) => void>('store/product/userSelectChickenPit', guest)
export const openkun = post<(round: Id) => WonPrize[]>('store/product/openChickenFleetAward/:id', guest)
/** The prizes of the final draw. */
export const getkunAward = get<(group: Id) => ChickenPrize[]>('store/product/chickenAward/:id', guest)
export const showMyCarmi = get<(group: Id) => PlayedRound[]>('store/product/myCarMi/:id', guest)
export const getKunBuy = get<(id: Id) => ChickenPurchase[]>('store/product/getGroupBuyHistory/:id', guest)
export const getChickenFleetGroupApi = get<(box: { product_id: Id }) => ChickenGroup[]>(
  'store/product/getChickenFleetGroup',
  guest,
)
/** `opt_type`: 1 card-key break, 3 lucky box, 2 chicken box. The gift's id comes in `message`. */
export const sendSecretGift = post<(id: Id, gift: { num: number; opt_type: 1 | 2 | 3; secret_id: Id[] }) => void>(
  'store/product/send_secret_gift/:id',
)

// Card books

export interface CardBook {
  show_title: string
  /** Cards that complete the book (0: it can't be completed), and those that the user has. */
  collect_compass: number
  hava_collect_compass: number
  /** 1: the prize was taken. */
  is_achieve: Switch
  gift_product_id: Id
  collectProductList: BookCard[]
}
export interface BookCard {
  award_product_id: Id
  image: string
  store_name: string
  /** How many the user has. */
  product_num: number
  /** Points for each repeated card; 0: none. */
  sell_price: Amount
  is_lighten: Switch
}

export const getCardBookCategory = get<(product: Id) => { card_book_id: Id; card_book_name: string }[]>(
  'store/storeCardBook/getStoreCardBookList/:id',
)
export const getStoreCardBookDetail = get<(book: Id) => CardBook>('store/storeCardBook/getStoreCardBookDetail/:id')
export const drawCardBookAchieve = post<(book: Id) => { image: string; store_name: string }>(
  'store/storeCardBook/drawCardBookAchieve/:id',
)
/** What came of it is told in `message`. */
export const repeatExchangePoints = post<(book: Id) => void>('store/storeCardBook/repeatExchangePoints/:id')
/** The gift's id comes in `message`. */
export const giftStoreProduct = post<(gift: { productId: number; awardProductIdList: Id[] }) => void>(
  'store/storeCardBook/giftStoreProduct',
)

// A broadcaster's breaks

type ConsoleQuery = Partial<Paging> & { product_id?: Id; fleet_group_id?: Id; sortType?: string }
export interface ConsoleProduct {
  product_id: Id
  store_name: string
  product_type: number
  mer_id: Id
  /** 1: it can go live now. */
  can_live: Switch
}

export const liveBeginApi = get<(query: ConsoleQuery) => { list: LiveSchedule[] }>('store/product/canShow', guest)
/** `entry_status`: empty for all, 1 results entered, 2 not entered. */
export const liveEndApi = get<(query: ConsoleQuery & { entry_status?: Id }) => { list: LiveSchedule[] }>(
  'store/product/endShow',
  guest,
)
export const getMerProductApi = get<() => ConsoleProduct[]>('store/product/merProduct', guest)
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

// Checklists, and the results of card-key breaks and lucky boxes

/** `is_xianbian` 1: numbered keys only. */
export type ChecklistQuery = Paging & { product_id: Id; keyword: string; is_xianbian: 0 | 1 }
/** 1 card-key break, 2 lucky box. */
type ResultKind = 1 | 2
/** A winning key with the photos of its card. */
export interface KeyResult {
  secret_id: Id
  /** The key's text. */
  store_name: string
  image: string[]
  is_good_card: Switch
}
export interface PublishedKey extends CardKey {
  image: string[]
  is_good_card: Switch
}
/** 1, 1: the user chose it; 0, 1: another editor did. */
interface Chosen {
  is_me: Switch
  is_select: Switch
}
export interface EditorResults extends Person {
  user_random_id: Id
  update_time: string
  secret_info: KeyResult[]
}
export interface ResultPublishRequest {
  /** 1: several editors; the server has their keys already, so the list is empty. */
  is_more_operate: 0 | 1
  /** 1: the first results; 2: a change of the report. */
  opt_type: 1 | 2
  award_product_info: KeyResult[]
  product_id: Id
}

/** A break's checklist; `count` is how many keys match. */
export const getOpenCardKaMiApi = twins(
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getOpenCardKaMi', guest),
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getFuBoxKaMi', guest),
)
export const getOpenCardKaMiInfo = post<(product: { product_id: Id }) => PublishedKey[]>(
  'store/product/getOpenCardKaMiInfo',
)
export const getFuBoxKaMiInfo = post<(product: { product_id: Id }) => PublishedKey[]>('store/product/getFuBoxKaMiInfo')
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
export const getMySecretApi = post<(product: { product_id: Id; type: ResultKind }) => KeyResult[]>(
  'store/product/getMySecret',
  guest,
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
/** What several editors entered: keys, and those with photos. */
export const yuPreviewApi = get<
  (product: { product_id: Id }) => { secret_count: number; image_count: number; list: EditorResults[] }
>('store/product/yuPreview', guest)
/** Publishes the results. */
export const inputOpenCardLotteryApi = twins(
  post<(results: ResultPublishRequest) => void>('store/product/inputOpenCardLottery', guest),
  post<(results: ResultPublishRequest) => void>('store/product/inputFuBoxLottery', guest),
)

// The results of chicken boxes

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
export interface FinalResult {
  fleet_name: string
  group_number: number
  join_time: string
  /** `team_info` comes after the draw. */
  chicken_user_list: { user: { nickname: string }; ka_mi_count: number; team_info?: ChickenTeam[] }[]
}

export const getKamiApi = get<(group: { fleet_group_id: Id }) => { group_data_id: Id; team_name: string }[]>(
  'store/product/ka_mi',
  guest,
)
/** Hands the keys of the final draw out at random. */
export const drawKaMiApi = post<(group: { fleet_group_id: Id; product_id: Id }) => void>(
  'store/product/drawKaMi',
  guest,
)
/** The A prizes of a group. */
export const getASanProductApi = get<
  (group: { group_id: Id }) => { award_product_id: Id; product_name: string; product_image: string }[]
>('store/product/getASanProduct', guest)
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
/** `opt_type`: 1 to enter the result, 2 to look at it. */
export const chickenFleetVideoInfoApi = get<(round: Id, tab: { opt_type: Id }) => RoundResult>(
  'store/product/chickenFleetVideoInfo/:id',
  guest,
)
export const chickenGroupVideoInfoApi = get<(group: Id, tab: { opt_type: Id }) => FinalResult>(
  'store/product/chickenGroupVideoInfo/:id',
  guest,
)
