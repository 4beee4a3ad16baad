import { type Amount, get, guest, guestList, type Id, list, type Paging, type Switch } from './endpoint.ts'
import type { Banner, ProductCard } from './shared.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Lists

/** How a list of products is sorted; empty texts leave the server's order. */
export interface SortQuery extends Paging {
  queryType: string
  sortType: '' | 'asc' | 'desc'
}

export const getHomeData = get<(sort: SortQuery) => ProductCard[]>(
  'store/product/starCard/getIndexProductList',
  guestList,
)

export interface TeamBreakCard extends ProductCard {
  fleet_image?: string
  /** "A赏" and so on. */
  product_level?: string
}

/** `no_kun` 1 leaves the chicken boxes out. Without a `page` all rows come. */
export const getCarList = get<(sort?: Partial<SortQuery> & { no_kun?: 1 }) => TeamBreakCard[]>(
  'store/product/starCard/smallTeamList',
  guestList,
)
/** Without a record all rows come. */
export const getFanList = get<(sort?: SortQuery) => ProductCard[]>('store/product/starCard/aRewardList', guestList)
export const getFuheList = get<(sort: SortQuery) => ProductCard[]>('store/product/fuBoxLst', guestList)
export const getOpenCardList = get<(sort: SortQuery) => ProductCard[]>('store/product/openCardLst', guestList)
export const getPokemonList = get<(sort: SortQuery) => ProductCard[]>('store/product/pokemonList', guestList)
export const getOriginBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/originalBoxList', guestList)
export const getBoxList = get<(sort: SortQuery) => ProductCard[]>('store/product/chickenFleetList', guestList)
/** `desc` is the editor's remark. */
export const getRecommendList = get<
  () => { head_info: { head_pic: string; head_url: string }; list: (ProductCard & { desc?: string })[] }
>('store/product/getRecommendList')
export const getBannerData = get<(page: { banner_type: string }) => { banner?: Banner[]; recommend_banner?: Banner[] }>(
  'common/home',
  guest,
)

// Search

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

/** A break, a shop, a video or an article: it has the fields of what was searched for. */
export type SearchRow = ProductCard & Partial<Video> & Partial<Article>
/** `type`: "5" breaks, "6" shops, "3" videos, "4" articles. `is_more_data` 1 finds what is no longer on sale too. */
export const requestSearchData = get<
  (query: Paging & { type: '3' | '4' | '5' | '6'; keyword: string; is_more_data?: Switch }) => SearchRow[]
>('store/product/home_search', guestList)

export interface CardPriceQuery extends Paging {
  searchKey: string
  /** The same word in the old escape form: "%u5361" for "卡". */
  searchEscape: string
  sort: '' | 'LowestPrice' | 'EffectiveTimeStamp'
  sortType: '' | 'ASC' | 'DESC'
}

/** What a card was sold for. */
export interface CardPrice {
  product_image: string
  product_name: string
  price: Amount
  usd_price: string
  /** When the auction ended. */
  transaction_date: string
}

export const searchCardPrice = get<(query: CardPriceQuery) => CardPrice[]>('common/searchCardPrice', list)

// Articles and videos

export interface ContentCategory {
  /** Sent as `cid`; 0 for all. */
  store_category_id: Id
  cate_name: string
  pid: Id
}

/** `type` 1 for videos, 2 for articles. */
export const getInfoCategoryData = get<(kind: { type: Id }) => ContentCategory[]>('content/video/category', guestList)
export const getHighlightsVideoData = get<(query: Paging & { cid?: Id }) => { list: Video[]; count: number }>(
  'content/video/lst',
  { noAuth: true, noVerify: true },
)
export const getHighlightsVideoDetail = get<(id: Id) => Video>('content/video/detail/:id', guest)
export const getInformationData = get<(query: Paging & { cid?: Id }) => { list: Article[]; count: number }>(
  'content/article/lst',
  guest,
)

export interface ArticleText extends Article {
  /** HTML. */
  article_content: string
  /** The user likes it. */
  is_relation: Switch | boolean
}

export const getInformationDetail = get<(id: Id) => ArticleText>('content/article/detail/:id', guest)

export interface ServerArticle {
  title: string
  /** The HTML lies one deeper. */
  content: { content: string }
  /** Goods that it recommends. */
  store_info?: { id: Id; image: string; store_name: string; price: Amount; ot_price: Amount }
}

export const getArticleDetails = get<(id: Id) => ServerArticle>('article/detail/:id', guest)
export const getArticleInfo = getArticleDetails
type ListedArticle = { article_id: Id; title: string; content?: { content: string } }
export const articlesOf = get<(category: Id, paging: Paging) => { list: ListedArticle[] }>(
  'article/lst/:category',
  guest,
)
export const getArticleList = (category: Id, paging: Paging) => articlesOf(category, paging)
