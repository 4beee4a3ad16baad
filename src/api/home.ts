import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { Merchant } from './starCard.ts'

const guest = { noAuth: true }

/** A product in lists, search and shops. Kinds: 6 team break, 7 prize draw, 8 chicken box, 9 card-key break, 11 lucky box. */
export interface ProductCard {
  product_id?: Id
  mer_id?: Id
  product_type?: Id
  store_name?: string
  image?: string
  /** One price, or a range joined by "~" or "-". */
  price?: Amount
  is_first_buy?: Switch
  first_buy_price?: Amount
  surplus_num?: number
  total_num?: number
  is_end?: Switch
  is_live?: Switch
  open_card_status?: number
  /** The way in which shares are sold. */
  random_tag?: string
  have_fission?: Switch
  mer_logo?: string
  mer_show_name?: string
  /** The name that kinds 6 and 8 show in place of the merchant's. */
  fleet_name?: string
  fleetProductBuyList?: { avatar: string }[]
  product_level_rate?: { level: string; rate: number }[]
  is_card_book?: Switch
  card_book_image?: string
  card_book_name_image?: string
  total_collect_number?: number
  /** 1 blue, 2 yellow, 3 orange. */
  pokemon_theme_color?: number
  pokemon_status?: number
}

/** How a list of products is sorted; empty texts leave the server's order. */
export interface SortQuery extends Paging {
  queryType: string
  sortType: '' | 'asc' | 'desc'
}

// Lists and content

export const getHomeData = get<(sort: SortQuery) => ProductCard[]>('store/product/starCard/getIndexProductList', guest)

export interface Banner {
  pic: string
  url: string
}
export const getBannerData = get<(page: { banner_type: string }) => { banner?: Banner[]; recommend_banner?: Banner[] }>(
  'common/home',
  guest,
)

export interface ContentCategory {
  /** Sent as `cid`; 0 for all. */
  store_category_id: Id
  cate_name: string
  pid: Id
}
export interface Video {
  video_id: Id
  video_title: string
  video_image: string
  video_url: string
  /** In seconds. */
  video_time: number
  /** The user likes it. */
  is_relation?: Switch | boolean
  /** 0: taken down. */
  status?: number
}
export interface Article {
  article_id: Id
  article_title: string
  article_image: string
  create_time: string
  /** 0: taken down. */
  status?: number
}
export interface ArticleText extends Article {
  /** HTML. */
  article_content: string
  /** The user likes it. */
  is_relation: Switch | boolean
}
/** `type` 1 for videos, 2 for articles. */
export const getInfoCategoryData = get<(kind: { type: Id }) => ContentCategory[]>('content/video/category', guest)
export const getHighlightsVideoData = get<(query: Paging & { cid?: Id }) => { list: Video[]; count: number }>(
  'content/video/lst',
  { noAuth: true, noVerify: true },
)
export const getHighlightsVideoDetail = get<(id: Id) => Video>('content/video/detail/:id', guest)
export const getInformationData = get<(query: Paging & { cid?: Id }) => { list: Article[]; count: number }>(
  'content/article/lst',
  guest,
)
export const getInformationDetail = get<(id: Id) => ArticleText>('content/article/detail/:id', guest)
/** A break, a shop, a video or an article: it has the fields of what was searched for. */
export type SearchRow = ProductCard & Partial<Video> & Partial<Article>
/** `type`: "5" breaks, "6" shops, "3" videos, "4" articles. `is_more_data` 1 finds what is no longer on sale too. */
export const requestSearchData = get<
  (query: Paging & { type: '3' | '4' | '5' | '6'; keyword: string; is_more_data?: Switch }) => SearchRow[]
>('store/product/home_search', guest)
/** `desc` is the editor's remark. */
export const getRecommendList = get<
  () => { head_info: { head_pic: string; head_url: string }; list: (ProductCard & { desc?: string })[] }
>('store/product/getRecommendList')

/** What a card was sold for. */
export interface CardPrice {
  product_image: string
  product_name: string
  price: Amount
  usd_price: string
  /** When the auction ended. */
  transaction_date: string
}
export interface CardPriceQuery extends Paging {
  searchKey: string
  /** The same word in the old escape form: "%u5361" for "卡". */
  searchEscape: string
  sort: '' | 'LowestPrice' | 'EffectiveTimeStamp'
  sortType: '' | 'ASC' | 'DESC'
}
export const searchCardPrice = get<(query: CardPriceQuery) => CardPrice[]>('common/searchCardPrice')

/** A merchant who is live or has a recording. */
export interface LiveRow {
  mer_id: Id
  mer_logo: string
  mer_show_name: string
  care_count: number
  /** 1: live now. */
  living: number
  product_id: Id
  product_type: Id
  video_url: string
  schedule_number?: number
  group_number?: number
}
export const getLiveHomeLstData = get<() => { list: LiveRow[] }>('store/live/homeLst', guest)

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
type PavilionLogo = Pick<Merchant, 'mer_id' | 'mer_logo'>
export const businessPavilionList =
  get<() => { head_pic: string; head_url: string; hot_list: PavilionLogo[]; new_list: PavilionLogo[] }>(
    'businessPavilion/lst',
  )
export const businessPavilionDetailList =
  get<(paging: Paging) => { list: PavilionMerchant[] }>('businessPavilion/detailLst')
/** The merchants that the user follows. */
export const interestMerLst = get<(paging: Paging) => { list: Omit<Merchant, 'relation_status'>[]; count: number }>(
  'store/product/interestMerLst',
  guest,
)
export const interestMerProductLst = get<(sort: SortQuery) => ProductCard[]>(
  'store/product/interestMerProductLst',
  guest,
)

// Start-up popups

/** A popover of the server: `popover_page` 1 home, 2 team breaks, 4 "我的", 5 shops, 6 lives, 7 collecting. */
export interface Popover {
  id: number
  popover_page: Id
  popover_image: string
  popover_title?: string
  jump_value?: string
  /** 1: never reported back. */
  pop_frequency: Id
}
export const getPopupData = get<() => { list: Popover[] }>('advertisement/popover/lst')
/** Which were shown. */
export const setPopupShowedData = post<(shown: { data: Pick<Popover, 'id' | 'pop_frequency'>[] }) => void>(
  'advertisement/popover/popoverList',
)

// Notices that the user has not seen yet, each with the call that marks it as seen

export interface PackageNotice {
  package_user_id: Id
  package_id: Id
}
/** A coupon won on a ranking. */
export interface RankCouponNotice {
  coupon_user_id: Id
  coupon_title: string
  /** 0: still valid. */
  is_time_out: Switch
}
export interface ChickenNotice {
  message_id: Id
  content: string
  message_url: string
}
/** A break in which the user's keys hit. */
export interface HitNotice {
  /** The product's id. */
  board_id: Id
  product_type: Id
  image: string
  store_name: string
  /** How many keys hit. */
  product_num: number
}
/** Each button leads to a prize draw and gives its coupon. */
export interface NewUserGuide {
  guide_image: string
  left_btn_img: string
  right_btn_img: string
  left_btn_product_id: Id
  right_btn_product_id: Id
}
export const getPackagePopupData = get<() => PackageNotice[]>('gift_package/package_pop')
export const updatePackagePop = post<(holding: Id) => void>('gift_package/update_package_pop/:id')
export const getRankCouponPopData = get<() => RankCouponNotice[]>('coupon/bangdan_pop')
export const updateGetCouponPop = post<(holding: Id) => void>('coupon/update_bangdan_pop/:id')
export const getUserChickenPop = get<() => ChickenNotice[]>('store/product/getUserChickenPop')
export const updateUserChickenPop = get<(message: Id) => void>('store/product/updateUserChickenPop/:id')
export const getDrawGoodsProductApi = get<() => HitNotice[]>('user/userExtra/getDrawGoodsProduct')
export const deleteDrawGoodsProduct = post<(notice: { board_id: Id }) => void>('user/userExtra/deleteDrawGoodsProduct')
/** Without a `guide_image` there is none to show. */
export const getNewHandGuideInfoPop = get<() => Partial<NewUserGuide>>('gift_package/getNewHandGuideInfo')
