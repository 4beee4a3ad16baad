import { get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { Article, Video } from './home.ts'
import type { MallGoods } from './mall.ts'
import type { Buyers, Merchant } from './shared.ts'

// Follows, likes and favourites

/** Follows, favourites and likes: see `RELATION`. */
export interface RelationRequest {
  type: 1 | 10 | 13 | 14 | 15
  type_id: Id
  relation_type: 0 | 1 | 2
}

/** Merchants are followed, videos and articles liked. */
type Mark = RelationRequest & { relation_type: 1 | 2 }
export const addCollectOrLike = post<(mark: Mark) => void>('user/relation/create')
export const deleteCollectOrLike = post<(mark: Mark) => void>('user/relation/delete')
/** `type` 1 for goods, 13 for draws. */
type Favourite = Omit<RelationRequest, 'relation_type'> & { relation_type?: 0 }
export const collectAdd = post<(favourite: Favourite) => void>('user/collect/add')
export const collectDel = post<(favourite: Favourite) => void>('user/collect/del')

export interface FavouriteGoods {
  type_id: Id
  product: Pick<MallGoods, 'product_id' | 'store_name' | 'image' | 'price' | 'is_hide_price'> & {
    erp_product_id?: Id
    keyword?: string
  }
}

export const getCollectUserList = get<(query: Paging) => { list: FavouriteGoods[] }>('user/collect/lst')

/** Has the record of its kind; it is empty when the thing no longer exists. */
export interface RelationRow {
  type_id?: Id
  merchant?: Pick<Merchant, 'mer_id' | 'mer_logo' | 'mer_show_name'>
  /** How many products the merchant has on sale. */
  on_sale?: number
  product?: MallGoods
  video?: Video
  article?: Article
  /** A draw: 8 chicken box, any other team break; and its current run. */
  product_type?: Id
  fleet_schedule?: {
    product_id: Id
    image: string
    store_name: string
    schedule_number: number
    fleet_group_info?: { group_number: number }
    is_end: Switch
    total_num: number
    fleetProductBuyList: Buyers
  }
}

export const getUserRelations = get<
  (query: Paging & Omit<RelationRequest, 'type_id'>) => { list: RelationRow[]; count: number }
>('user/relation/product/lst', { noVerify: true })
