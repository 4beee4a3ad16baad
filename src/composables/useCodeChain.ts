import { ref, shallowRef, watch } from 'vue'
import type { ProductCard } from '@/api/shared'
import type { Found } from '@/components/CodePopups.vue'
import { onEvent } from '@/platform/events'
import { onShow, topPage, usePage } from '@/platform/pages'
import { productOfPassphrase, takeClipboardCode } from '@/services/clipboardCodes'
import { globalData } from '@/store/global'
import { type ChainSettings, popupChain } from './popupChain'
import { useLater } from './useLater'

const CLIPBOARD_PAUSE = 200

/**
 * The popup chain of a tab, among whose slots are those for what the clipboard holds: `CodePopups` shows that. A code waits
 * until the tab is `ready` for it.
 */
export function useCodeChain({ ready, ...settings }: Omit<ChainSettings, 'open'> & { ready?: Promise<unknown> }) {
  const page = usePage()
  const found = shallowRef<Found>()
  const offers = ref(false)
  const chain = popupChain({
    ...settings,
    open(slot, entry) {
      if (slot === 'passphrase') {
        chain.take(slot)
        found.value = { code: slot, product: entry as ProductCard }
      } else found.value = { code: slot as 'coupon', text: entry as string }
      offers.value = true
    },
  })

  async function readCodes() {
    await ready
    const taken = await takeClipboardCode()
    if (!taken) return
    const { code, text } = taken
    if (code !== 'passphrase') {
      if (found.value?.code === code) found.value = { code, text } // the newer one of a kind is what is being offered
      return chain.enqueue(code, text)
    }
    if (chain.isWaiting(code)) return
    const product = await productOfPassphrase(text)
    if (product) chain.enqueue(code, product)
  }
  // A passphrase is known by its marker, which may come later than the page.
  watch(() => globalData.JTFXKLM, readCodes)
  onShow(readCodes) // a code may have been copied in a talk of the app
  const later = useLater()
  onEvent('applicationDidBecomeActive', () => later(CLIPBOARD_PAUSE, () => topPage.value === page && readCodes()))

  /** A popup has opened, or is done. */
  const report = (is_show_pop: boolean) => chain.setNextPop({ cur_popup: chain.current(), is_show_pop })
  return { chain, found, offers, report }
}
