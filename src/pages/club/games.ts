import { GAME_URL, HTTP_REQUEST_URL, requestHeaders } from '@/config/app'
import { token } from '@/store/app'

/** The folders of the web games at their host. */
export type Game = 'BasketballDevelop' | 'BasketballManager'

const host = new URL(GAME_URL, location.href)
/** On the app's own site a game must not read the app's storage. */
export const isOwnSite = host.origin === location.origin
export const gameSite = host.origin

/** The game host alone is told who plays, and never over an open line. */
const mayKnow = isOwnSite || host.protocol === 'https:'
const TOLD = ['X-uniapp-id', 'X-Version', 'X-device-id', 'X-channel']

/** Games read their query as it stands: only what would end a value is encoded. */
const inQuery = (value = '') => value.replace(/[&#%+\s]/g, encodeURIComponent)

export function gameAddress(game: Game): string {
  const headers = requestHeaders(null)
  const fields = [
    ...(game === 'BasketballManager' ? [['api-host', HTTP_REQUEST_URL]] : []),
    ['X-Platform', headers['X-Platform']],
    ['token', (mayKnow && token.value) || ''],
    ...TOLD.map((name) => [name, headers[name]]),
  ]
  return `${host.href}${game}/web-mobile/index.html?${fields.map(([name, value]) => `${name}=${inQuery(value)}`).join('&')}`
}

/** What a game tells: that it is ready, or what its player wants. */
export function actionOf(message: unknown): string | undefined {
  const { type, data } = (message ?? {}) as { type?: string; data?: { name?: string; arg?: { fun?: string } } }
  return data?.name === 'postMessage' ? data.arg?.fun : type
}
