import { get, type Id } from '@/api/endpoint'
import { cache } from '@/platform/cache'
import { deviceInfo } from '@/platform/device'
import { callPlugin, ownPlugin, platform, plugin } from '@/platform/native'
import { getStorage, setStorage } from '@/platform/storage'
import { isGiven } from '@/utils/values'

/**
 * The app's own native plug-ins: device facts, install channel, update alert, and the reports of registrations, logins
 * and payments to two outside services. Where a plug-in or a method is missing, a call does nothing.
 */
const ios = platform() === 'ios'
const basic = ownPlugin('BasicFunctionModule')
const attribution = ownPlugin('TrackingModule')
const appLog = ios ? undefined : plugin('AppLogModule')
const ATTRIBUTION_KEY = import.meta.env.VITE_ATTRIBUTION_KEY || ''

let reporting = true
let updating = false

/** Switched by the server's configuration record: 0, "0", an empty and a missing value turn the reports off. */
export const set3dStaticOpen = (value: unknown) => {
  reporting = isGiven(value)
}
/** While the version check runs, nothing may open over it. */
export const setUpdating = (running: boolean) => {
  updating = running
}
export const isUpdating = () => updating

// --- Device facts --------------------------------------------------------------------------------------------------

export function getAgentId(): string {
  const answer = callPlugin<{ agent_id?: string } | string>(basic, 'getAgentId')
  return (typeof answer === 'object' ? answer?.agent_id : answer) ?? ''
}
export const getDeviceId = () => callPlugin<string>(attribution, 'getDeviceId') ?? ''
export const getMobileProvider = () => callPlugin<string>(basic, 'getMobileProvider') ?? ''
export const getIOSBundleShortVersionString = () =>
  ios ? (callPlugin<string>(basic, 'getIOSBundleShortVersionString') ?? '') : ''
export const hasPush = () => Boolean(basic && 'hasPush' in basic)
export const hasUniOnceLogin = () => Boolean(basic && 'hasUniOnceLogin' in basic)
export const aVerAlertView = (alert: { title: string; content: string; updateUrl: string; hasCancel: boolean }) =>
  callPlugin(basic, 'aVerAlertView', alert)
/** The native build's settings as one text, for the hidden view in the app's own settings. */
export function getConfigJava(): string {
  if (!basic) return 'thank you'
  const answer = callPlugin<{ config?: string } | string>(basic, 'getConfigJava')
  return (typeof answer === 'object' ? answer?.config : answer) ?? ''
}
export const showDokit = () => callPlugin(basic, 'showDokit')

// --- Start-up ------------------------------------------------------------------------------------------------------

export function initSdk() {
  callPlugin(attribution, ios ? 'initWithAppKey' : 'initSdk', { appKey: ATTRIBUTION_KEY })
  callPlugin(appLog, 'initSdk', {})
}
export const initBugly = () => callPlugin(basic, 'initBugly')
export const initWxOpensdk = () => callPlugin(basic, 'initWxOpensdk')

// --- Log -----------------------------------------------------------------------------------------------------------

const SECRET =
  /^(?:.*pwd|password|.*code|.*token|id_card|real_?name|photo|.*phone|contact|account|unionid|openid|.*_user_sig|usersig|certify_id|captcha|key|.*address|address_?info|detail|item_?info)$/i
const isSecret = (key: string) => SECRET.test(key.replace(/^x-/i, ''))

/** Everything that goes to a log passes here: values that identify a person or open an account are masked by their key. */
export function redact(value: unknown): unknown {
  if (typeof value === 'string') {
    return value.replace(/([?&]([^=&\s]+)=)[^&\s]+/g, (all, start, key) => (isSecret(key) ? `${start}***` : all))
  }
  if (Array.isArray(value)) return value.map(redact)
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [key, isSecret(key) && inner ? '***' : redact(inner)]),
  )
}

export function NSLog(label: string, value?: unknown): void {
  const safe = value === undefined ? redact(label) : [label, redact(value)]
  if (ios) callPlugin(basic, 'NSLog', safe)
  else callPlugin(basic, 'nativeLog', { must_be_string: JSON.stringify(safe) })
  if (import.meta.env.DEV) console.debug(label, redact(value))
}

// --- Reports -------------------------------------------------------------------------------------------------------

const REPORT_PAUSE = 600 // seconds between two reports of a login
const NOT_MONEY = ['', 'balance', 'h5', 'storeItem']
/** By the numbers that the server's orders tell them with. */
const PAY_TYPES = `
  balance weixin routine h5 alipayApp alipayQr weixinQr storeItem KjWxWap KjAliWap KjAliApp KjWxPub KjWxApp kjWxJs SxyWxApp
  SxyAliLife TjAliWap TjWxWap weiXinApp chAliApp yhfAliQr TlAliApp YlshAliApp YlshYsfApp KjhfAliWap alipayMini
`.match(/\w+/g)!
const payTypeName = (payType: unknown) => PAY_TYPES[Number(payType)] ?? String(payType ?? '')

/** Balance, web checkout and pick-ups from the warehouse are no payments in money. */
const isMoney = (payType: unknown) => !NOT_MONEY.includes(payTypeName(String(payType ?? '').replace(/^pay_/, '')))

/** Heard with every reply that carries the user record; reports a login at most every ten minutes. */
export function staticLogin(uid: number) {
  if (!reporting) return
  const account = { account: String(uid) }
  const first = (key: string) => {
    const known = String(cache.get<number>(key)) === String(uid)
    if (!known) cache.set(key, uid)
    return !known
  }
  const due = (key: string) => {
    const now = cache.time()
    const ready = now - (cache.get<number>(key) ?? 0) > REPORT_PAUSE
    if (ready) cache.set(key, now)
    return ready
  }
  if (attribution) {
    if (first('static_uid')) callPlugin(attribution, 'setRegisterWithAccountID', account)
    if (due('static_login_time')) {
      callPlugin(attribution, ios ? 'setLoginWithAccountID' : 'setLoginSuccessBusiness', account)
    }
  }
  if (appLog) {
    const how = { reg_way: 'phone', is_success: true }
    callPlugin(appLog, 'setUserUniqueID', account)
    if (first('static_uid_log')) callPlugin(appLog, 'onEventRegister', how)
    if (due('static_login_time_log')) callPlugin(appLog, 'onEventLogin', how)
  }
}

export const staticLogout = () => {
  if (reporting) callPlugin(appLog, 'setUserUniqueID', { account: null })
}

export function staticOrder(orderId: unknown, amount: unknown, payType: unknown) {
  if (!reporting || !isMoney(payType)) return
  const [id, sum] = [String(orderId ?? ''), amount ?? 0]
  if (ios) callPlugin(attribution, 'setDD', { ryTID: id, hbType: 'CNY', hbAmount: sum })
  else callPlugin(attribution, 'setOrder', { transactionId: id, currencyType: 'CNY', currencyAmount: sum })
}

export function staticPay(orderId: unknown, amount: unknown, payType: unknown) {
  if (!reporting || !isMoney(payType)) return
  const [id, sum, type] = [String(orderId ?? ''), amount ?? 0, payTypeName(payType)]
  if (ios) callPlugin(attribution, 'setRyzf', { ryTID: id, ryzfType: type, hbType: 'CNY', hbAmount: sum })
  else {
    const payment = { transactionId: id, paymentType: type, currencyType: 'CNY', currencyAmount: sum }
    callPlugin(attribution, 'setPayment', payment)
  }
}

type Purchase = [type: unknown, name: unknown, id: unknown, count: unknown, payType: unknown, price: unknown]
const reportPurchase =
  (event: 'onEventCheckOut' | 'onEventPurchase') =>
  (...[type, name, id, count, payType, price]: Purchase) => {
    if (!reporting || !isMoney(payType)) return
    callPlugin(appLog, event, {
      product_type: type,
      product_name: name,
      product_id: id,
      product_num: count,
      pay_type: payTypeName(payType),
      pay_money: 'CNY',
      is_success: true,
      pay_price: price,
    })
  }
export const staticonEventCheckOut = reportPurchase('onEventCheckOut')
export const staticonEventPurchase = reportPurchase('onEventPurchase')

const TRACKED_ORDERS = 'TRACKING_ORDER'
export function addOrderStorage(order: { order_id: unknown; is_charge: 0; order_time: number }) {
  setStorage(TRACKED_ORDERS, [...(getStorage<unknown[]>(TRACKED_ORDERS) ?? []), order].slice(-50))
}

const reportConversion = get<(conversion: Record<string, unknown>) => void>('advstat/callback', { noVerify: true })

/** Tells the operator's server that an advertisement has led to something. */
export async function bilibiliAVDActivaty(conv_type: string, uid: Id = '') {
  const supported =
    basic && (ios || callPlugin<{ hasBilibiliAVD?: boolean }>(basic, 'hasBilibiliAVD')?.hasBilibiliAVD === true)
  if (!supported) return
  const { idfa, imei, uuid, oaid } = deviceInfo()
  const { md5 } = await import('js-md5')
  const digest = (text?: string) => (text ? md5(text) : undefined)
  const ids = ios ? (idfa ? { idfa } : { imei: uuid }) : { imei: digest(imei), android_id: digest(uuid), oaid }
  await reportConversion({ conv_type, uid, ...ids }).catch(() => {})
}
