/*
 * Declares the requests that read purchase records, card keys and related data for open-card and
 * fu-box products. Requests with a path for each kind go through `twins`, the open-card path first
 * and the fu-box path second, and both halves share one query type and one reply type. The
 * remaining requests have a single path. Loosely described replies are typed `Plain`, so their
 * fields need narrowing before use.
 */
import { type Amount, get, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { CardKey } from './openCard.ts'

type Plain = Record<string, unknown>
/**
 * Each request here is given this one object, so an option added to it reaches them all.
 */
const guest = { noAuth: true }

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
  random_tag?: string
  buy_count?: number
  secret_price?: Amount
  pay_price?: Amount
  /** 1 on sale, 2 sold out, 3 a hit won, 4 base cards, 5 not completed, 6 cancelled, 7 unpaid, 8 failed, 9 to 11 refunds. */
  status: number
  /** Seconds left to pay. */
  remain_time?: number
  order_count?: number
  /** 1 money, 2 points. */
  pay_type?: Id
  surplus_card?: number
  total_card?: number
  read_time?: Id
  create_time?: Id
}

type RecordQuery = Paging & { status: Id }
/**
 * The open record admits further filters, so a misspelled field name still compiles; `product_id`
 * keeps its own type.
 */
type KeyQuery = Paging & { product_id?: Id } & Record<string, unknown>

/** Status 8 with one row asks for the newest failed purchase. */
export const openCardRecordListApi = twins(
  get<(query: RecordQuery) => { list: BreakRecord[] }>('store/product/openCardRecord', guest),
  get<(query: RecordQuery) => { list: BreakRecord[] }>('store/product/fuBoxRecord', guest),
)
export const openCardRecordDetailListApi = twins(
  get<(query: RecordQuery & { product_id: Id }) => { list: BreakRecord[] }>(
    'store/product/openCardRecordDetail',
    guest,
  ),
  get<(query: RecordQuery & { product_id: Id }) => { list: BreakRecord[] }>('store/product/fuBoxRecordDetail', guest),
)

/**
 * One shape serves both halves of `openCardOrderInfo`, which is why either config may be absent
 * and must be checked before it is read.
 */
export interface BreakOrderInfo {
  order_info: Plain
  open_card_config?: Plain
  fu_box_config?: Plain
  ka_mi: CardKey[]
  logistics_order_id?: Id
}
export const openCardOrderInfo = twins(
  get<(order: { pay_type: Id; order_id: Id }) => BreakOrderInfo>('store/product/openCardOrderInfo', guest),
  get<(order: { pay_type: Id; order_id: Id }) => BreakOrderInfo>('store/product/fuBoxOrderInfo', guest),
)
export const openCardSecretMyListApi = twins(
  get<(query: KeyQuery) => { list: CardKey[] }>('store/product/openCardSecretMyList', guest),
  get<(query: KeyQuery) => { list: CardKey[] }>('store/product/fuBoxSecretMyList', guest),
)
/**
 * The reply is the bare array of keys, while `openCardSecretMyListApi` wraps its keys in `list`;
 * code that handles both has to unwrap only the latter.
 */
export const openCardSecretSendLst = twins(
  get<(query: KeyQuery) => CardKey[]>('store/product/openCardSecretSendLst', guest),
  get<(query: KeyQuery) => CardKey[]>('store/product/fuBoxSecretSendLst', guest),
)
export const openCardBuyRecordApi = twins(
  get<(query: Paging & { product_id: Id }) => { list: Plain[] }>('store/product/openCardBuyRecord', guest),
  get<(query: Paging & { product_id: Id }) => { list: Plain[] }>('store/product/fuBoxBuyRecord', guest),
)
export const openCardDataApi = twins(
  get<(query: Paging & { product_id?: Id; keyword?: string }) => { list: Plain[] }>(
    'store/product/openCardData',
    guest,
  ),
  get<(query: Paging & { product_id?: Id; keyword?: string }) => { list: Plain[] }>('store/product/fuBoxData', guest),
)
/**
 * Takes paging like the lists above, yet the rows come as a bare array and there is no fu-box
 * half.
 */
export const openCardUserBankListApi = get<(query: Paging & { product_id: Id }) => Plain[]>(
  'store/product/openCardUserBankList',
  guest,
)
export const getMyCard = get<() => Plain[]>('store/product/myCard', guest)
export const getMyCardInfo = get<(card: { product_id: Id }) => Plain>('store/product/myCardInfo', guest)
/** The user has seen that purchases failed. */
export const productReadErrApi = post<(list: { type: 'open_card' | 'fu_box' }) => void>('store/product/read', guest)

/**
 * Lets importers take `Switch` from this module; a type-only export leaves nothing at run time.
 */
export type { Switch }
