/*
 * Starts the app from top to bottom: the transport gets its addresses and callbacks first, then
 * the pages are set up, the root component is mounted and the launch steps run. Login, token and
 * front state are shared refs, read when needed, so later changes take effect without a restart.
 */
import './platform/older'
import './app.css'
import { createApp, watch } from 'vue'
import App from './App.vue'
import { askFirstCards } from './pages/home/categories'
import './pages/home/Home.vue' // nearly everybody begins there, so its code comes along
import { startTransport } from './api/request'
import { useOnce } from './composables/useOnce'
import { HTTP_REQUEST_URL, ISDEBUG, LEGACY_URL, requestHeaders } from './config/app'
import { TABS } from './config/tabs'
import { hideLoading } from './platform/dialogs'
import { inFront, relaunchAlone, startPages, topPage } from './platform/pages'
import { heedHastyTaps } from './platform/taps'
import { routes } from './routes'
import { erpLogin } from './services/analytics'
import { NSLog, staticLogin } from './services/deviceBridge'
import { pageForVisitor } from './services/links'
import { HOME } from './services/login'
import { askRealName, checkLogin, heedLogin, toLogin } from './services/session'
import { cameToFront, followLaunchRoute, wentToBack } from './shell/front'
import { launch } from './shell/launch'
import { isLogin, token } from './store/app'

startTransport({
  address: HTTP_REQUEST_URL,
  legacyAddress: LEGACY_URL,
  // A function rather than a record, so that a token that changes after startup is picked up.
  headers: () => requestHeaders(token.value),
  log: NSLog,
  logReplies: ISDEBUG === 1,
  // The stored check runs just when the flag is false.
  hasLogin: () => isLogin.value || checkLogin(),
  onUserRecord(uid) {
    erpLogin(uid)
    staticLogin(uid)
  },
  onExpired: toLogin,
  async onClosed() {
    await relaunchAlone('pages/error/index')
    history.replaceState(history.state, '', '/') // a reload finds out whether the site is open again
  },
  onRealName: useOnce(askRealName).run,
})

// Not awaited: the lines below run as soon as this call returns its promise.
void startPages({
  routes,
  tabs: TABS,
  missing: () => import('./pages/frame/NotAvailable.vue'),
  entrance: pageForVisitor,
  before: {
    load: hideLoading,
    show(page) {
      heedLogin(page)
      setTimeout(followLaunchRoute, 100)
    },
  },
})
if (topPage.value?.route === HOME) askFirstCards()
heedHastyTaps()
createApp(App).mount('#app')
launch()
// `immediate` runs one of the two handlers at startup too, without waiting for a first change.
watch(inFront, (front) => (front ? cameToFront() : wentToBack()), { immediate: true })
