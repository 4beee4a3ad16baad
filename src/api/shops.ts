import { type Amount, get, guest, guestList, type Id, type Paging, type Switch } from './endpoint.ts'
import type { SortQuery } from './home.ts'
import type { Merchant, ProductCard } from './shared.ts'

// Lists

export const merchantList = get<(paging: Paging) => { list: Merchant[] }>('store/merchant/list', guest)
type PavilionLogo = Pick<Merchant, 'mer_id' | 'mer_logo'>
export const businessPavilionList =
  get<() => { head_pic: string; head_url: string; hot_list: PavilionLogo[]; new_list: PavilionLogo[] }>(
    'businessPavilion/lst',
  )

/** A merchant of the pavilion with some products. */
export interface PavilionMerchant extends Pick<Merchant, 'mer_id' | 'mer_logo' | 'mer_show_name'> {
  care_count: number
  /** Products on sale. */
  sale_count: number
  /** 1: the user follows it. */
  attention_status: Switch
  product_infos: (Pick<ProductCard, 'product_id' | 'product_type' | 'image' | 'store_name' | 'open_card_status'> & {
    secret_price: Amount
  })[]
}

export const businessPavilionDetailList =
  get<(paging: Paging) => { list: PavilionMerchant[] }>('businessPavilion/detailLst')
/** The merchants that the user follows. */
export const interestMerLst = get<(paging: Paging) => { list: Omit<Merchant, 'relation_status'>[]; count: number }>(
  'store/product/interestMerLst',
  guest,
)
export const interestMerProductLst = get<(sort: SortQuery) => ProductCard[]>(
  'store/product/interestMerProductLst',
  guestList,
)

// One shop

export interface CardShop {
  mer_logo: string
  mer_show_name: string
  care_count: number
  complete_count: number
  /** 1: the user follows it. */
  attention_status: Switch
  wechat_number: string
  /** Its introduction. */
  mer_info: string
}

export const openCardShop = get<(merchant: Id) => { mer_info: CardShop; wonderful_images: string[] }>(
  'store/product/openCardShop?mer_id=:id',
)
/** The picture of its licence, if it has one. */
export const openCardShopCertification = get<(merchant: Id) => { mer_certification?: string }>(
  'store/product/openCardShopCertification?mer_id=:id',
)

export interface ShopProduct {
  product_id: Id
  product_type: Id
  name: string
  image: string
  /** One price, or a range joined by "~" or "-". */
  price: Amount
  total_count: number
  buy_count: number
  is_end: Switch
  /** 1: live now. */
  live_status: Switch
  random_tag?: string
}

/** `sell_type`: 1 on sale, 2 sold. */
export const openCardShopProduct = get<
  (query: Paging & { mer_id: Id; sell_type: Id; keyword: string }) => { list: ShopProduct[] }
>('store/product/openCardShopProduct')

export interface Highlight {
  product_image: string
  product_name: string
  update_time: string
  mer_logo: string
  mer_show_name: string
}

export const openCardShopWonderfulDetail = get<(query: Paging & { mer_id: Id }) => { list: Highlight[] }>(
  'store/product/openCardShopWonderfulDetail',
)
