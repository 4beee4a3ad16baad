import type { CouponCenterRow } from './coupon.ts'
import { type Amount, get, type Id, type Paging, post, type Switch } from './endpoint.ts'
import type { ProductCard } from './home.ts'

/** What the operator steers the running app by. Switches come as numbers or digit texts. */
export interface ConfigRecord {
  balance_func_status: Switch
  recharge_switch: Switch
  routine_logo: string
  site_logo: string
  login_logo: string
  site_name: string
  share_title: string
  share_info: string
  share_pic: string
  store_user_min_recharge: Amount
  yue_pay_status: Switch
  sys_intention_agree: string
  mer_intention_open: Switch
  alipay_open: Switch
  weixin_open: Switch
  /** 1: merchants' names lead nowhere. */
  hide_mer_status: Switch
  mer_location: string
  /** Goods out of stock offer a notice of their arrival. */
  procudt_increase_status: Switch | ''
  sys_extension_type: Amount
  /** Ids joined by ",". */
  not_sell_product_id: string
  not_mp_show_product_id: Id[]
  is_in_check_ad: Switch
  kj_wxWap_open: Switch
  kj_wxPub_open: Switch
  kj_wxApp_open: Switch
  kj_aliWap_open: Switch
  kj_aliApp_open: Switch
  kj_wxJs_open: Switch
  sxy_wxJs_open: Switch
  sxy_wxApp_open: Switch
  sxy_aliLife_open: Switch
  is_3d_static_open: Switch
  /** Template ids by kind of message. */
  tempid: Record<string, string>
  service_domain: string
  service_platform: Id
  official_mer_id: Id
  pokemon_back_image: string
  /** "all", or names joined by ",". */
  clear_mall_pic: string
  qudou_rate: Amount
  surprise_manghe_id: Id
  sys_buyers_instructions: { first: Switch; second: Switch }[]
  qudou_buy_amount_limit: Amount
  qudou_buy_rate: Amount
  new_user_manghe_id: Id
  manghe_star_card_id: Id
  talk_appid: Id
  original_box_product_id: Id
  /** Points for one yuan of a card key. */
  point_buy_rate: Amount
  mall_system_tip: Partial<Record<SystemText, string>>
  special_show_control: Partial<Record<DisplayFlag, Switch>>
  /** Only the first record counts. */
  div_power_list: Partial<Record<FeatureSwitch, Switch>>[]
}

/** Texts that are edited on the server. */
export type SystemText =
  | 'JTFXKLM'
  | 'SHAREDOMAIN'
  | 'SCYMFHSM'
  | 'CKBDGZTIP'
  | 'LVYFSJYSQWZID'
  | 'SPFBSMPZ'
  | 'PROPUBXQ'
  | 'FHHGWA'
  | 'CKHGWA'
  | 'QFCWGZ'
  | 'FHTIP'
  | 'GFFHTIP'
  | 'CJSMTIP'
  | 'GFGMTIP'
  | 'KSGMTIP'
  | 'HZKSSM'
  | 'WBTASKRULE'
  | 'FSGMTIP'
  | 'QDDK'
  | 'YFTS'
  | 'THTIP'
  | 'VDT'

export type DisplayFlag =
  | 'is_hide_live_telecast'
  | 'is_hide_business'
  | 'is_real_name_btn'
  | 'is_hide_bless_pet'
  | 'is_hide_custom_service_btn'
  | 'is_hide_one_login'
  | 'rate_is_show'
  | 'pay_explain_is_show'

export type FeatureSwitch =
  | 'is_open_erp'
  | 'talk_live_switch'
  | 'buy_manghe_1klimit_switch'
  | 'point_buy_220324_switch'
  | 'point_buy_zuhe_switch'
  | 'lyb_active_switch'

/** A way to pay. */
export interface PayChannel {
  name: string
  value: string
  /** "0": no picture. */
  icon?: string
  title?: string
  pay_remark?: string
  /** The most that one payment may be; 0 for any amount. */
  pay_limit?: Amount
  /** 1: offered. The app sets it. */
  payStatus?: number
  /** What the user has of it, such as his balance. */
  number?: Amount
}

/** Follows (10/2 a merchant), favourites (13/0 a draw, 1/0 goods) and likes (14/1 a video, 15/1 an article). */
export interface RelationRequest {
  type: 1 | 10 | 13 | 14 | 15
  type_id: Id
  relation_type: 0 | 1 | 2
}

export interface PlatformPopup {
  enable_status: Switch
  pic: string
  url: string
  /** 1: it can be closed. */
  allow_close: Switch
}

export interface CouponCenterPage {
  list: CouponCenterRow[]
  head_pic: string
  head_url: string
  use_rule: string
}

export const getconfig = get<() => ConfigRecord>('config')
export const getconfigPayChannel = get<(product?: { product_id: Id }) => PayChannel[]>('config/pay_channel')
/** The same request, as the sheets of the breaks know it. */
export const getPayChannel = getconfigPayChannel
export const getFullPlatformPops = get<() => PlatformPopup | null>('common/fullPlatformPops')
export const addCollectOrLike = post<(relation: RelationRequest) => void>('user/relation/create')
export const deleteCollectOrLike = post<(relation: RelationRequest) => void>('user/relation/delete')
/** The product that a copied passphrase stands for. */
export const analyzesPassphrase = post<(word: { wordValue: string }) => ProductCard | ProductCard[] | null>(
  'store/product/analyzesPassphrase',
)
export const couponCenterList =
  get<(query: Paging & { type?: Id; mer_id?: Id }) => CouponCenterPage>('coupon/centerLst')
export const getPhone =
  post<(grant: { code: string; encryptedData: string; iv: string }) => { phoneNumber: string }>('auth/mp_phone')
export const history = post<(visit: { page: string }) => void>('user/history')

/** -1 when version `a` is older than `b`, 1 when it is newer: "2.10" comes after "2.9". */
export function compare(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [a, b].map((version) => version.split('.').map((part) => Number.parseInt(part, 10) || 0))
  for (let place = 0; place < Math.max(left!.length, right!.length); place++) {
    const difference = (left![place] ?? 0) - (right![place] ?? 0)
    if (difference) return difference < 0 ? -1 : 1
  }
  return 0
}
