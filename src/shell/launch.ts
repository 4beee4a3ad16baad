import { watch } from 'vue'
import type { PlatformPopup } from '@/api/app'
import { VERSION } from '@/config/app'
import { KEYS } from '@/config/keys'
import { keepOnPhone } from '@/platform/build'
import { cache } from '@/platform/cache'
import { appInfo, closeWaitingScreen, deviceInfo, lockPortrait, setInterfaceStyle } from '@/platform/device'
import { onEvent } from '@/platform/events'
import { platform } from '@/platform/native'
import { networkType, onNetworkChange } from '@/platform/network'
import { isTab, topPage } from '@/platform/pages'
import { atRest } from '@/platform/rest'
import { getStorage } from '@/platform/storage'
import { setIsErpOpen, startAnalytics } from '@/services/analytics'
import { applyLaunchRecord, askConfiguration, BUILT_IN_RECORD } from '@/services/configuration'
import {
  getAgentId,
  getConfigJava,
  initBugly,
  initSdk,
  initWxOpensdk,
  NSLog,
  set3dStaticOpen,
  setUpdating,
  showDokit,
} from '@/services/deviceBridge'
import { prepareOneKeyLogin } from '@/services/oneKeyLogin'
import { checkLogin, refreshUser } from '@/services/session'
import { uid, userInfo } from '@/store/app'
import { globalData } from '@/store/global'
import { exportShowPop, loadPlatformPopup } from './platformPopup'
import { addPush } from './push'
import { requestUpdate } from './update'
import { hearWebPages } from './webMessages'

const NAV_BAR = 91 // rpx
const SETTLED = 3000 // ms; until then the network belongs to what the user is looking at

/** Once in a run, before the first page shows. What it asks for arrives when it arrives; nothing here waits. */
export function launch(): void {
  initSdk()
  initBugly()
  initWxOpensdk()
  addPush()
  const agent = getAgentId()
  if (agent) cache.set(KEYS.SPREAD, agent)
  if (platform() === 'android') {
    NSLog('getConfigJava', getConfigJava())
    showDokit()
  }
  setInterfaceStyle('light')
  lockPortrait()
  closeWaitingScreen()
  const { statusBarHeight, windowWidth } = deviceInfo()
  globalData.navHeight = (statusBarHeight * 750) / windowWidth + NAV_BAR
  globalData.uid = uid.value
  startAnalytics()
  hearWebPages()

  const app = appInfo()
  VERSION.version = app.version
  setUpdating(true)
  void requestUpdate(app)
  onNetworkChange(() => {
    if (networkType() !== 'none' && !globalData.requestedUpdate) void requestUpdate(app)
  })

  onEvent<PlatformPopup | null>('app_exportShowPop', exportShowPop)
  void loadPlatformPopup()
  void loadConfiguration()
  atRest(loadUser)
  watch(uid, () => atRest(sendMessages), { immediate: true })
  setTimeout(atRest, SETTLED, () => {
    void keepOnPhone()
    // An iPhone's browser, from which the app can be put on the home screen
    if ('standalone' in navigator && !navigator.standalone) {
      void import('@/platform/startPicture').then(({ drawStartPicture }) => drawStartPicture()).catch(() => {})
    }
  })
}

/** What was written to a shop without a network, before the app was closed or the login ended. */
async function sendMessages() {
  if (!getStorage('chat_unsent')) return
  const { sendWaiting } = await import('@/pages/service/chat/line')
  sendWaiting()
}

/** For pages that a link has opened; the tabs load the record themselves. */
function loadUser() {
  const { route = '' } = topPage.value ?? {}
  if (!isTab(route) && checkLogin() && !userInfo.value.uid) refreshUser().catch(() => {})
}

async function loadConfiguration(): Promise<void> {
  if (platform() === 'ios') {
    applyLaunchRecord(BUILT_IN_RECORD)
    globalData.is_check_version = true
    set3dStaticOpen(BUILT_IN_RECORD.is_3d_static_open)
    return
  }
  const reply = await askConfiguration().catch(() => undefined) // the first return to the front asks again
  if (!reply) return
  const record = reply.data
  applyLaunchRecord(record)
  if (!globalData.is_hide_one_login) void prepareOneKeyLogin()
  set3dStaticOpen(record.is_3d_static_open)
  if (record.div_power_list?.[0]) setIsErpOpen(record.div_power_list[0].is_open_erp, uid.value)
}
