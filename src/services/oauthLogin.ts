import { appleLogin, type LoginReply, wechatLogin } from '@/api/account'
import { toast, whileLoading } from '@/platform/dialogs'
import { appleUser, loginProviders, wechatCode } from '@/platform/oauth'
import { openPage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { NSLog } from './deviceBridge'

const BIND_PAGE = 'pages/users/login/bind_phone'
const NEEDS_PHONE = 470
const FAILED = '登录失败'
const WAIT = '请稍等'

/** Apple's proof of who the user is: it waits here for the phone-binding page and never stands in an address. */
let identityToken = ''

/** WeChat's login; resolves with the reply when it has logged in, and opens the phone-binding page when it needs one. */
export async function logInByWechat(): Promise<LoginReply | undefined> {
  const providers = loginProviders()
  NSLog('providers', providers)
  if (!providers.includes('weixin')) return
  try {
    const code = await wechatCode()
    if (!code) throw new Error('refused')
    const { status, message, data } = await whileLoading(() => wechatLogin({ code }), WAIT)
    if (status === 200) return data
    if (status === NEEDS_PHONE) await openPage(BIND_PAGE, { type: 'wechat', code: data.unionid })
    else void toast(message ?? '')
  } catch {
    void toast(FAILED)
  }
}

/** The same with Apple. */
export async function logInByApple(): Promise<LoginReply | undefined> {
  const user = await appleUser().catch(() => void toast(FAILED))
  if (!user) return
  const client_user = user.openId
  try {
    const send = () => appleLogin({ client_user, identity_token: user.identityToken })
    const { status, message, data } = await whileLoading(send, WAIT)
    if (status === 200) return data
    if (status === NEEDS_PHONE) {
      identityToken = user.identityToken
      await openPage(BIND_PAGE, { type: 'apple', client_user })
    } else void toast(message ?? '')
  } catch (error) {
    tellFailure(error, '请求失败')
  }
}

export interface Binding {
  phone: string
  sms_code: string
}

/** The second half of such a login: the same request with a phone and its code. */
export const bindPhone = ({ type, client_user = '', code = '' }: Record<string, string>, binding: Binding) =>
  type === 'apple'
    ? appleLogin({ client_user, identity_token: identityToken, ...binding })
    : wechatLogin({ unionid: code, ...binding })
