import { type ConfigRecord, getconfig } from '@/api/app'
import { PRODUCT_NAME } from '@/config/app'
import { emitEvent } from '@/platform/events'
import { setStorage } from '@/platform/storage'
import { globalData } from '@/store/global'
import { isOn } from '@/utils/values'

/** The configuration record of the launch, for screens that need it at once; later reloads don't touch it. */
export const LAUNCH_RECORD = 'GLOBAL_DATA'

const LAUNCH_FIELDS = [
  'balance_func_status',
  'recharge_switch',
  'routine_logo',
  'site_logo',
  'login_logo',
  'site_name',
  'store_user_min_recharge',
  'yue_pay_status',
  'sys_intention_agree',
  'mer_intention_open',
  'alipay_open',
  'weixin_open',
  'hide_mer_status',
  'mer_location',
  'not_sell_product_id',
  'is_in_check_ad',
] as const

const TEXTS = [
  'SCYMFHSM',
  'SHAREDOMAIN',
  'CKBDGZTIP',
  'LVYFSJYSQWZID',
  'PROPUBXQ',
  'SPFBSMPZ',
  'FHHGWA',
  'CKHGWA',
  'QFCWGZ',
  'JTFXKLM',
] as const

const FLAGS = [
  'is_hide_live_telecast',
  'is_hide_business',
  'is_real_name_btn',
  'is_hide_bless_pet',
  'is_hide_custom_service_btn',
] as const

/** Takes over the fields that the record has; a missing one keeps its value. */
function copy<K extends keyof typeof globalData>(from: Partial<Record<K, unknown>> | undefined, fields: readonly K[]) {
  for (const field of fields) {
    if (from?.[field] !== undefined) Object.assign(globalData, { [field]: from[field] })
  }
}

/** What the launch takes from the record, whether the server sent it or it is the built-in one. */
export function applyLaunchRecord(record: Partial<ConfigRecord>): void {
  emitEvent('update', record)
  setStorage(LAUNCH_RECORD, record)
  copy(record, LAUNCH_FIELDS)
  copy(record.mall_system_tip, ['JTFXKLM'])
  globalData.arrival_notice = record.procudt_increase_status ?? 0
  globalData.auto_arrival = record.sys_extension_type ?? 0
  globalData.is_hide_one_login = isOn(record.special_show_control?.is_hide_one_login)
  if (record.tempid) setStorage('SUBSCRIBE_MESSAGE', record.tempid)
}

let asked: ReturnType<typeof getconfig> | undefined
/** The launch, the return to the front and the home tab ask at one time: one reply serves them all. */
export function askConfiguration(): ReturnType<typeof getconfig> {
  asked ??= getconfig().finally(() => {
    asked = undefined
  })
  return asked
}

/** Texts, display flags and the service site may change while the app runs: taken anew at each return to the front. */
export async function refreshConfiguration(): Promise<ConfigRecord> {
  const { data: record } = await askConfiguration()
  copy(record, ['service_domain', 'service_platform', 'official_mer_id', 'pokemon_back_image'])
  copy(record.mall_system_tip, TEXTS)
  copy(record.special_show_control, FLAGS)
  const { is_hide_one_login = globalData.is_hide_one_login } = record.special_show_control ?? {}
  globalData.is_hide_one_login = isOn(is_hide_one_login)
  return record
}

const env = import.meta.env
const LOGO = env.VITE_LOGO || '/static/images/login/new-logo.svg'

/** Stands in for the server's record while an iPhone launches. */
export const BUILT_IN_RECORD: Partial<ConfigRecord> = {
  alipay_open: '0',
  balance_func_status: '1',
  hide_mer_status: '0',
  is_3d_static_open: '1',
  is_in_check_ad: '0',
  login_logo: LOGO,
  mer_intention_open: '1',
  mer_location: '',
  not_mp_show_product_id: [],
  not_sell_product_id: env.VITE_NOT_SELL || '',
  procudt_increase_status: '',
  recharge_switch: '1',
  routine_logo: '',
  share_info: PRODUCT_NAME,
  share_title: PRODUCT_NAME,
  site_name: PRODUCT_NAME,
  share_pic: LOGO,
  site_logo: '',
  store_user_min_recharge: 18,
  sxy_wxJs_open: '1',
  sys_extension_type: 0,
  sys_intention_agree: '',
  weixin_open: '0',
  yue_pay_status: '1',
  tempid: Object.fromEntries(
    [
      'ORDER_DELIVER_SUCCESS',
      'ORDER_PAY_SUCCESS',
      'ORDER_POSTAGE_SUCCESS',
      'ORDER_REFUND_NOTICE',
      'PRODUCT_INCREASE',
      'RECHARGE_SUCCESS',
      'USER_EXTRACT',
    ].map((kind) => [kind, env[`VITE_TEMPLATE_${kind}`] ?? '']),
  ),
}
