/*
 * Asks the server for a release, compares it with the installed version and turns a newer one into
 * an offer. On iOS the offer goes to a native alert; elsewhere it lands in `updateOffer`, from
 * which the dialog reads it. The launch raises the updating flag before the first request; a
 * failed request or an installed version that is up to date lowers it again. `reloadFor` and
 * `offer` share one stored version, which keeps a reload that brought nothing new from being
 * offered again.
 */
import { shallowRef } from 'vue'
import { compare } from '@/api/app'
import type { Switch } from '@/api/endpoint'
import { HTTP_REQUEST_URL, requestHeaders } from '@/config/app'
import { startAnew } from '@/platform/build'
import { isInstalled } from '@/platform/device'
import { http } from '@/platform/http'
import { platform } from '@/platform/native'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { aVerAlertView, getAgentId, getIOSBundleShortVersionString, setUpdating } from '@/services/deviceBridge'
import { globalData } from '@/store/global'
import { isOn, sameId } from '@/utils/values'

export interface UpdateOffer {
  version: string
  versionName: string
  versionInfo: string
  updateType: 'forcibly' | 'solicit' | 'silent' | 'hot'
  downloadUrl: string
  apk_volume?: number | string
  can_close: boolean
  /** A reload brings what is new. */
  byReload: boolean
}

/** The version for which the app was loaded anew. */
const RELOADED = 'update_reloaded'

/** What the update dialog shows, or nothing. */
export const updateOffer = shallowRef<UpdateOffer>()

type Release = Partial<
  Record<
    | 'version_app_code'
    | 'ios_version_code'
    | 'ios_update_content'
    | 'version_ios_down_url'
    | 'agent_apk_url'
    | 'version_android_down_url'
    | 'android_update_content'
    | 'apk_volume'
    | 'android_hot_type'
    | 'versioin_down_asset_url',
    string
  >
> &
  Partial<Record<'is_show_ver' | 'ios_force_update' | 'android_force_update' | 'android_is_hot_update', Switch>>

/** Asks whether there is a newer version. While it asks, and once it has offered one, no login view opens over it. */
export async function requestUpdate({ version, name }: { version: string; name: string }): Promise<void> {
  const { 'X-Version': _, ...headers } = requestHeaders(null)
  const data = { version, name, agent_id: getAgentId() }
  const answer = await http({ method: 'GET', url: `${HTTP_REQUEST_URL}/update`, headers, data }).catch(() => undefined)
  // Even an error status counts as an answer. Only a request that got none leaves this unset, and
  // then the launch's network listener asks again once there is a connection.
  if (answer) globalData.requestedUpdate = true
  const reply = answer?.body as { status?: number; data?: Release } | undefined
  if (answer?.status !== 200 || reply?.status !== 200 || !reply.data) return setUpdating(false)

  const release = reply.data
  const age = compareWith(release, version)
  // The flag stays raised here, so no login view covers the offer.
  if (age < 0) return isOn(release.is_show_ver) ? offer(release) : undefined
  if (age === 0) globalData.is_check_version = true
  setUpdating(false)
}

/**
 * Below zero means that the installed version is older, zero that both are the same. On Android,
 * installed "105" against "107" gives the sign of -2, so -1, and an offer may follow. A missing or
 * empty text counts as 100 there.
 */
function compareWith(release: Release, installed: string): number {
  if (platform() === 'ios') return compare(getIOSBundleShortVersionString(), release.ios_version_code ?? '')
  const number = (text?: string) => Number.parseFloat(text || '100')
  return Math.sign(number(installed) - number(release.version_app_code))
}

function offer(release: Release): void {
  removeStorage('hot_is_relogin')
  if (platform() === 'ios') {
    aVerAlertView({
      title: '更新提示',
      content: release.ios_update_content ?? '',
      updateUrl: release.version_ios_down_url ?? '',
      hasCancel: !isOn(release.ios_force_update),
    })
    return
  }
  const isForced = isOn(release.android_force_update)
  // Force wins over hot: with both switches on, the release is a forced one and its package
  // address is used, not the asset address.
  const isHot = !isForced && isOn(release.android_is_hot_update)
  const downloadUrl = isHot
    ? release.versioin_down_asset_url
    : release.agent_apk_url || release.version_android_down_url
  // Without an installed app there is no package to replace, so even a forced release comes by a
  // reload.
  const byReload = isHot || !isInstalled()
  // After a reload for "107" that still reports "105" as installed, the server names "107" again;
  // the match with the stored version ends it here.
  const isVain = byReload && sameId(getStorage(RELOADED), release.version_app_code)
  if (isVain) setUpdating(false)
  if (isVain || !downloadUrl) return
  // Only "solicit" can be closed. A hot release of the type "quiet" becomes "silent", any other
  // hot one "hot".
  updateOffer.value = {
    version: release.version_app_code ?? '',
    versionName: `v${Number.parseFloat(release.version_app_code || '100')}`,
    versionInfo: release.android_update_content || 'App稳定性改进，建议您尽快更新',
    updateType: isForced ? 'forcibly' : isHot ? (release.android_hot_type === 'quiet' ? 'silent' : 'hot') : 'solicit',
    downloadUrl,
    apk_volume: release.apk_volume,
    can_close: !isHot && !isForced,
    byReload,
  }
}

/** When the server has no newer build yet, the same version isn't offered again. */
export async function reloadFor({ version }: UpdateOffer): Promise<void> {
  // Noted only when the new start succeeds, so a failed one doesn't block the next offer.
  if (await startAnew()) setStorage(RELOADED, version)
}
