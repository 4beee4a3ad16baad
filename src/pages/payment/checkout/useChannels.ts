/*
 * Loads the ways to pay, narrows them to the kind of order and writes the preselected one into the
 * ref that the caller owns.
 */
import { computed, type Ref, shallowRef } from 'vue'
import { getconfigPayChannel } from '@/api/checkout'
import type { PayChannel } from '@/api/shared'
import { usualChannel } from '@/components/checkout/channels'

const PICKUP = 'storeItem'
const BALANCE = 'balance'

/** The ways to pay. At each showing one is chosen anew. */
export function useChannels(chosen: Ref<string>, isPickup: boolean, takesBalance: boolean) {
  const named = shallowRef<PayChannel[]>([])
  // A pickup leaves only the storeItem row; other orders get the rest, less the balance where it
  // isn't taken.
  const rows = computed(() =>
    named.value.filter(({ value }) => (value === PICKUP) === isPickup && (takesBalance || value !== BALANCE)),
  )

  async function load() {
    const reply = await getconfigPayChannel().catch(() => undefined)
    // A failed request keeps both the former rows and the buyer's choice.
    if (!reply) return
    named.value = reply.data
    chosen.value = usualChannel(rows.value)?.value ?? (isPickup ? PICKUP : '')
  }
  return { rows, load }
}
