import { type Amount, get, guest, guestList, type Id, list, type Paging, post, type Switch } from './endpoint.ts'
import type { Person } from './shared.ts'
import type { DrawSale } from './teams.ts'

// A prize draw

export interface PrizeDraw extends DrawSale {
  limit_count: number
  /** Draws towards the next progress prize, of those that earn one; 0: there is none. */
  progressOpenCount: number
  progressOpenRate: number
  btn_bubble_img?: string
  gift_point_rate?: Amount
}

export const FanDetail = get<(id: Id) => PrizeDraw>('store/product/starCard/getRewardManghe/:id', guest)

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

/** By level, in the order to show. */
export interface PrizePool {
  awardProductList: Record<string, PoolPrize[]>
  /** In percent; blanks have a rate, but no prizes. */
  awardRateList: Record<string, Amount>
}

export const FangoodsDetail = get<(id: Id) => PrizePool>('store/product/starCard/aRewardDetail/:id', guest)

export interface DrawLogEntry extends Person {
  productLevel: string
  image: string
  store_name: string
  create_time: string
}

export const FanLog = get<(id: Id) => DrawLogEntry[]>('store/product/starCard/getOpenMangheLog/:id', guestList)

export interface DrawResult {
  /** -1: nothing won. */
  product_id: number
  image: string
  level: string
  store_name: string
  /** Points that come with it. */
  gift_score: number
}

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

// The user's

export interface JoinedDraw {
  product_id: Id
  image: string
  store_name: string
  /** Of one draw. */
  price: Amount
}

export const getARewardProductList = get<() => JoinedDraw[]>('user/getARewardProductList', list)

export interface OpenedDraw {
  productLevel: string
  /** Empty: nothing won. */
  store_name: string
  create_time: string
}

export const aRewardOpenProducts = get<(id: Id, paging: Paging) => OpenedDraw[]>(
  'user/getARewardOpenProductList/:id',
  list,
)
export const getARewardOpenProductList = (id: Id, page: number, limit = 20) => aRewardOpenProducts(id, { page, limit })

// Card books

export const getCardBookCategory = get<(product: Id) => { card_book_id: Id; card_book_name: string }[]>(
  'store/storeCardBook/getStoreCardBookList/:id',
  list,
)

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

// The praying pet

export type PetLevel = 'SSR' | 'SR' | 'S' | 'A' | 'B'

/** Without an `id` (or with 0) the user has no pet. */
export interface Pet {
  id?: number
  pet_name: string
  pet_level: PetLevel
  pet_big_img: string
  pet_small_img: string
  cheer_value: number
  pet_prayer: string
  /** Seconds that the pet stays. */
  surplus_time: number
  /** 1: the next opening is free. */
  is_first_free: Switch
}

export const getUserBlessPet = get<() => Pet>('store/blessPet/getUserBlessPet', guest)

export interface BlessProduct {
  product_id: number
  product_price: Amount
  is_first_free: Switch
}

export const getBlessProduct = get<() => BlessProduct>('store/blessPet/getBlessProduct')
export const firstFreeOpen = post<() => Pet>('store/blessPet/firstFreeOpen')

export interface CollectionPet {
  id: Id
  pet_name: string
  pet_level: PetLevel
  pet_sort: number
  pet_small_img: string
  pet_prayer: string
  /** The chance of the pet, from 0 to 1. */
  weight_rate: number
  /** 1: the user has had this pet. */
  is_light: Switch
}

export interface PetCollection {
  blessPetList: CollectionPet[]
  blessPetCount: number
  blessPetLightCount: number
  /** Picture of the coupon for a full collection. */
  pop_image: string
}

export const getBlessPetList = get<(query?: Paging) => PetCollection>('store/blessPet/getBlessPetList')

export interface PetBuyRecord {
  pet_name: string
  pet_level: PetLevel
  /** 0: a free opening. */
  pay_price: Amount
  pay_time: string
}

export const getPetBuyRecordList = get<(query: Paging) => PetBuyRecord[]>('store/blessPet/getPetBuyRecordList', list)
/** Takes the coupon for a full collection. */
export const exchangeCoupons = post<() => void>('store/blessPet/exchangeCoupons')
