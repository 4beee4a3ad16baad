import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'

type Plain = Record<string, unknown>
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
  cid?: Id
  title?: string
  [more: string]: unknown
}
export interface Video {
  video_id: Id
  title?: string
  video_url?: string
  image?: string
  is_relation?: Switch
  [more: string]: unknown
}
export interface Article {
  article_id?: Id
  article_title: string
  article_content: string
  article_image: string
  create_time: string
  is_relation: Switch
}
/** `type` 1 for videos, any other for articles. */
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
export const getInformationDetail = get<(id: Id) => Article>('content/article/detail/:id', guest)
/** `type`: "5" breaks, "6" shops, "3" videos, "4" articles. */
export const requestSearchData = get<
  (query: Paging & { type: '3' | '4' | '5' | '6'; keyword: string; is_more_data?: Switch }) => Plain[]
>('store/product/home_search', guest)
export const getRecommendList = get<() => { head_info: Plain; list: ProductCard[] }>('store/product/getRecommendList')
export const searchCardPrice =
  get<(query: Paging & { searchKey: string; searchEscape: string; sort?: string; sortType?: string }) => Plain[]>(
    'common/searchCardPrice',
  )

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
export const businessPavilionList =
  get<() => { head_pic: string; head_url: string; hot_list: Plain[]; new_list: Plain[] }>('businessPavilion/lst')
export const businessPavilionDetailList = get<(paging: Paging) => { list: Plain[] }>('businessPavilion/detailLst')
export const interestMerLst = get<(paging: Paging) => { list: Plain[]; count: number }>(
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
export const getPackagePopupData = get<() => Plain[]>('gift_package/package_pop')
export const updatePackagePop = post<(holding: Id) => void>('gift_package/update_package_pop/:id')
export const getRankCouponPopData = get<() => Plain[]>('coupon/bangdan_pop')
export const updateGetCouponPop = post<(holding: Id) => void>('coupon/update_bangdan_pop/:id')
export const getUserChickenPop = get<() => Plain[]>('store/product/getUserChickenPop')
export const updateUserChickenPop = get<(message: Id) => void>('store/product/updateUserChickenPop/:id')
export const getDrawGoodsProductApi = get<() => Plain[]>('user/userExtra/getDrawGoodsProduct')
export const deleteDrawGoodsProduct = post<(notice: { board_id: Id }) => void>('user/userExtra/deleteDrawGoodsProduct')
/** An empty record or list: no guide. */
export const getNewHandGuideInfoPop = get<() => Plain | []>('gift_package/getNewHandGuideInfo')
