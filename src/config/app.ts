import { appInfo } from '../platform/device'
import { callPlugin, ownPlugin, platform } from '../platform/native'
import { getStorage, setStorage } from '../platform/storage'
import { generateRandomString } from '../utils/text'

/** Settings of the build. What isn't set is the app's own origin, where the local server answers. */
const env = import.meta.env
const own = typeof location === 'undefined' ? '' : location.origin

const debugServer = Boolean(
  callPlugin<{ is_debug_server?: unknown }>(ownPlugin('BasicFunctionModule'), 'getServerConfig')?.is_debug_server,
)
const choose = (production?: string, test?: string, usual = own) => (debugServer ? test : production) || usual

export const ISDEBUG = debugServer ? 1 : 0
export const HTTP_REQUEST_URL = choose(env.VITE_SERVER, env.VITE_TEST_SERVER)
/** Where live video and group chat find their sockets. */
export const SOCKET_URL = HTTP_REQUEST_URL.replace(/^http/, 'ws')
export const LEGACY_URL = env.VITE_LEGACY_SERVER || own
/** Ends in "/". */
export const GAME_URL = choose(env.VITE_GAME, env.VITE_TEST_GAME, `${own}/outside/games/`)
export const MINI_PROGRAM_TYPE = debugServer ? 2 : 0
/** Links to the operator's share site carry the app's links behind "/?url=". */
export const SHARE_HOST = env.VITE_SHARE_HOST || own
/** Hosts that links from outside the app may lead to, and whose pages may send messages to it. */
export const TRUSTED_HOSTS: string[] = (env.VITE_TRUSTED_HOSTS || '').split(',').filter(Boolean)
/** Events go to the test log server while the app talks to a test server. */
export const IS_TEST_SERVER = HTTP_REQUEST_URL.includes('test')
export const LOG_URL = (IS_TEST_SERVER ? env.VITE_TEST_LOG : env.VITE_LOG) || own

/** The object storage takes photos at the first address and shows them below the second. */
export const PHOTO_STORAGE = env.VITE_PHOTO_STORAGE || '/uploads/'
export const PHOTO_HOST = env.VITE_PHOTO_HOST || '/uploads'
/** Sites of the merchants' web console: they alone are told who is logged in. */
export const CONSOLE_SITES: string[] = env.VITE_CONSOLE_SITES
  ? env.VITE_CONSOLE_SITES.split(',').filter((site: string) => site.startsWith('https://'))
  : [own]
/** The partner whose live talk has a ball of its own; without one it never shows. */
export const PARTNER_URL = env.VITE_PARTNER || ''

/** For users who can't or don't want to write to customer service: its phone, and its code to scan with WeChat. */
export const SERVICE_PHONE: string = env.VITE_SERVICE_PHONE || '400-000-0000'
export const SERVICE_CODE: string = env.VITE_SERVICE_CODE || '/img/code/售后专员.svg'

export const PRODUCT_NAME = 'Lumivex'
export const TEMPLATE_TYPE = '0'
export const CHANNEL: string = platform() === 'ios' ? 'AppStore' : appInfo().channel
export const TOKENNAME = 'X-Token'
export const VERSION: { version: number | string } = { version: 264 }

const DEVICE_ID = 'AIID_DID'
/** Goes out with each request; what `deviceInfo()` calls the device's id is another one. */
const installId = getStorage<string>(DEVICE_ID) || generateRandomString(32)
setStorage(DEVICE_ID, installId)

export const PACK_CONFIG = {
  uni_appid: env.VITE_APP_ID || '__UNI__LUMIVEX',
  httpImage: env.VITE_ASSETS || `${own}/img/`,
  resourcePrefix: `${env.VITE_FILES || own}/media/`,
  ImagePrefix: `${env.VITE_FILES || ''}/static/images/`,
  textPrefix: `${env.VITE_FILES || ''}/static/txt/`,
  vestPackageName: 'newMaterial',
  service_domain: env.VITE_SERVICE || '',
  minipro_initid: env.VITE_MINIPRO_INITID || '',
  manghe_rule_id: 150,
  logout_rule_id: 1564,
  user_rule_id: 159,
  privacy_rule_id: 160,
  user_privacy_rule_id: 156,
  user_rule_url: env.VITE_USER_RULES || '',
  privacy_rule_url: env.VITE_PRIVACY_RULES || '',
  service_rule_id: 19,
}

/** The headers that name device and build, with the token while there is one: a new record for each request. */
export const requestHeaders = (token: string | null): Record<string, string> => ({
  'content-type': 'application/json',
  'X-Platform': platform(),
  'X-uniapp-id': PACK_CONFIG.uni_appid,
  'X-channel': CHANNEL,
  'X-device-id': installId,
  'X-Version': String(VERSION.version),
  ...(token && { [TOKENNAME]: `Bearer ${token}` }),
})
