import type { BreakStatus, CardKey } from './breaks.ts'
import { type Amount, get, guest, guestList, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// What the user bought

type RecordQuery = Paging & { status: Id }

/** What a buyer bought of one break; several orders may stand in one record. */
export interface BreakRecord {
  order_id: Id
  /** The payment that is cancelled, paid and revealed. */
  pay_order_id?: Id
  product_id: Id
  product_name?: string
  banner_image?: string[]
  mer_logo?: string
  mer_name?: string
  /** The way in which shares are sold. */
  random_tag?: string
  buy_count?: number
  secret_price?: Amount
  pay_price?: Amount
  /** See `PURCHASE_STATUS`; 9 to 11 are refunds. */
  status: number
  /** Seconds left to pay. */
  remain_time?: number
  order_count?: number
  /** See `PAID_WITH`. */
  pay_type?: Id
  /** Shares left in the break, and in all. */
  surplus_card?: number
  total_card?: number
  read_time?: Id
  create_time?: Id
}

/** Status 8 with one row asks for the newest failed purchase. */
export const openCardRecordListApi = twins(
  get<(query: RecordQuery) => { list: BreakRecord[] }>('store/product/openCardRecord', guest),
  get<(query: RecordQuery) => { list: BreakRecord[] }>('store/product/fuBoxRecord', guest),
)
/** The user has seen that purchases failed. */
export const productReadErrApi = post<(list: { type: 'open_card' | 'fu_box' }) => void>('store/product/read', guest)

export interface Reductions {
  first_reduce_amount: Amount
  full_reduction_amount: Amount
  coupon_price: Amount
  /** At random. */
  purchase_discount: Amount
}

/** A single order of a break. */
export interface BreakOrderRow extends BreakRecord, Partial<Reductions> {
  /** 1: received as a gift. */
  is_gift?: Switch
}

/** The orders of one break. `status`: 0 all, 1 those that won a hit card, 2 base cards only. */
export const openCardRecordDetailListApi = twins(
  get<(query: RecordQuery & { product_id: Id }) => { list: BreakOrderRow[] }>(
    'store/product/openCardRecordDetail',
    guest,
  ),
  get<(query: RecordQuery & { product_id: Id }) => { list: BreakOrderRow[] }>('store/product/fuBoxRecordDetail', guest),
)

export interface BreakOrder extends Partial<Reductions> {
  real_name: string
  user_phone: string
  user_address: string
  merchant?: { mer_logo: string; mer_show_name: string }
  create_time: string
  pay_time: string
  total_price: Amount
  store_name?: string

  // Paid with money

  orderProduct?: { cart_info: { product: { image: string; store_name: string; price: Amount } } }[]
  total_num?: number
  order_sn?: string
  pay_price?: Amount
  pay_type_name?: string

  // Paid with points

  image?: string
  num?: number
  point?: Amount
}

export interface BreakProgress {
  product_id: Id
  mer_id: Id
  open_card_status: BreakStatus
  /** 0: base cards only. */
  is_prize: number
  pokemon_status: number
  /** Seconds until the sale ends. */
  open_card_end_down: number
  /** Set: the user follows the merchant. */
  is_like: Switch
  open_card_close_time: string
  update_time: string
  random_tag?: string
  give_status?: number
}

export interface BreakOrderInfo {
  order_info: BreakOrder
  /** Where the break stands: the first for card-key breaks, the second for lucky boxes. */
  open_card_config?: BreakProgress
  fu_box_config?: BreakProgress
  ka_mi: CardKey[]
  /** The parcel with the hit card; 0: none yet. */
  logistics_order_id: Id
  /** 1: the keys were received as a gift. */
  is_gift: Switch
  /** Set: the keys can be given away, unless `give_status` is 2. */
  is_show_send_menu: Switch
}

export const openCardOrderInfo = twins(
  get<(order: { pay_type: Id; order_id: Id }) => BreakOrderInfo>('store/product/openCardOrderInfo', guest),
  get<(order: { pay_type: Id; order_id: Id }) => BreakOrderInfo>('store/product/fuBoxOrderInfo', guest),
)
/** `status` 1: numbered keys only. */
type KeyQuery = Paging & { product_id: Id; status?: Id; keyword?: string }
/** The user's keys of a break. */
export const openCardSecretMyListApi = twins(
  get<(query: KeyQuery) => { list: CardKey[] }>('store/product/openCardSecretMyList', guest),
  get<(query: KeyQuery) => { list: CardKey[] }>('store/product/fuBoxSecretMyList', guest),
)
type GiftQuery = KeyQuery & { is_xianbian: Id; pay_type: Id; order_id: Id }
/** The keys of an order that can still be given away. */
export const openCardSecretSendLst = twins(
  get<(query: GiftQuery) => CardKey[]>('store/product/openCardSecretSendLst', guestList),
  get<(query: GiftQuery) => CardKey[]>('store/product/fuBoxSecretSendLst', guestList),
)
/** `opt_type`: see `KEY_GIFT`. The gift's id comes in `message`. */
export const sendSecretGift = post<(id: Id, gift: { num: number; opt_type: 1 | 2 | 3; secret_id: Id[] }) => void>(
  'store/product/send_secret_gift/:id',
)

// The reveal

/** The chicken reveal sends product and count alone. */
export interface RevealQuery {
  product_id: Id
  num: Id
  /** See `PAID_WITH`. */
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

// The cards that the user won

export interface WonBreak {
  product_id: Id
  main_product?: { image: string; store_name: string }
  draw_card_time?: string
}

export const getMyCard = get<() => WonBreak[]>('store/product/myCard', guestList)

export interface WonCards {
  award_product: { image: string; store_name: string }[]
  count: number
  mer_logo: string
  mer_show_name: string
  draw_card_time: string
}

export const getMyCardInfo = get<(card: { product_id: Id }) => WonCards>('store/product/myCardInfo', guest)
