/*
 * Keeps the delivery address and the short list it is picked from. load fetches the list and
 * settles the address by the wanted id; choose replaces both, whether the page calls it or the
 * answer of the address page does. Picking and retrying call changed, but load alone doesn't, so
 * whoever calls load asks for the price himself.
 */
import { ref, shallowRef } from 'vue'
import { getAddressList } from '@/api/account'
import type { Id } from '@/api/endpoint'
import type { Address } from '@/api/shared'
import { onAnswer, openPage } from '@/platform/pages'
import { chosenAddress } from '@/services/addresses'
import { previewOf } from '@/services/preview'
import { isGiven, parseJson, sameId } from '@/utils/values'

const SHOWN = 5

/** Where the goods go: the address that the page was opened with, else the default one, until the buyer picks another. */
export function useAddress({ addressId, itemInfo }: Record<string, string>, changed: () => unknown) {
  const address = shallowRef<Address | undefined>(
    isGiven(addressId) ? (previewOf<Address>('address', addressId) ?? parseJson<Address>(itemInfo)) : undefined,
  )
  const rows = shallowRef<Address[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const choosing = ref(false)
  // The id that load looks for. It is kept apart from the address so that a reload finds the
  // buyer's pick again.
  let wanted: Id | undefined = isGiven(addressId) ? addressId : undefined

  async function load() {
    if (!rows.value.length) state.value = 'loading'
    try {
      const { data } = await getAddressList({ page: 1, limit: SHOWN })
      const list = data.list ?? []
      const known = list.find(({ address_id }) => sameId(address_id, wanted))
      // The wanted address may lie beyond the five rows asked for: it then takes the first row's
      // place, and the list grows no longer.
      const isElsewhere = !known && address.value && sameId(address.value.address_id, wanted)
      rows.value = isElsewhere ? [address.value!, ...list.slice(1)] : list
      // A found row replaces the former object, so edits made elsewhere show; an empty list leaves
      // no address.
      address.value = known ?? rows.value[0]
      state.value = 'ready'
    } catch {
      // Rows from an earlier load stay usable after a failure.
      state.value = rows.value.length ? 'ready' : 'failed'
    }
  }

  /** Where it goes changes what it costs. */
  async function retry() {
    await load()
    if (address.value) void changed()
  }

  function choose(chosen?: Address) {
    choosing.value = false
    wanted = chosen?.address_id
    address.value = chosen
    void changed()
  }
  onAnswer(chosenAddress, choose)

  function manage() {
    choosing.value = false
    void openPage('pages/users/user_address_list/index', { addressid: address.value?.address_id })
  }

  return { address, rows, state, choosing, load, retry, choose, manage }
}
