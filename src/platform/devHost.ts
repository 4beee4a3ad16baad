import type { Host, Platform, Plugin } from './native'
import { getStorage, setStorage } from './storage'

/**
 * Makes a browser look like more of a phone, in development and test builds only. The start address sets the switches,
 * and they stay until they are set anew; an empty value ends one.
 *
 *     ?platform=ios        the branches for iOS
 *     ?wechat_user=NAME    WeChat is installed, and NAME is logged in there
 *     ?apple_user=NAME     the same for Apple's login
 *     ?scan=TEXT           what the code scanner reads
 *     ?face=CODE           how the check of a face ends; 1000, a success, without it
 *
 * What went out to WeChat is kept in the storage under `dev:sent`, the latest last.
 */
const SWITCHES = ['platform', 'wechat_user', 'apple_user', 'scan', 'face'] as const
const SENT = 'dev:sent'

let isSet = false

function switches(): Partial<Record<(typeof SWITCHES)[number], string>> {
  const address = new URLSearchParams(isSet ? '' : location.search)
  isSet = true
  for (const name of SWITCHES) if (address.has(name)) setStorage(`dev:${name}`, address.get(name))
  return Object.fromEntries(SWITCHES.map((name) => [name, getStorage<string>(`dev:${name}`)]))
}

export function devHost(): Host {
  const { platform, wechat_user, apple_user, scan, face } = switches()
  const plugins: Record<string, Plugin> = {
    'AP-FaceDetectModule': {
      getMetaInfo: () => '{}',
      verify: (_: unknown, done: (result: { code: number }) => void) => done({ code: Number(face || 1000) }),
    },
  }
  if (wechat_user) plugins.share = wechat
  if (scan) plugins.scanner = { scan: async () => ({ scanType: 'QR_CODE', result: String(scan) }) }
  if (wechat_user || apple_user) {
    plugins.login = {
      providers: () => [wechat_user && 'weixin', apple_user && 'apple'].filter(Boolean),
      wechatCode: async () => wechat_user,
      appleUser: async () => ({ openId: apple_user, identityToken: `token of ${apple_user}` }),
    }
  }
  return { ...(platform && { platform: platform as Platform }), plugins }
}

const record = async (sent: unknown) => setStorage(SENT, [...(getStorage<unknown[]>(SENT) ?? []), sent])
const wechat: Plugin = {
  services: () => ['weixin'],
  isInstalled: ({ android }: { android: string }) => android === 'com.tencent.mm',
  shareWebPage: record,
  launchMiniProgram: record,
  shareMiniProgram: record,
}
