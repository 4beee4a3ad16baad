/*
 * Puts a login check, a sold-out check and a purchase limit around `useDrawPurchase`. The page
 * hands in its sale and its way to reload; `press` is the entry point, and the computed limit goes
 * into every offer that the purchase gets.
 */
import { computed, type MaybeRefOrGetter, type Ref } from 'vue'
import type { Amount, Id, Switch } from '@/api/endpoint'
import type { Offer, Purchase } from '@/components/draws/kinds'
import { useDrawPurchase } from '@/components/draws/useDrawPurchase'
import { toast } from '@/platform/dialogs'
import { requireLogin } from '@/services/session'
import { isOn } from '@/utils/values'

interface Sale {
  surplus_num?: Amount
  is_limit?: Switch
  surplus_limit_count?: Amount
}

/** Buying tickets that others buy too: whenever none can be had, the page asks anew what is left. */
export function useTickets(
  kind: Purchase['kind'],
  page: {
    id: MaybeRefOrGetter<Id>
    sale: Ref<Sale>
    isLoaded: Ref<boolean>
    reload: () => Promise<unknown>
    soldOut: string
  },
  offer: () => Offer | undefined,
) {
  /** So many can be bought at once. */
  const most = computed(() => {
    const { surplus_num, is_limit, surplus_limit_count } = page.sale.value
    const left = Number(surplus_num) || 0
    // With 8 left and 3 still allowed to this user the result is 3; without a limit it is 8.
    return isOn(is_limit) ? Math.min(left, Number(surplus_limit_count)) : left
  })
  const { buy, purchase, isOpen, isBuying, waiting } = useDrawPurchase(kind, page.id, () => {
    const offered = page.isLoaded.value ? offer() : undefined
    return offered && { ...offered, most: most.value }
  })

  async function press() {
    if (!requireLogin()) return
    // Before the page has loaded, a missing count says nothing about the stock, so it isn't taken
    // for sold out.
    if (page.isLoaded.value && !Number(page.sale.value.surplus_num)) {
      void toast(page.soldOut)
      return void page.reload()
    }
    await buy()
    if (!isOpen.value) void page.reload()
  }
  return { press, purchase, isOpen, isBuying, waiting, most }
}
