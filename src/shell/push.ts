/*
 * Clears the badge and, where push exists, polls until there is a client id, which it caches and
 * binds to a valid login, while taps are handled apart from that poll.
 */
import { pushBindCid } from '@/api/account'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { setBadge } from '@/platform/device'
import { onPushTap, pushClientId } from '@/platform/push'
import { openInBrowser } from '@/platform/webview'
import { hasPush } from '@/services/deviceBridge'
import { clickScheme } from '@/services/links'
import { checkLogin } from '@/services/session'

const POLL = 1000

/** Finds the phone's address for messages, and follows the messages that are tapped. */
export function addPush(): void {
  setBadge(0)
  if (!hasPush()) return
  const poll = setInterval(() => {
    const id = pushClientId()
    // No id yet, or the text "null", leaves the timer running, so the next second asks again.
    if (!id || id === 'null') return
    clearInterval(poll)
    cache.set(KEYS.CLIENT_ID, id)
    if (checkLogin()) void pushBindCid(id)?.catch(() => {})
  }, POLL)
  onPushTap(({ message_type, url }) => {
    if (!url) return
    if (message_type === 'intent') void clickScheme(url, 'outside')
    if (message_type === 'url') openInBrowser(url)
  })
}
