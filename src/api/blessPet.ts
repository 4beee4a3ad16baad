import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'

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

export interface BlessProduct {
  product_id: number
  product_price: Amount
  is_first_free: Switch
}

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

export interface PetBuyRecord {
  pet_name: string
  pet_level: PetLevel
  /** 0: a free opening. */
  pay_price: Amount
  pay_time: string
}

export const getUserBlessPet = get<() => Pet>('store/blessPet/getUserBlessPet', { noAuth: true })
export const getBlessProduct = get<() => BlessProduct>('store/blessPet/getBlessProduct')
export const firstFreeOpen = post<() => Pet>('store/blessPet/firstFreeOpen')
export const getBlessPetList = get<(query?: Paging) => PetCollection>('store/blessPet/getBlessPetList')
export const getPetBuyRecordList = get<(query: Paging) => PetBuyRecord[]>('store/blessPet/getPetBuyRecordList')
/** Takes the coupon for a full collection. */
export const exchangeCoupons = post<() => void>('store/blessPet/exchangeCoupons')
