import type { TradeListing, TradeProductType } from './business.ts'
import type { CartCreateRequest, CartEntry } from './cart.ts'
import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { RelationRequest } from './public.ts'

type Plain = Record<string, unknown>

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
  /** 1: a group of goods that can be split. */
  is_group?: Switch
  is_good_card_product?: Switch
  activity?: { type: string; id: Id; time?: Id }[]
  /** The shipping template. */
  temp?: { name: string; info: string }
  guarantee?: { template_name: string }
  guaranteeTemplate?: { image?: string; guarantee_name: string; guarantee_info?: string }[]
  topReply?: Plain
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

/** Goods as the mall's lists show them. */
export interface MallGoods {
  product_id: Id
  store_name: string
  image: string
  /** 0 ordinary, 1 flash sale, 2 presale, 3 assist, 4 group buying. */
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
  merchant?: { type_name?: string; is_trader?: Switch | boolean }
  issetCoupon?: Switch
  rate?: Amount
  reply_count?: number
}

export interface MallQuery extends Paging {
  /** The category. */
  pid?: Id
  keyword?: string
  order?: string
  /** The range of points. */
  sell_price_on?: Amount
  sell_price_off?: Amount
}

/** Three levels; only the last has pictures. */
export interface MallCategory {
  store_category_id: Id
  cate_name: string
  children?: MallCategory[]
  pic?: string
}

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

export interface FavouriteGoods {
  type_id: Id
  product: Pick<MallGoods, 'product_id' | 'store_name' | 'image' | 'price' | 'is_hide_price'> & {
    erp_product_id?: Id
    keyword?: string
  }
}

// Goods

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
export const getProductslist = get<(query: MallQuery) => { list: MallGoods[] }>('store/product/mallList')
export const getCategoryList = get<() => MallCategory[]>('store/product/mallCategory')
export const getProductHot = get<(page: number, limit: number) => { list: MallGoods[] }>(
  'store/product/hotList?page=:page&limit=:limit',
)
export const storeListApi =
  get<(query: Paging & { keyword?: string }) => { list: ShopRow[] }>('store/merchant/shopList')
/** `url` is the picture of the promotion code. */
export const getProductCode = get<(productId: Id, query: { type: 'wechat'; product_type: number }) => { url: string }>(
  'store/product/promotionCode/:id',
)
/** Tells the user when sold-out goods are back. */
export const arrivalNoticeApi =
  post<(notice: { unique: string; product_id: Id; type?: Id }) => void>('store/product/arrivalNotice')

// Buying

export const postCartAdd = post<(entry: CartCreateRequest) => CartEntry>('user/cart/create')
/**
 * Resolves with every status. 450: the real-name check comes first; 460: the merchant must be followed first; 700:
 * purchases are suspended; 230803: the chosen keys or boxes are gone; 230823: an unpaid order exists.
 */
export const postCartAddNoVerify = post<(entry: CartCreateRequest) => CartEntry>('user/cart/create', { noVerify: true })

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

/** Pays with pieces. */
export const exchangePiece = post<(exchange: { product_id: Id; num?: number }) => void>('store/product/exchange')
export const getUserPoint = get<() => { total_point: number }>('userPoint')

interface GroupItem {
  product_id: Id
  num: 1
}
/** The request behind `splitGroup`. */
export const splitGoodsGroup =
  post<(productId: Id, item: GroupItem) => Pick<MallGoods, 'product_id' | 'store_name' | 'image' | 'price'>[]>(
    'store/product/splitGroup/:id',
  )
/** Splits a group item into the goods it holds. */
export const splitGroup = (item: GroupItem) => splitGoodsGroup(item.product_id, item)

// Favourites

/** `type` 1 for goods, 13 for draws. */
type Favourite = Omit<RelationRequest, 'relation_type'> & { relation_type?: 0 }
export const collectAdd = post<(favourite: Favourite) => void>('user/collect/add')
export const collectDel = post<(favourite: Favourite) => void>('user/collect/del')
export const getCollectUserList = get<(query: Paging) => { list: FavouriteGoods[] }>('user/collect/lst')

// The trading market's public lists

export const getPubProductTypeList = get<() => TradeProductType[]>('store/StoreProductBusiness/getPubProductTypeList', {
  noAuth: true,
})
/** `sort` names a field and its direction: "partake_num desc". */
export const getAllPublishProductList = get<
  (query: Paging & { product_title?: string; product_type?: string; sort: string }) => TradeListing[]
>('store/StoreProductBusiness/getAllPublishProductList', { noAuth: true })

// Blind boxes

export const getMangheList = get<(query: Plain) => Plain>('store/product/manghe/list', { noAuth: true })
export const getMangheDetail = get<(id: Id, query: Plain) => Plain>('store/product/manghe/detail/:id', { noAuth: true })
export const getMangheDetailRate = get<(id: Id, query: Plain) => Plain>('store/product/manghe/detail_rate/:id', {
  noAuth: true,
})
export const getMangheTalkList = get<(query: Plain) => Plain>('store/product/manghe/talk_list', { noAuth: true })
/** The request behind `kabaodetail`. */
export const getCardBag = get<(id: Id, query: Plain) => Plain>('store/product/manghe/card_bag_detail/:id')
export const kabaodetail = (query: Plain & { id: Id }) => getCardBag(query.id, query)

// Pieces and their merges

export const getPieceMergeLogInfo = get<(query: Plain) => Plain>('store/product/manghe/merge_log')
export const getPieceMergeOpenLog = get<(query: Plain) => Plain>('store/product/manghe/open_log', { noAuth: true })
export const getPieceList = get<(query: Plain) => Plain>('store/product/piece/list', { noAuth: true })
export const getPieceExchangeList = get<(query: Plain) => Plain>('store/product/exchange/list', { noAuth: true })
export const getPieceMergeList = get<(query: Plain) => Plain>('store/product/piece_merge/list', { noAuth: true })
export const getPieceMergeInfo = get<(id: Id) => Plain>('store/product/piece_merge/info/:id')
export const mergePiece = post<(record: Plain) => Plain>('store/product/piece_merge/merge')

// Displacement

export const displaceLst = get<(query: Plain) => Plain>('store/product/displace/lst', { noAuth: true })
export const sublist = post<(record: Plain) => Plain>('store/product/displace_list')
export const displaceProduct = post<(record: Plain) => Plain>('store/product/displace_product')
/** The request behind `productDisplace`. */
export const displaceWith = post<(id: Id, record: Plain) => Plain>('store/product/displace/:id')
export const productDisplace = (record: Plain & { bePlacedId: Id }) => displaceWith(record.bePlacedId, record)

// Do-it-yourself boxes

export const diyCategory = get<(query: Plain) => Plain>('store/product/manghe_diy/category', { noAuth: true })
export const getAllDivManghe = get<(query: Plain) => Plain>('store/product/manghe_diy/get_all', { noAuth: true })
export const getMyDivManghe = get<() => Plain>('store/product/manghe_diy/get_my_diy')
export const getDivMangheDetail = get<() => Plain>('store/product/manghe_diy/detail')
export const divManghe = post<(record: Plain) => Plain>('store/product/manghe_diy/diy')
export const createDivManghe = post<() => Plain>('store/product/manghe_diy/create_diy_product')

// Agent groups

export const getGroupCategory = get<() => Plain>('store/product/group/category', { noAuth: true })
export const agentGroupList = get<(query: Plain) => Plain>('user/agent_group/lst', { noAuth: true })
export const agentGroup = post<(id: Id) => Plain>('user/agent_group/create/:id', { noAuth: true })
