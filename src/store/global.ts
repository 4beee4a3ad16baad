import { reactive } from 'vue'
import type { PlatformPopup } from '../api/app'
import { MINI_PROGRAM_TYPE, PACK_CONFIG } from '../config/app'

type Loose = number | string

/**
 * What the whole app knows besides the login: settings of the package, switches and texts of the server's configuration
 * record, and a few values of the run. Screens read it; only `services/configuration.ts` fills the server's fields.
 */
export const globalData = reactive({
  uid: null as number | null,
  /** Height of status bar and navigation bar, in rpx. */
  navHeight: 139,
  spid: 0,
  /** The inviter's code, for the login of a mini program. */
  code: 0 as Loose,
  miniProgramType: MINI_PROGRAM_TYPE,
  minipro_initid: PACK_CONFIG.minipro_initid,

  // The version check
  requestedUpdate: false,
  is_check_version: false,

  // The platform's popup
  needShowFullPop: false,
  fullPlatformPopsData: null as PlatformPopup | null,

  // Filled at launch
  balance_func_status: 0 as Loose,
  recharge_switch: 0 as Loose,
  routine_logo: '',
  site_logo: '',
  login_logo: '',
  site_name: '',
  store_user_min_recharge: 0 as Loose,
  yue_pay_status: 0 as Loose,
  sys_intention_agree: '',
  mer_intention_open: 0 as Loose,
  alipay_open: 0 as Loose,
  weixin_open: 0 as Loose,
  hide_mer_status: 0 as Loose,
  mer_location: '',
  arrival_notice: 0 as Loose,
  auto_arrival: 0 as Loose,
  not_sell_product_id: '',
  not_mp_show_product_id: [] as Loose[],
  is_in_check_ad: 0 as Loose,
  is_hide_one_login: false,

  // Refreshed at each return to the front
  service_domain: PACK_CONFIG.service_domain,
  service_platform: '2' as Loose,
  official_mer_id: '' as Loose,
  pokemon_back_image: '',
  is_hide_live_telecast: 0 as Loose,
  is_hide_business: 0 as Loose,
  is_real_name_btn: 0 as Loose,
  is_hide_bless_pet: 0 as Loose,
  is_hide_custom_service_btn: 0 as Loose,
  JTFXKLM: '',
  SHAREDOMAIN: '',
  SCYMFHSM: '',
  CKBDGZTIP: '',
  LVYFSJYSQWZID: '',
  SPFBSMPZ: '',
  PROPUBXQ: '',
  FHHGWA: '',
  CKHGWA: '',
  QFCWGZ: '',
})
