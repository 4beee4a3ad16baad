import { shallowRef } from 'vue'
import { getFullPlatformPops, type PlatformPopup } from '@/api/app'
import { clickScheme, webAddress } from '@/services/links'
import { globalData } from '@/store/global'
import { isOn } from '@/utils/values'

/** The operator's popup over the whole app, or nothing. */
export const platformPopup = shallowRef<PlatformPopup>()

export async function loadPlatformPopup(): Promise<void> {
  const reply = await getFullPlatformPops().catch(() => undefined)
  if (!reply?.data) return
  const popup = reply.data
  globalData.fullPlatformPopsData = isOn(popup.allow_close) ? null : popup
  exportShowPop(popup)
}

export function exportShowPop(popup: PlatformPopup | null | undefined): void {
  if (popup && isOn(popup.enable_status)) platformPopup.value = popup
}

export function closePlatformPopup(): void {
  platformPopup.value = undefined
}

/** One that can't be closed goes while a web page is read, and comes back when that page is left. */
export function followPlatformPopup({ url, allow_close }: PlatformPopup): void {
  if (!url) return
  void clickScheme(url)
  const leadsOut = webAddress(url) !== undefined
  setTimeout(() => (isOn(allow_close) || leadsOut) && closePlatformPopup(), 100)
  if (!isOn(allow_close) && leadsOut) globalData.needShowFullPop = true
}
