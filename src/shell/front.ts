import { useOnce } from '@/composables/useOnce'
import { PACK_CONFIG } from '@/config/app'
import { readClipboard, writeClipboard } from '@/platform/clipboard'
import { clearLaunchArguments, launchArguments, launcher } from '@/platform/device'
import { modal } from '@/platform/dialogs'
import { emitEvent } from '@/platform/events'
import { networkType, online, onNetworkChange } from '@/platform/network'
import { pictureCache } from '@/platform/pictureCache'
import { getStorage, setStorage } from '@/platform/storage'
import { refreshConfiguration } from '@/services/configuration'
import { clickScheme, isSharedLink, LONGEST, sharedTarget } from '@/services/links'

const LINK_PAUSE = 200
const HANDLED = 'plus_arguments'
const PURGED = 'clearTime'
const OWN_SCHEME = /rurezedazuz:\/\/a\.b\.c|app:\/\/[^/]+\/open/

/** Each time the app comes to the front, the first time right after its launch. */
export function cameToFront(): void {
  emitEvent('applicationDidBecomeActive')
  setTimeout(() => void followLink(), LINK_PAUSE)
  void warnOffline()
  refreshConfiguration()
    .then(({ clear_mall_pic }) => purgePictures(clear_mall_pic ?? ''))
    .catch(() => {}) // the next time asks again
}

export const wentToBack = clearLaunchArguments

/** Launch arguments come first, then a link that waits in the clipboard; each is followed once. */
async function followLink(): Promise<void> {
  const given = launchArguments()
  const fresh = given.length <= LONGEST && given !== getStorage(HANDLED) ? given : ''
  if (fresh) setStorage(HANDLED, fresh)
  const copied = await readClipboard()
  const text = isSharedLink(fresh) ? fresh : copied
  const follow = isSharedLink(text) && sharedTarget(text)
  if (!follow) return
  if (copied.includes(text)) await writeClipboard(' ').catch(() => {}) // or the next return to the front would follow it again
  void follow()
}

/** The app was started by an address of its own scheme, which names a page. */
export function followLaunchRoute(): void {
  const [, route] = launchArguments().split(OWN_SCHEME)
  if (!route || launcher() !== 'scheme') return
  clearLaunchArguments()
  void clickScheme(route, 'outside')
}

const { run: warnOffline } = useOnce(async () => {
  if (networkType() !== 'none') return
  await modal({ content: '当前无网络,请检查网络设置', showCancel: false, until: online() })
})
onNetworkChange(() => void warnOffline())

/** Once a day: pictures that the operator has replaced leave the phone's own cache. */
function purgePictures(names: string): void {
  const now = new Date()
  const day = `${now.getFullYear()}${now.getMonth()}${now.getDate()}`
  if (!names || getStorage<string>(PURGED) === day) return
  if (names === 'all') pictureCache.clear()
  else {
    for (const name of names.split(',')) {
      pictureCache.remove(`${PACK_CONFIG.httpImage}${PACK_CONFIG.vestPackageName}/${name}`)
    }
  }
  setStorage(PURGED, day)
}
