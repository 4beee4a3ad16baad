import type { ChickenBox } from '@/api/chicken'
import { PRODUCT_TYPE } from '@/api/codes'
import type { Amount, Id, Switch } from '@/api/endpoint'
import { toast } from '@/platform/dialogs'
import { openPage, redirectPage, topPage } from '@/platform/pages'
import { globalData } from '@/store/global'
import { isOn, sameId } from '@/utils/values'
import { breakPages } from './breakPages'
import { keepPreview } from './preview'

/** The pages that many others open, each with its one way there. `open` is `redirectPage` where they take a page's place. */
type Open = typeof openPage

/** What lists know of a product when it is tapped. */
export interface ProductLink {
  product_id?: Id
  product_type?: number | string
  mer_id?: Id
  is_live?: Switch
}

const DETAIL_PAGES = {
  [PRODUCT_TYPE.teamBreak]: 'pages/motordetail/motordetail',
  [PRODUCT_TYPE.prizeDraw]: 'pages/reward/reward',
  [PRODUCT_TYPE.chickenBox]: 'pages/kun/eatkun',
  [PRODUCT_TYPE.cardKey]: breakPages(0).detail,
  [PRODUCT_TYPE.luckyBox]: breakPages(1).detail,
} as const

/** The one rule from an item to its page: the live room while it is live, else the page of its kind. */
export async function openProduct(item: ProductLink, open: Open = openPage): Promise<boolean> {
  if (isOn(item.is_live) && !isOn(globalData.is_hide_live_telecast)) return openLiveRoom(item, open)
  const page = DETAIL_PAGES[Number(item.product_type) as keyof typeof DETAIL_PAGES]
  keepPreview('product', item.product_id, item)
  return page ? open(page, { product_id: item.product_id }) : false
}

/** What the opener knows of a merchant stands in the shop at once. */
export interface ShopLink {
  mer_id?: Id
  mer_logo?: string
  mer_show_name?: string
}
/** `source`: the kind of break, 1 card keys or 2 lucky boxes, to whose page the shop hands the next choice back. */
export function openShop(shop: ShopLink, source?: 1 | 2, open: Open = openPage) {
  const { mer_id, mer_logo, mer_show_name } = shop
  if (mer_show_name) keepPreview('shop', mer_id, { mer_logo, mer_show_name })
  return open('pages/tear_down_card/tear_down_card_shop', { mer_id, source })
}

const LIVE_ROOM = 'pages/live/room/live_room'
const PLAYBACK = 'pages/live/room/live_playback'
/** Card-key breaks and lucky boxes share one kind of live room. */
const BREAKS: number[] = [PRODUCT_TYPE.cardKey, PRODUCT_TYPE.luckyBox]
const roomKind = (item: ProductLink) => (BREAKS.includes(Number(item.product_type)) ? 1 : 0)

/** As a viewer. `from` 1: a chicken box's page has opened it, and back leads there. */
export const openLiveRoom = ({ from, ...item }: ProductLink & { from?: 1 }, open: Open = openPage) =>
  open(LIVE_ROOM, {
    pageType: roomKind(item),
    roomType: 1,
    productId: item.product_id,
    mer_id: item.mer_id,
    from,
  })

/** As the one who broadcasts. */
export const openBroadcast = (item: ProductLink & { schedule_id?: Id }) =>
  openPage(LIVE_ROOM, {
    roomType: 0,
    productId: item.product_id,
    ...(roomKind(item) ? { pageType: 1, mer_id: item.mer_id } : { scheduleId: item.schedule_id }),
  })

export interface LiveItem extends ProductLink {
  living?: number
  video_url?: string
  fleet_group_id?: Id
  group_number?: number
  schedule_number?: number
}

/** `from` 1: back leads to the product's page, which has opened it. */
export const openPlayback = ({ from, ...item }: LiveItem & { from?: 1 }, open: Open = openPage) =>
  open(PLAYBACK, {
    ...(roomKind(item) === 1
      ? { pageType: 1, productId: item.product_id }
      : {
          productId: item.product_id,
          fleetGroupId: item.fleet_group_id,
          schedule_number: item.schedule_number,
          group_number: item.group_number,
        }),
    video_url: item.video_url,
    from,
  })

/** Chicken boxes are recorded by rounds; this is the last one. */
export const lastRecording = (box: Partial<ChickenBox>): Partial<LiveItem> => ({
  video_url: box.record_url,
  fleet_group_id: box.live_fleet_group_id,
  group_number: box.live_group_number,
  schedule_number: box.live_schedule_number,
})

/** Opens a live break from a link. It takes the place of another room, and never disturbs a broadcaster. */
export async function openLive(item: LiveItem): Promise<boolean> {
  const { route, query } = topPage.value ?? {}
  if (route === LIVE_ROOM && query?.roomType === '0') return false
  const open: Open = route === LIVE_ROOM || route === PLAYBACK ? redirectPage : openPage
  if (isOn(globalData.is_hide_live_telecast)) {
    return openShop(item, undefined, open)
  }
  if (isOn(item.living)) return openLiveRoom(item, open)
  if (item.video_url) return openPlayback(item, open)
  return openProduct({ ...item, is_live: 0 }, open)
}

/** A paid order's card keys, waiting to be turned over. */
export interface RevealLink {
  order_id?: Id
  product_id?: Id
  /** How many shares or boxes were bought. */
  num?: number | string
  /** 1 money, 2 points. */
  pay_type?: number | string
  /** 1: a lucky box. */
  type?: 0 | 1
  /** 1: it was bought a moment ago, and "buy again" leads back to its page. */
  form?: 1
}
export const openReveal = (order: RevealLink, open: Open = openPage) =>
  open('pages/tear_down_card/my_open_card/box_new_open_card', { ...order })

/** Rules, notices and agreements are articles that the operator edits. */
export const openArticle = (id: Id | undefined) => openPage('pages/news_details/index', { id })

/** Pictures over the whole screen, to look at closely. */
export const openPictures = (images: string[], index = 0) =>
  openPage('pages/tear_down_card/show_card_swiper', { images: JSON.stringify(images), index })

/** Goods of the mall. */
export const openMallGoods = (id: Id | undefined, origin?: string) =>
  openPage('pages/goods_details/index', { id, origin })

/** What can be won, or was. */
export const openPrize = (id: Id | undefined, origin?: string) =>
  openPage('pages/manghe/goodsDetail/singleImg', { id, origin })

export const WAREHOUSE = 'pages/users/warehouse/warehouse'
/** `mer_id`: whose goods are looked for. Those of the partners' shops lie on a tab of their own. */
export const openWarehouse = (mer_id?: Id, open: Open = openPage) => {
  const isPartners = mer_id && globalData.official_mer_id && !sameId(mer_id, globalData.official_mer_id)
  return open(WAREHOUSE, { pageType: isPartners ? 0 : 1 })
}

/** The same of goods: in the mall, in the warehouse and among a draw's prizes. */
export interface GoodsLink {
  product_id?: Id
  product_type?: number | string
  is_manghe?: Switch
  origin?: string
  isFromMangheDetail?: boolean
  isFromMangheOpen?: boolean
  isCheck?: Switch
  payType?: string
  product_key?: string
  sell_price?: Amount
  manghe_id?: Id
}

/** Flash sales, presales and group purchases: the app has no page for them, nor for blind boxes. */
const WITHOUT_PAGE = ['1', '2', '4']

/** The one rule from goods to their page. False: they are of another kind, and the caller knows what to do with them. */
export async function openGoods(item: GoodsLink): Promise<boolean> {
  const { product_id: id, origin, isCheck, payType, product_key, sell_price, manghe_id } = item
  const kind = String(item.product_type)
  keepPreview('goods', id, item)
  if (isOn(item.is_manghe)) void toast('此商品页暂未开放')
  else if (item.isFromMangheDetail) await openPrize(id, origin)
  else if (item.isFromMangheOpen) {
    const query = { id, isCheck, payType, product_key, sell_price, manghe_id }
    await openPage('pages/manghe/goodsDetail/singleSlide', query)
  } else if (kind === '0') await openMallGoods(id, origin)
  else if (WITHOUT_PAGE.includes(kind)) void toast('此商品页暂未开放')
  else return false
  return true
}

/** In orders and on the mall's shelves whatever has no page of its kind shows that of goods. */
export const openShelved = async (item: GoodsLink) =>
  (await openGoods(item)) || (await openMallGoods(item.product_id, item.origin))

/** Coupons pay for both: goods of the mall, and shares of a break or a draw. */
export const openGoodsOrProduct = async (item: GoodsLink & ProductLink) =>
  (await openGoods(item)) || (await openProduct(item))
