import { type Amount, get, guest, guestList, type Id, list, type Plain, post, type Switch } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// What the operator steers the running app by

/** Texts that are edited on the server. */
export type SystemText =
  | 'JTFXKLM' // marks a copied text as a passphrase for a product
  | 'SHAREDOMAIN' // address of the site that shared links lead to
  | 'SCYMFHSM' // shipping notice of a prize
  | 'CKBDGZTIP' // rules of the rank list of a break
  | 'LVYFSJYSQWZID' // number of the article with the rules of trading
  | 'SPFBSMPZ' // notice for who offers a card
  | 'PROPUBXQ' // notice on an offered card
  | 'FHHGWA' // legal line of lucky boxes
  | 'CKHGWA' // legal line of card-key breaks
  | 'QFCWGZ' // rules of the blessing pet
  | 'FHTIP' // shipping notice of a pickup
  | 'GFFHTIP' // … from the official warehouse
  | 'CJSMTIP' // rules of the chicken box
  | 'GFGMTIP' // what buyers of a team break or chicken box are told: by an official merchant
  | 'KSGMTIP' // … by a partner
  | 'HZKSSM' // what a partner shop is
  | 'WBTASKRULE' // rules of the gold tasks
  | 'FSGMTIP' // what buyers of a prize draw are told
  | 'QDDK' // checkout: how beans are deducted
  | 'YFTS' // checkout: its tip
  | 'THTIP' // checkout: what a pickup means
  | 'VDT' // checkout: notice on star-card boxes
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

export const getconfig = get<() => ConfigRecord>('config')
/** `agent_ids`, the channels that see it, joined by ",". */
export const getTips = get<() => { tip_code: string; tip_msg: string; agent_ids: string }[]>('common/tips', guestList)
export const getAgreementApi = get<(key: 'sys_user_agree') => { sys_user_agree: string }>(
  'common/agreement/:key',
  guest,
)
export const presellAgreement = get<() => { sys_product_presell_agree: string }>('store/product/presell/agree')
/** -1 when version `a` is older than `b`, 1 when it is newer: "2.10" comes after "2.9". */
export function compare(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [a, b].map((version) => version.split('.').map((part) => Number.parseInt(part, 10) || 0))
  for (let place = 0; place < Math.max(left!.length, right!.length); place++) {
    const difference = (left![place] ?? 0) - (right![place] ?? 0)
    if (difference) return difference < 0 ? -1 : 1
  }
  return 0
}

// Menus

export interface MenuEntry {
  /** What the entry is. */
  key: string
  name: string
  url?: string
  pic?: string
  red?: Switch
  /** The sub-menu of a business-centre entry. */
  group_data_id?: Id
}

export const menus = get<() => { menu: MenuEntry[]; banner?: Plain[] }>('common/menus')
export const getMenuList = (_noAuth = false) => menus()
export const getSubMenuList = get<(group: Id) => { menu?: MenuEntry[] }>('common/secondMenus?group_data_id=:id')
export const menuPowerSwitch =
  get<() => { is_show_recommend_btn: Switch; manage_h5_version: string }>('user/menuPowerSwitch')

// Popups

export interface PlatformPopup {
  enable_status: Switch
  pic: string
  url: string
  /** 1: it can be closed. */
  allow_close: Switch
}

export const getFullPlatformPops = get<() => PlatformPopup | null>('common/fullPlatformPops')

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

/** Each button leads to a prize draw and gives its coupon. */
export interface NewUserGuide {
  guide_image: string
  left_btn_img: string
  right_btn_img: string
  left_btn_product_id: Id
  right_btn_product_id: Id
}

/** Without a `guide_image` there is none to show. */
export const getNewHandGuideInfoPop = get<() => Partial<NewUserGuide>>('gift_package/getNewHandGuideInfo')

// Notices that the user has not seen yet, each with the call that marks it as seen

export interface PackageNotice {
  package_user_id: Id
  package_id: Id
}

export const getPackagePopupData = get<() => PackageNotice[]>('gift_package/package_pop', list)
export const updatePackagePop = post<(holding: Id) => void>('gift_package/update_package_pop/:id')

/** A coupon won on a ranking. */
export interface RankCouponNotice {
  coupon_user_id: Id
  coupon_title: string
  /** 0: still valid. */
  is_time_out: Switch
}

export const getRankCouponPopData = get<() => RankCouponNotice[]>('coupon/bangdan_pop', list)
export const updateGetCouponPop = post<(holding: Id) => void>('coupon/update_bangdan_pop/:id')

export interface ChickenNotice {
  message_id: Id
  content: string
  message_url: string
}

export const getUserChickenPop = get<() => ChickenNotice[]>('store/product/getUserChickenPop', list)
export const updateUserChickenPop = get<(message: Id) => void>('store/product/updateUserChickenPop/:id')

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

export const getDrawGoodsProductApi = get<() => HitNotice[]>('user/userExtra/getDrawGoodsProduct', list)
export const deleteDrawGoodsProduct = post<(notice: { board_id: Id }) => void>('user/userExtra/deleteDrawGoodsProduct')

// Visits and advertising

export const history = post<(visit: { page: string }) => void>('user/history')
/** Tells an advertiser that the app was opened; the device's facts go with it. */
export const weiboAVDActivaty = get<(activation: { action_type: string } & Plain) => void>('monitor/activation', guest)
export const getOpenAd = get<() => Plain>('common/open_ad', guest)
export const getShareDomain = get<() => Plain>('auth/shareDomain', guest)
export const getShareImage = get<() => Plain>('common/share_image', guest)
