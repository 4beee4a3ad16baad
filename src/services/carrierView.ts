/*
 * Logs a user in by the phone's own number, with the login page to fall back on. `openCarrierView`
 * sets a timer for that page, waits for the `openid` and `access_token` of the carrier's view and
 * passes them to `logIn`, which sends them to the server and gives the reply to
 * `enterByOwnNumber`. A failure at either stage closes the view and leads to the login page.
 */
import { phoneLogin } from '@/api/account'
import { PACK_CONFIG, PRODUCT_NAME } from '@/config/app'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { appInfo } from '@/platform/device'
import { modal } from '@/platform/dialogs'
import { carrierLogin } from '@/platform/oauth'
import { relaunch, topPage } from '@/platform/pages'
import { failureText } from '@/utils/values'
import { enterByOwnNumber, LOGIN_PAGE } from './login'

/** The look of the carrier's view, which shows the phone's own number. */
const STYLE = {
  fullScreen: true,
  backgroundColor: '#ffffff',
  icon: { path: 'static/images/login/new-logo.png' },
  phoneNum: { color: '#202020' },
  slogan: { color: '#BBBBBB' },
  authButton: {
    title: '本机号码一键登录',
    normalColor: '#17E1D1',
    highlightColor: '#17E1D1',
    disabledColor: '#CDCDCD',
    textColor: '#ffffff',
    borderRadius: '24px',
  },
  otherLoginButton: {
    visible: true,
    title: '其他登录方式',
    normalColor: '#CDCDCD',
    highlightColor: '#CDCDCD',
    textColor: '#ffffff',
    borderColor: '',
    borderRadius: '24px',
  },
  privacyTerms: {
    defaultCheckBoxState: false,
    checkBoxSize: 24,
    textColor: '#999999',
    termsColor: '#3434FF',
    prefix: `阅读并同意${PRODUCT_NAME}`,
    privacyItems: [
      { title: '《用户协议》', url: PACK_CONFIG.user_rule_url },
      { title: '《隐私政策》', url: PACK_CONFIG.privacy_rule_url },
    ],
    suffix: '未注册的手机号登录后自动注册',
  },
}

const PAGE_PAUSE = 500 // then the login page lies beneath the carrier's view
/** One that is open already keeps what was typed into it. */
const showLoginPage = () => void (topPage.value?.route !== LOGIN_PAGE && relaunch(LOGIN_PAGE))

/** Opens the carrier's view, and logs in with what it gives. */
export async function openCarrierView() {
  const beneath = setTimeout(showLoginPage, PAGE_PAUSE)
  try {
    const { openid, access_token } = await carrierLogin.login(STYLE)
    // An answer after 200 ms cancels the page, which would otherwise relaunch the app during the
    // login; after 700 ms it has been shown already and this does nothing.
    clearTimeout(beneath)
    await logIn(openid, access_token)
  } catch {
    // The timer keeps running: a view that fails after 100 ms still brings the login page at 500
    // ms.
    carrierLogin.close()
  }
}

async function logIn(openid: string, access_token: string) {
  const spread = cache.get(KEYS.SPREAD) ?? ''
  try {
    const { data } = await phoneLogin({ openid, access_token, spread, uni_appid: appInfo().appId })
    carrierLogin.close()
    await enterByOwnNumber(data)
  } catch (error) {
    // A failure of `enterByOwnNumber` ends here too, after the view was closed once.
    carrierLogin.close()
    // The timer was cleared before `logIn`, so the page has to be opened here.
    showLoginPage()
    void modal({ title: '失败', content: failureText(error), confirmColor: '#5E9BFF', showCancel: false })
  }
}
