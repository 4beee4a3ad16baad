import { callPlugin, plugin } from './native'

const login = <T>(method: string, ...args: unknown[]) => callPlugin<T>(plugin('login'), method, ...args)

/** Ids of the ways to log in that the phone offers: "weixin", "apple", "carrier". A browser has none. */
export const loginProviders = (): string[] => login<string[]>('providers') ?? []

/** The code for the server to ask WeChat with; empty when the user refuses. */
export const wechatCode = async (): Promise<string> => (await login<Promise<string>>('wechatCode')) ?? ''

export interface AppleUser {
  openId: string
  identityToken: string
}

export async function appleUser(): Promise<AppleUser> {
  const user = await login<Promise<AppleUser>>('appleUser')
  if (!user) throw new Error('No login with Apple')
  return user
}

export interface CarrierUser {
  openid: string
  access_token: string
}

/** The carrier knows the number of the phone's card and confirms it in a view of its own. */
export const carrierLogin = {
  /** True when the view can open. */
  async prepare(): Promise<boolean> {
    return loginProviders().includes('carrier') && (await login<Promise<boolean>>('prepareCarrier')) === true
  },
  /** Fails when the user leaves the view. */
  async login(style: Record<string, unknown>): Promise<CarrierUser> {
    const user = await login<Promise<CarrierUser>>('carrierUser', style)
    if (!user) throw new Error('No login with the carrier')
    return user
  },
  close: (): void => void login('closeCarrier'),
}
