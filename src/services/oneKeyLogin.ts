import { carrierLogin } from '@/platform/oauth'
import { isLogin } from '@/store/app'
import { hasUniOnceLogin, isUpdating } from './deviceBridge'
import { isOnceLogin } from './onceLogin'

/** The carrier's one-key login: opens by itself once in a run, when the phone can do it. Few can, and load its view. */
let openView: (() => Promise<void>) | undefined
let shown = false

/** Asks the carrier early, so that the view can open at once when somebody must log in. */
export async function prepareOneKeyLogin(): Promise<boolean> {
  if (openView) return true
  if (!hasUniOnceLogin() || isOnceLogin()) return false
  if (!(await carrierLogin.prepare().catch(() => false))) return false
  openView = (await import('./carrierView').catch(() => undefined))?.openCarrierView
  return openView !== undefined
}

/** Opens the view if it may and can; false means that the login page has to open. */
export function openOneKeyLogin(): boolean {
  if (isUpdating() || shown) return false
  if (!openView) {
    void prepareOneKeyLogin().then((can) => can && !shown && !isLogin.value && open())
    return false
  }
  open()
  return true
}

function open() {
  shown = true
  void openView?.()
}
