import type { BREAK_STATUS } from './codes.ts'
import { type Amount, get, guest, guestList, type Id, list, type Paging, post, type Switch, twins } from './endpoint.ts'
import type { GiftPackageOffer, ProductCard } from './shared.ts'

// A break's page

export const getOpenCardDetail = (id: Id, cartId: Id = 0) => openCardDetail(id, cartId)
/** What a list may leave out and a break's own record never does. */
type Certain =
  | 'product_id'
  | 'mer_id'
  | 'mer_logo'
  | 'mer_show_name'
  | 'store_name'
  | 'image'
  | 'price'
  | 'is_first_buy'
  | 'first_buy_price'
  | 'total_num'
  | 'surplus_num'
  | 'random_tag'
  | 'is_live'
  | 'is_end'
export type BreakStatus = (typeof BREAK_STATUS)[keyof typeof BREAK_STATUS]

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
  /** 1: running. */
  fission_status: Switch
  /** 2: the user invites others. */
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

/** A card-key break or a lucky box, as its pages read it. */
export interface CardBreak extends Omit<ProductCard, Certain>, Required<Pick<ProductCard, Certain>> {
  open_card_status: BreakStatus
  /** Shares held by unpaid orders. */
  wait_pay_count: number
  store_info: string
  series: string
  open_sale_time: string
  specifications: string
  /** 2: by team, or with both switches on any key that is left; 3: numbered boxes; any other: a plain random share. */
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
  /** Above 0: on the list, at the place `on_list_count`. */
  on_list: number
  on_list_count: number
  my_buy_point_info: number
  my_list_info?: BuyerGift

  fission?: InviteReward
  /** 1: there is a recording; `display_status` 1: it may be shown. */
  is_show_live: Switch
  display_status: Switch
  video_address: string
  /** 1: shares are bought against original-box coupons; 2 with `pokemon_status` 2: the star club comes first. */
  have_original_coupon: number
  star_club_jump_image: string
  open_card_rule_info?: { purchase_notes: string; open_card_rule: string }

  // What the order page reads besides

  /** Shares that the user can take now. */
  fit_surplus_num: number
  /** Only when asked with a cart. */
  team_info?: TeamInOrder[]
  gift_point_rate: Amount
  secret_name_rate: { secret_name: string; rate: Amount }[]
  total_price: Amount

  /** Numbers of the boxes that are sold, and of those that unpaid orders hold. */
  original_box_buy_list: number[]
  original_box_wait_pay_list: number[]
  secret_buy_number: number
}

export const openCardDetail = get<(id: Id, cartId: Id) => CardBreak>(
  'store/product/openCardDetail/:id?cart_id=:cart',
  guest,
)

/** Texts with line breaks; an empty one is not shown. */
export interface LuckyBoxRules {
  open_time?: string
  open_time_second?: string
  open_method?: string
  give_card_method?: string
  group_formation?: string
  purchase_notes?: string
  risk_warning?: string
  win_lotery?: string
}

export interface LuckyBox extends CardBreak {
  /** As the two `original_box_` lists of a card-key break. */
  fu_box_buy_list: number[]
  fu_box_wait_pay_list: number[]
  /** Only the first entry counts. */
  fu_box_rule_info: LuckyBoxRules[]
}

export const getOpenCardFuHeDetail = get<(id: Id) => LuckyBox>('store/product/fuBoxDetail/:id', guest)

export interface BreakCounters {
  surplus_num: number
  wait_pay_count: number
  open_card_status: BreakStatus
  /** 1: keep asking. */
  can_refresh: Switch
}

export const openCardNumInfo = twins(
  get<(id: Id) => BreakCounters>('store/product/openCardNumInfo/:id'),
  get<(id: Id) => BreakCounters>('store/product/fuBoxNumInfo/:id'),
)

export interface PurchaseRecord {
  user: { avatar: string; nickname: string }
  is_anonymous_buy: Switch
  buy_num: number
  /** A ready-made text, "3分钟前". */
  create_time_desc: string
}

export const getOpenCardBuyHistory = get<(id: Id) => PurchaseRecord[]>(
  'store/product/getOpenCardBuyHistory/:id',
  guestList,
)
export const getOpenCardFuHeBuyHistory = get<(id: Id) => PurchaseRecord[]>(
  'store/product/getFuBoxBuyHistory/:id',
  guestList,
)

export interface TeamArea {
  team_type: Id
  image: string
}

export const getTeamClass = get<(id: Id) => TeamArea[]>('store/product/getTeamClass?product_id=:id', list)

export interface TeamSale {
  team_id: Id
  team_name: string
  image: string
  /** The price of one share; its keys, and those sold. */
  secret_price: Amount
  secret_total_num: number
  secret_sell_num: number
  /** 1: sold out. */
  is_end: Switch
}

/** An empty type asks for all teams. */
export const getTeamList = get<(id: Id, teamType: Id) => TeamSale[]>(
  'store/product/getTeamList?product_id=:id&team_type=:type',
  list,
)

export interface RemainingKeys {
  kami_list: Pick<TeamSale, 'team_name' | 'secret_total_num' | 'secret_sell_num' | 'secret_price'>[]
  /** Keys left in the whole break, and the price of one share. */
  all_num: number
  half_price: Amount
}

export const getBuySurplusKaMi = get<(id: Id) => RemainingKeys>('store/product/getBuySurplusKaMi?product_id=:id')
/** Frees the boxes that the buyer had chosen. */
export const unlockFuBox = post<(boxes: { product_id: Id; select_number: number[] }) => void>(
  'store/product/unlockFuBox',
  { noVerify: true },
)
/** `is_xianbian` 1: numbered keys only. */
export type ChecklistQuery = Paging & { product_id: Id; keyword: string; is_xianbian: 0 | 1 }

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
  /** 0 not opened yet, 1 a hit card, 2 a base card, 3 given away. */
  win_status?: number
  order_sn?: string
  /** 1: given away. */
  is_send?: Switch
  /** Above 0: it won a hit card. */
  add_product_id?: Id
}

/** A break's checklist; `count` is how many keys match. */
export const getOpenCardKaMiApi = twins(
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getOpenCardKaMi', guest),
  get<(query: ChecklistQuery) => { list: CardKey[]; count: number }>('store/product/getFuBoxKaMi', guest),
)

// Publication and report

/** `status`: 0 by key, 1 by buyer. */
type PublicQuery = Paging & { product_id: Id; status: Id; keyword: string }

/** A key with its buyer, or a buyer with all keys. */
export interface PublicKeyRow {
  avatar: string
  nickname: string
  secret_name?: string
  count?: number
  secret_arr?: string[]
}

export interface PublicKeys {
  product_name: string
  create_time: string
  series_list: PublicKeyRow[]
}

export const openCardSecretPublic = twins(
  get<(query: PublicQuery) => PublicKeys>('store/product/openCardSecretPublic'),
  get<(query: PublicQuery) => PublicKeys>('store/product/fuBoxSecretPublic'),
)

/** A card that the break's report shows. */
export interface ReportCard {
  secret_name: string
  draw_card_time: string
  /** The winner. */
  user: { nickname: string }
  is_anonymous_buy: Switch
  image?: string[]
  is_my_card?: Switch
  is_good_card?: Switch
}

/** The user's cards and the break's good ones. */
export const reportMyCardList = twins(
  get<(id: Id) => ReportCard[]>('store/product/cardList?product_id=:id', list),
  get<(id: Id) => ReportCard[]>('store/product/fuBoxCardList?product_id=:id', list),
)
type ReportPage = { list: ReportCard[]; count: number }
export const openCardReport = get<(id: Id, paging: Paging) => ReportPage>('store/product/openCardReport?product_id=:id')
export const fuBoxReport = get<(id: Id, paging: Paging) => ReportPage>('store/product/fuBoxReport?product_id=:id')
export const reportOtherCardList = (id: Id, kind: Id, paging: Paging) =>
  (Number(kind) === 1 ? fuBoxReport : openCardReport)(id, paging)

// Invitations and sharing

export interface InviteActivity {
  image: string
  end_time: string
  /** Shares that the user bought, of those to buy. */
  user_buy_num: number
  buy_count_limit: number
  /** 2: invites others; 3: has a reward waiting, of `below_reward_count` shares. */
  user_type: number
  below_reward_count: number
  /** Shares left in the break. */
  surplus_num: number
  /** Free shares: left, and earned so far. */
  surplus_reward_num: number
  all_reward_num: number
  invite_num: number
  invitation_details?: {
    invited_user: { nickname: string }
    invited_user_buy_num: number
    buy_count_limit: number
  }[]
  /** Its rules. */
  article_id: Id
}

export const fissionDetail = get<(id: Id) => InviteActivity>('store/fission/fissionDetail/:id')
export const bindFissionSpread = post<(invitation: { activity_id: Id; invite_uid: Id }) => void>(
  'store/fission/bindFissionSpread',
)
/** The passphrase comes in `message`. */
export const generateBoardWord = post<(id: Id) => void>('store/product/generateBoardWord/:id')
/** The product that a copied passphrase stands for. */
export const analyzesPassphrase = post<(word: { wordValue: string }) => ProductCard | ProductCard[] | null>(
  'store/product/analyzesPassphrase',
)
