import { IS_TEST_SERVER, LOG_URL, PACK_CONFIG } from '@/config/app'
import { appInfo, deviceInfo } from '@/platform/device'
import { http } from '@/platform/http'
import { networkType } from '@/platform/network'
import { isGiven } from '@/utils/values'
import { getAgentId, getDeviceId, getMobileProvider } from './deviceBridge'

/**
 * Reports what users do to the operator's log server: one record per event, kept in memory, sent one at a time and tried
 * three times at most. Nothing is shown to the user, and an unsent event is simply lost.
 */
export const ERP_ACTION = {
  PRODUCT_ACTION: 'product/action',
  CLICK: 'event/count',
  CLIENT_OPEN: 'client/open',
  USER_RECHARGE: 'user/recharge',
  CLIENT_ONLINE: 'client/online',
} as const
type Action = (typeof ERP_ACTION)[keyof typeof ERP_ACTION]
type EventRecord = Record<string, unknown>

const TICK = 400
const SEND_PAUSE = 2000
const SEND_TIMEOUT = 6000
const HEARTBEAT = 180_000
const ATTEMPTS = 3

const erp = {
  isOpen: false,
  user: '0' as number | string,
  openSent: false,
  /** Sent with every event. */
  common: {} as EventRecord,
  device: {} as EventRecord,
}
const queue: { action: Action; record: EventRecord; attempt: number }[] = []
let lastSend = 0
let beats = false

/** Switches the reports on or off, once the server's configuration record has come. */
export function setIsErpOpen(value: unknown, uid: number | null) {
  erp.isOpen = isGiven(value)
  erp.user = uid ?? ''
  if (!erp.isOpen) return
  describeDevice(uid)
  if (!uid) setTimeout(reportOpening, 1000)
  if (!beats) setInterval(beat, HEARTBEAT)
  beats = true
}

const beat = () => erpTrigger(ERP_ACTION.CLIENT_ONLINE, { user: erp.user, front: HEARTBEAT, back: 0 })
const reportOpening = () => erpTrigger(ERP_ACTION.CLIENT_OPEN, { ...erp.device })

function describeDevice(uid: number | null) {
  const info = deviceInfo()
  const system = { os_name: info.system, device_id: info.deviceId, reyue_device_id: getDeviceId() }
  erp.device = {
    user: uid || 0,
    channel: 'nature',
    name: 'unknown',
    ins_time: 0,
    plat_id: info.platform,
    brand: info.brand || 'cant read',
    device_model: info.model,
    os_version: info.engine || 'cant read',
    resolution: `w${info.screenWidth}h${info.screenHeight}`,
    app_version: appInfo().version,
    net_acc: networkType(),
    carrier: getMobileProvider(),
    appid: PACK_CONFIG.uni_appid,
    ...system,
  }
  erp.common = {
    ...system,
    app_version: appInfo().version,
    appid: PACK_CONFIG.uni_appid,
    channel: IS_TEST_SERVER ? 'test' : getAgentId() || 'nature',
  }
  if (!system.reyue_device_id) delete erp.common.reyue_device_id
}

/** Hands one event to the queue. It never fails, and does nothing while the reports are off. */
export function erpTrigger(action: Action, record: EventRecord) {
  if (!erp.isOpen) return
  const event = { ...record }
  if (action === ERP_ACTION.PRODUCT_ACTION) {
    if (!isGiven(event.erp_id)) event.erp_id = '0'
    if (isGiven(event.product_id)) event.product_id = String(Number(event.product_id) % 1_000_000)
  }
  if (isGiven(event.user)) erp.user = event.user as number
  else event.user = isGiven(erp.user) ? erp.user : '0'
  const half = () => Math.random().toString(36).slice(2, 10).padEnd(8, '0')
  Object.assign(event, erp.common, { timestamp: Date.now(), request_id: half() + half() })
  queue.push({ action, record: event, attempt: 1 })
}

/** Heard with every user record; only a new login counts as an opening of the app. */
export function erpLogin(uid: number) {
  const known = String(erp.user) === String(uid) && erp.openSent
  erp.user = uid
  erp.device.user = uid
  if (known) return
  erp.openSent = true
  reportOpening()
}

export const erpLogout = () => {
  erp.user = '0'
}

/** Called once at launch. */
export const startAnalytics = () => setTimeout(() => setInterval(sendNext, TICK), 500)

async function sendNext() {
  if (!queue.length || Date.now() - lastSend <= SEND_PAUSE) return
  lastSend = Date.now()
  const { action, record, attempt } = queue.shift()!
  const accepted = await http({
    method: 'POST',
    url: `${LOG_URL}/pa/log/${action}`,
    data: record,
    timeout: SEND_TIMEOUT,
  })
    .then(({ body }) => (body as { status?: number } | null)?.status === 200)
    .catch(() => false)
  if (!accepted && attempt < ATTEMPTS) queue.push({ action, record, attempt: attempt + 1 })
  lastSend = 0
}
