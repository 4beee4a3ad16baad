import { getUserInfo, type LoginReply, type UserInfo } from '@/api/account'
import { KEYS } from '@/config/keys'
import { pageUrl, parsePageUrl } from '@/platform/address'
import { cache } from '@/platform/cache'
import { modal } from '@/platform/dialogs'
import { back, isRoute, isTab, openPage, pageStack, redirectPage, relaunch, topPage } from '@/platform/pages'
import { forgetTyped } from '@/platform/typed'
import { commit, isLogin, keptUid, ownsStorage, token, uid, userInfo } from '@/store/app'
import { parseJson } from '@/utils/values'
import { erpLogout } from './analytics'
import { belongings, VISITS } from './belongings'
import { staticLogout } from './deviceBridge'
import { HOME, keepLogin, LOGIN_PAGE } from './login'
import { openOneKeyLogin } from './oneKeyLogin'

const LOGIN_PAGES = [LOGIN_PAGE, 'pages/users/login/bind_phone', 'pages/users/retrievePassword/index']

/** Whether a valid login is cached; if so the store has it afterwards. */
export function checkLogin(): boolean {
  const cached = cache.get(KEYS.LOGIN_STATUS)
  const expires = cache.get<number>(KEYS.EXPIRES_TIME)
  if (!cached || (expires && expires < cache.time())) {
    for (const key of [KEYS.LOGIN_STATUS, KEYS.EXPIRES_TIME, KEYS.USER_INFO, KEYS.STATE_R_KEY]) cache.clear(key)
    return false
  }
  commit.UPDATE_LOGIN(cached)
  const owner = keptUid()
  if (owner !== null && owner !== uid.value) {
    commit.SETUID(owner)
    commit.UPDATE_USERINFO({})
  }
  const user = parseJson<LoginReply['user']>(cache.get(KEYS.USER_INFO))
  if (user) commit.UPDATE_USERINFO(user)
  return true
}

/**
 * Another window may have logged in meanwhile: where this one shows the same user, or a guest, it goes on with that login.
 * True if there was a newer one.
 */
function joinLogin(): boolean {
  const before = token.value
  return (uid.value === null || ownsStorage()) && checkLogin() && token.value !== before
}

/** Before a page is shown. A tab asks for everything anew, so it shows whoever is here now; other pages stay their user's. */
export const heedLogin = ({ route }: { route: string }) => (isTab(route) ? checkLogin() : joinLogin())

/** Closing the pages that are open takes a moment, in which more expired replies may arrive. */
let isOpeningLogin = false
async function openLogin() {
  isOpeningLogin = true
  await relaunch(LOGIN_PAGE).finally(() => {
    isOpeningLogin = false
  })
}

/**
 * The one way to the login, for screens that need one and for the transport when a login has ended: remembers the page
 * on top and opens the carrier's one-key view, or the login page. While a login page is open it changes nothing, so that
 * late replies don't wipe what is being typed. After a logout nothing `returns` there: the next login begins at home.
 */
export function toLogin(returns = true): void {
  const page = topPage.value
  if (isOpeningLogin || pageStack().some(({ route }) => LOGIN_PAGES.includes(route))) return
  if (returns && joinLogin()) return
  if (page && returns && ownsStorage()) cache.set(KEYS.BACK_URL, pageUrl(page.route, page.query))
  logOut()
  if (!openOneKeyLogin()) void openLogin()
}

/** For a step that needs a real-name check; `message` is the server's. */
export async function askRealName(message: string): Promise<void> {
  if (await modal({ title: message, confirmText: '前往' })) void openPage('pages/users/user_verified/verified_face')
}

/** For a step that needs a login: true when there is one, else the login opens. */
export function requireLogin(): boolean {
  if (!isLogin.value) toLogin()
  return isLogin.value
}

/**
 * After a login: back to the page that needed it, with its query, else to the home tab. Who has closed the login before
 * the reply came stays where he is.
 */
export async function leaveLogin(): Promise<void> {
  const remembered = cache.get(KEYS.BACK_URL) ?? ''
  cache.clear(KEYS.BACK_URL)
  const pages = pageStack()
  const login = pages.findIndex((page) => LOGIN_PAGES.includes(page.route))
  if (login < 0) return
  const above = pages.length - 1 - login // such as the agreements
  if (above) await back(above)
  const { route, query } = parsePageUrl(remembered)
  if (!isRoute(route) || LOGIN_PAGES.includes(route)) await relaunch(HOME)
  else if (isTab(route)) await relaunch(route, query)
  else await redirectPage(route, query)
}

/** Ends the login page: `leaveLogin` leads on from there. */
export async function finishLogin(reply: LoginReply): Promise<void> {
  keepLogin(reply)
  await leaveLogin()
}

/** What the app has noted about this user's visits, so that nothing of it greets the next one. */
const VISIT_NOTES = [
  ...VISITS,
  'isGuide',
  'isOpenXS',
  'isGuideEnd',
  'isCheckAgree',
  'showAllPopTime',
  'isShowVipGiftProcess',
  'xsqy_diff_amount',
  'storageKeyAll',
]

/** The user has left: by a logout, or for good. */
export function endLogin(): void {
  erpLogout()
  staticLogout()
  if (ownsStorage()) for (const note of VISIT_NOTES) cache.clear(note)
  logOut()
}

function logOut() {
  if (uid.value !== null && ownsStorage()) belongings.putAside(uid.value)
  forgetTyped()
  commit.LOGOUT()
}

/** What the server tells one user is not for the next: an answer that comes after a logout counts as a failure. */
export async function forAsker<T>(answer: Promise<T>): Promise<T> {
  const asker = uid.value
  const reply = await answer
  if (uid.value !== asker) throw new Error('The one who asked has left')
  return reply
}

/** Loads the user record anew and gives it to all screens. */
export async function refreshUser() {
  const { data: user } = await forAsker(getUserInfo())
  commit.UPDATE_USERINFO(user)
  return user
}

/** For a change that the server has just accepted, so that no screen waits for the new record. */
export function patchUser(change: Partial<UserInfo>): void {
  if (userInfo.value.uid) commit.UPDATE_USERINFO({ ...userInfo.value, ...change })
}
