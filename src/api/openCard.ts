import type { CouponCenterRow } from './coupon.ts'
import { type Amount, get, type Id, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { ProductCard } from './home.ts'
import type { OrderPayResult } from './order.ts'

type Plain = Record<string, unknown>
const guest = { noAuth: true }

/** 1 on sale, 2 sold out and waiting for the report, 3 report published, 4 not completed, 5 waiting for the opening. */
export type BreakStatus = 1 | 2 | 3 | 4 | 5

/** A card-key break or a lucky box, as its pages read it. */
export interface CardBreak extends ProductCard {
  open_card_status: BreakStatus
  /** Shares held by unpaid orders. */
  wait_pay_count: number
  store_info: string
  series: string
  open_sale_time: string
  specifications: string
  /** With the two switches: how shares are bought. */
  random_type: number
  is_half: Switch
  is_half_random: Switch
  /** Days that the subscription stays open. */
  up_duration: number
  /** Seconds until the sale ends. */
  open_card_end_down: number

  is_limit: Switch
  limit_count: number
  surplus_limit_count: number
  /** 2: one share in `limit_count_time` hours; the next in `limit_buy_countdown` seconds. */
  limit_type: number
  limit_count_time: number
  limit_buy_countdown: number

  is_official_mer: Switch
  care_count: number
  group_qi_num: number
  /** 1: the user follows the merchant. */
  attention_status: Switch
  wechat_number: string
  contact_code: string

  good_card_image_status: Switch
  good_card_images: string[]
  coupon_menu_is_show: Switch
  gift_package?: GiftPackageOffer
  activity_config?: BreakOffers

  /** How many top buyers get a gift, who they are, and where the user stands. */
  top_few: number
  user_buy_list: TopBuyer[]
  on_list: number
  on_list_count: number
  my_buy_point_info: number
  my_list_info?: BuyerGift

  fission?: InviteReward
  is_show_live: Switch
  display_status: Switch
  video_address: string
  /** 1: shares are bought against original-box coupons; 2 with `pokemon_status` 2: the star club comes first. */
  have_original_coupon: number
  star_club_jump_image: string
  open_card_rule_info?: { purchase_notes: string; open_card_rule: string }

  /** What the order page reads besides. */
  fit_surplus_num: number
  team_info?: TeamInOrder[]
  gift_point_rate: Amount
  secret_name_rate: { secret_name: string; rate: Amount }[]
  total_price: Amount

  /** Numbers of the boxes that are sold, and of those that unpaid orders hold. */
  original_box_buy_list: number[]
  original_box_wait_pay_list: number[]
  secret_buy_number: number
}

export interface LuckyBox extends CardBreak {
  fu_box_buy_list: number[]
  fu_box_wait_pay_list: number[]
  fu_box_rule_info: { purchase_notes?: string; open_card_rule?: string }[]
}

export interface GiftPackageOffer {
  package_id: Id
  pop_image?: string
  pop_image_is_show?: Switch
  float_image?: string
  float_image_is_show?: Switch
  down_time?: number
}

export interface BreakOffers {
  full_subtraction_status: Switch
  full_subtraction_list: { total: Amount; price: Amount }[]
  activity_list: { title: string; content?: string }[]
  rank_status: Switch
  rank_list: { coupon_name: string }[]
}

export interface BuyerGift {
  /** 1: a coupon. */
  coupon_type: Switch
  from_type: string
  coupon_name: string
  coupon_price: Amount
  use_min_price: Amount
}

export interface TopBuyer extends BuyerGift {
  user_info: { user: { avatar: string; nickname: string }; point: number }
  reware_name: string
}

export interface InviteReward {
  id: Id
  fission_status: Switch
  user_type: number
  /** Free shares that the user may still take. */
  surplus_reward_num: number
  user_buy_num: number
  buy_count_limit: number
  invite_num: number
}

export interface TeamInOrder {
  team_id: Id
  team_name: string
  /** Shares of the team in the cart, and left in the break. */
  num: number
  surplus_num: number
  secret_price: Amount
}

export interface BreakCounters {
  surplus_num: number
  wait_pay_count: number
  open_card_status: BreakStatus
  /** 1: keep asking. */
  can_refresh: Switch
}

export interface PurchaseRecord {
  user: { avatar: string; nickname: string }
  is_anonymous_buy: Switch
  buy_num: number
  /** A ready-made text, "3分钟前". */
  create_time_desc: string
}

export interface TeamArea {
  team_type: Id
  image: string
}

export interface TeamSale {
  team_id: Id
  team_name: string
  image: string
  secret_price: Amount
  secret_total_num: number
  secret_sell_num: number
  is_end: Switch
}

export interface RemainingKeys {
  kami_list: Pick<TeamSale, 'team_name' | 'secret_total_num' | 'secret_sell_num' | 'secret_price'>[]
  all_num: number
  half_price: Amount
}

/** One entry of a break's checklist; a share is one of them. Texts may be empty. */
export interface CardKey {
  secret_id: Id
  /** The whole entry in one line; for a lucky box the team. */
  secret_name: string
  player_chinese_name?: string
  player_english_name?: string
  team_name?: string
  /** The kind of card, its number, and its print run. */
  kazhong?: string
  kazhongbianhao?: string
  xianbian?: string
  /** A lucky box's text. */
  star_secret?: string
  /** The closed face; 0 or empty `vfx_pic`: an ordinary one. */
  pic?: string
  vfx_pic?: number | string
  /** 1: it trembles while it is closed. */
  shake?: Switch
  /** The opened card's pictures. */
  team_image?: string[]
  /** "TEAM" for a team card. */
  special_effects?: string
  win_status?: number
  order_sn?: string
  /** 1: given away. */
  is_send?: Switch
  /** Above 0: it won a hit card. */
  add_product_id?: Id
}

// A break's page

export const getOpenCardDetail = (id: Id, cartId: Id = 0) => openCardDetail(id, cartId)
export const openCardDetail = get<(id: Id, cartId: Id) => CardBreak>(
  'store/product/openCardDetail/:id?cart_id=:cart',
  guest,
)
export const getOpenCardFuHeDetail = get<(id: Id) => LuckyBox>('store/product/fuBoxDetail/:id', guest)
export const openCardNumInfo = twins(
  get<(id: Id) => BreakCounters>('store/product/openCardNumInfo/:id'),
  get<(id: Id) => BreakCounters>('store/product/fuBoxNumInfo/:id'),
)
export const getOpenCardBuyHistory = get<(id: Id) => PurchaseRecord[]>('store/product/getOpenCardBuyHistory/:id', guest)
export const getOpenCardFuHeBuyHistory = get<(id: Id) => PurchaseRecord[]>(
  'store/product/getFuBoxBuyHistory/:id',
  guest,
)
export const getTeamClass = get<(id: Id) => TeamArea[]>('store/product/getTeamClass?product_id=:id')
/** An empty type asks for all teams. */
export const getTeamList = get<(id: Id, teamType: Id) => TeamSale[]>(
  'store/product/getTeamList?product_id=:id&team_type=:type',
)
export const getBuySurplusKaMi = get<(id: Id) => RemainingKeys>('store/product/getBuySurplusKaMi?product_id=:id')
/** Frees the boxes that the buyer had chosen. */
export const unlockFuBox = post<(boxes: { product_id: Id; select_number: number[] }) => void>(
  'store/product/unlockFuBox',
  { noVerify: true },
)
export const getCouponProductList =
  get<(shop: { product_id: Id; mer_id: Id }) => { list: CouponCenterRow[] }>('coupon/couponProductList')
export const getOtherCouponList =
  get<(shop: { product_id: Id; mer_id: Id } & Paging) => { list: CouponCenterRow[] }>('coupon/otherCouponList')
/** The ways to pay for a product. */
export { getPayChannel } from './public.ts'

// An unpaid order

export const orderPay = post<(id: Id, payment: { type: string; return_url: string }) => OrderPayResult>('order/pay/:id')
export const orderCancel = post<(id: Id) => void>('order/cancel/:id')

// Publication and report

export interface PublicKeys {
  product_name: string
  create_time: string
  series_list: Plain[]
}
type PublicQuery = Paging & { product_id: Id; status?: Id; keyword?: string }

export const reportMyCardList = twins(
  get<(id: Id) => Plain[]>('store/product/cardList?product_id=:id'),
  get<(id: Id) => Plain[]>('store/product/fuBoxCardList?product_id=:id'),
)
const openCardReport = get<(id: Id, paging: Paging) => { list: Plain[]; count: number }>(
  'store/product/openCardReport?product_id=:id',
)
const fuBoxReport = get<(id: Id, paging: Paging) => { list: Plain[]; count: number }>(
  'store/product/fuBoxReport?product_id=:id',
)
export const reportOtherCardList = (id: Id, kind: Id, paging: Paging) =>
  (Number(kind) === 1 ? fuBoxReport : openCardReport)(id, paging)
export const openCardSecretPublic = twins(
  get<(query: PublicQuery) => PublicKeys>('store/product/openCardSecretPublic'),
  get<(query: PublicQuery) => PublicKeys>('store/product/fuBoxSecretPublic'),
)
export const myOpenCardSecret =
  get<(query: { product_id: Id; secret_name?: string }) => { my_secrets: Plain[] }>('store/live/myOpenCardSecret')
export const openCardOtherSell = get<(id: Id) => { mer_info: Plain; other_product_infos: ProductCard[] }>(
  'store/live/openCardOtherSell?product_id=:id',
)

// The merchant's shop

export const openCardShop = get<(merchant: Id) => { mer_info: Plain; wonderful_images: string[] }>(
  'store/product/openCardShop?mer_id=:id',
)
export const openCardShopCertification = get<(merchant: Id) => { mer_certification: string }>(
  'store/product/openCardShopCertification?mer_id=:id',
)
export const openCardShopProduct = get<
  (query: Paging & { mer_id: Id; sell_type?: Id; keyword?: string }) => { list: ProductCard[] }
>('store/product/openCardShopProduct')
export const openCardShopWonderfulDetail = get<(query: Paging & { mer_id: Id }) => { list: Plain[] }>(
  'store/product/openCardShopWonderfulDetail',
)

// Invitations and sharing

export const fissionDetail = get<(id: Id) => Plain>('store/fission/fissionDetail/:id')
export const bindFissionSpread = post<(invitation: { activity_id: Id; invite_uid: Id }) => void>(
  'store/fission/bindFissionSpread',
)
/** The passphrase comes in `message`. */
export const generateBoardWord = post<(id: Id) => void>('store/product/generateBoardWord/:id')
