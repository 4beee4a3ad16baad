import './app.css'
import { createApp, watch } from 'vue'
import App from './App.vue'
import { startTransport } from './api/request'
import { HTTP_REQUEST_URL, ISDEBUG, LEGACY_URL, requestHeaders } from './config/app'
import { TABS } from './config/tabs'
import { hideLoading, modal } from './platform/dialogs'
import { inFront, openPage, relaunch, startPages } from './platform/pages'
import { routes } from './routes'
import { erpLogin } from './services/analytics'
import { NSLog, staticLogin } from './services/deviceBridge'
import { isHarmless } from './services/links'
import { checkLogin, toLogin } from './services/session'
import { cameToFront, followLaunchRoute, wentToBack } from './shell/front'
import { launch } from './shell/launch'
import { isLogin, token } from './store/app'

let asksForName = false

startTransport({
  address: HTTP_REQUEST_URL,
  legacyAddress: LEGACY_URL,
  headers: () => requestHeaders(token.value),
  log: NSLog,
  logReplies: ISDEBUG === 1,
  hasLogin: () => isLogin.value || checkLogin(),
  onUserRecord(uid) {
    erpLogin(uid)
    staticLogin(uid)
  },
  onExpired: toLogin,
  async onClosed() {
    await relaunch('pages/error/index')
    history.replaceState(history.state, '', '/') // a reload finds out whether the site is open again
  },
  async onRealName(message) {
    if (asksForName) return
    asksForName = true
    const goes = await modal({ title: message, confirmText: '前往' })
    asksForName = false
    if (goes) void openPage('pages/users/user_verified/verified_face')
  },
})

createApp(App).mount('#app')
void startPages({
  routes,
  tabs: TABS,
  missing: () => import('./pages/frame/NotAvailable.vue'),
  welcomes: isHarmless,
  before: { load: hideLoading, show: () => setTimeout(followLaunchRoute, 100) },
})
launch()
watch(inFront, (front) => (front ? cameToFront() : wentToBack()), { immediate: true })
