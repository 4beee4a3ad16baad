import {
  type Amount,
  get,
  guest,
  guestList,
  type Id,
  list,
  type Paging,
  type Plain,
  post,
  type Switch,
} from './endpoint.ts'
import type { Banner } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Lists

export const getIndexData = get<
  (page: { banner_type: 'shangcheng' }) => { banner: Banner[]; menu: (Banner & { name: string })[]; category: Plain[] }
>('common/mall', guest)

/** Three levels; only the last has pictures. */
export interface MallCategory {
  store_category_id: Id
  cate_name: string
  children?: MallCategory[]
  pic?: string
}

export const getCategoryList = get<() => MallCategory[]>('store/product/mallCategory', list)

export interface MallQuery extends Paging {
  /** The category. */
  pid?: Id
  /** The shop. */
  mer_id?: Id
  keyword?: string
  order?: string
  /** The range of points. */
  sell_price_on?: Amount
  sell_price_off?: Amount
}

/** Goods as the mall's lists show them. */
export interface MallGoods {
  product_id: Id
  store_name: string
  image: string
  /** See `PRODUCT_TYPE`. */
  product_type: number
  price: Amount
  vip_price?: Amount
  /** In points. */
  sell_price: Amount
  is_hide_price?: Switch
  /** Set and not 0: pieces buy it, `piece_num` for one. */
  piece_id?: Id
  piece_num?: number
  /** 1: the current activity takes `sell_price_sub` off. */
  is_join_activity?: Switch
  sell_price_sub?: Amount
  activity?: { type: string }
  activity_id?: Id
  product_group_id?: Id
  stop_time?: Id
  is_manghe?: Switch
  /** For reports to the operator. */
  erp_product_id?: Id
  keyword?: string
  merchant?: { type_name?: string; is_trader?: Switch | boolean }
  issetCoupon?: Switch
  rate?: Amount
  reply_count?: number
}

export const getProductslist = get<(query: MallQuery) => { list: MallGoods[] }>('store/product/mallList')
export const getProductHot = get<(page: number, limit: number) => { list: MallGoods[] }>(
  'store/product/hotList?page=:page&limit=:limit',
)

/** A merchant in the shop lists. */
export interface ShopRow {
  mer_id: Id
  mer_name: string
  mer_avatar: string
  mer_banner?: string
  mini_banner?: string
  type_name?: string
  is_trader?: Switch | boolean
  care_count: number
  product_score: Amount
  /** The rating in per cent. */
  allScore: number
  distance?: string
  lat?: Amount
  long?: Amount
  recommend?: Pick<MallGoods, 'product_id' | 'image' | 'price'>[]
}

/** What many search for. */
export const getHotWords = get<() => { keyword: string }[]>('common/hot_keyword', guestList)

export const storeListApi =
  get<(query: Paging & { keyword?: string; order?: string }) => { list: ShopRow[] }>('store/merchant/shopList')

export interface ShopCard {
  mer_id: Id
  mer_name: string
  mer_avatar: string
  mer_banner?: string
  care_count: number
  /** The user follows it. */
  care: boolean
  mer_info: string
  mer_address: string
  lat?: Amount
  long?: Amount
  service_phone: string
  create_time: string
  /** Out of 5. */
  product_score: Amount
  /** The picture of its code. */
  contact_code?: string
}
export const getShopCard = get<(merchant: Id) => ShopCard>('store/merchant/detail/:id', guest)

// Becoming a merchant

export interface Application {
  enterprise_name: string
  user_name: string
  phone: string
  yanzhengma: string
  merchant_category_id: Id
  mer_type_id?: Id
  /** Paths of the licence's pictures. */
  images: string[]
}
export const getApplicationChoices =
  get<
    () => {
      categories: { merchant_category_id: Id; category_name: string }[]
      types: { mer_type_id: Id; type_name: string }[]
    }
  >('merchant/intention/choices')
export const applyAsMerchant = post<(application: Application) => void>('merchant/intention/create')

export interface ApplicationRecord {
  mer_intention_id: Id
  mer_name: string
  create_time: string
  fail_msg?: string
  /** 0 in review, 1 passed, 2 refused. */
  status: number
}
export const getApplications = get<(paging: Paging) => { list: ApplicationRecord[] }>('merchant/intention/lst')

// Goods

export interface ProductAttribute {
  attr_name: string
  attr_value: { attr: string }[]
  /** The same texts as a plain list. */
  attr_values?: string[]
}

export interface ProductSku {
  /** Names the variant in a cart entry. */
  unique: string
  stock: number
  price?: Amount
  sell_price?: Amount
  image?: string
}

export interface Review {
  avatar: string
  nickname: string
  star: number
  /** Out of 5. */
  rate: Amount
  create_time: string
  sku?: string
  comment: string
  pics?: string[]
  merchant_reply_content?: string
}

export interface ProductDetail {
  product_id: Id
  product_type: number
  store_name: string
  image: string
  slider_image: string[]
  video_link?: string
  /** HTML, or pictures on prize pages. */
  content?: { content: string | string[] }
  price: Amount
  /** The price before the discount. */
  ot_price?: Amount
  /** In points. */
  sell_price: Amount
  stock: number
  unique?: string
  once_count?: number
  unit_name?: string
  sales?: number
  attr: ProductAttribute[]
  /** By the chosen values joined with commas; the only variant stands under the empty key. */
  sku: Record<string, ProductSku>
  mer_id: Id
  merchant?: {
    type_name?: string
    is_trader?: Switch | boolean
    mer_logo?: string
    mer_show_name?: string
    contact_code?: string
  }
  /** The user's favourite. */
  isRelation?: boolean
  /** 1: points can buy it. */
  is_point_buy?: Switch
  /** Set and not 0: pieces buy it, `piece_num` for one. */
  piece_id?: Id
  piece_num?: number
  is_hide_price?: Switch
  /** -1: cannot be exchanged for points. */
  recycling_type?: number
  /** What one brings in beans, where that is fixed. */
  recycle_price?: Amount
  /** 1: a group of goods that can be split. */
  is_group?: Switch
  is_good_card_product?: Switch
  activity?: { type: string; id: Id; time?: Id }[]
  /** The shipping template. */
  temp?: { name: string; info: string }
  guarantee?: { template_name: string }
  guaranteeTemplate?: { image?: string; guarantee_name: string; guarantee_info?: string }[]
  /** The review that stands first. */
  topReply?: Review
  erp_product_id?: Id
  /** The reward for sharing. */
  priceName?: string
  max_extension?: Amount
  min_extension?: Amount
  code_base?: string
  system_store?: unknown
  store_self_mention?: Switch
  cart_id?: Id
  product_key?: string
  /** Star-club goods: the price, what the user has, and `up_status` 2 when it can be exchanged now. */
  star_value?: Amount
  my_star_point?: Amount
  up_status?: number
  up_time?: string
}

/** Refused with "商品已下架" when it is off sale. */
export const getProductDetail =
  get<(productId: Id, sale?: { random_sec_kill_id: Id }) => ProductDetail>('store/product/detail/:id')
export const getPresellProductDetail = get<
  (presellId: Id) => Pick<ProductDetail, 'product_id' | 'store_name' | 'price' | 'ot_price' | 'is_hide_price'> & {
    product: { image: string }
  }
>('store/product/presellDetail/:id')
export const getCombinationDetail = get<
  (groupBuyId: Id) => {
    product: Pick<ProductDetail, 'product_id' | 'store_name' | 'image' | 'price' | 'ot_price' | 'is_hide_price'>
  }
>('store/product/combinationDetail/:id')
/** `url` is the picture of the promotion code. */
export const getProductCode = get<(productId: Id, query: { type: 'wechat'; product_type: number }) => { url: string }>(
  'store/product/promotionCode/:id',
)
/** Tells the user when sold-out goods are back. */
export const arrivalNoticeApi =
  post<(notice: { unique: string; product_id: Id; type?: Id }) => void>('store/product/arrivalNotice')

// Group buying

interface GroupBuy {
  product_group_id: Id
  goods_num: number
  pay_type?: string
  is_fast_group: Switch
  group_choose_product_id: Id
  /** Joins this group. */
  group_buying_id?: Id
}

/** The request behind `postCollageCreate`. */
export const createGroupBuy = post<(groupBuy: GroupBuy) => { group_buying_id: Id }>('collage/create')
export const postCollageCreate = (groupBuy: GroupBuy) =>
  createGroupBuy({ ...groupBuy, pay_type: groupBuy.pay_type ?? 'balance' })
export const postCombinationRemove = post<(group: { group_buying_id: Id }) => void>('store/product/group/cancel')
export const getMyCombinationList = get<(record: Plain) => Plain>('store/product/group/mylst', guest)
export const getGroupCategory = get<() => Plain>('store/product/group/category', guest)
export const agentGroupList = get<(query: Plain) => Plain>('user/agent_group/lst', guest)
export const agentGroup = post<(id: Id) => Plain>('user/agent_group/create/:id', guest)
