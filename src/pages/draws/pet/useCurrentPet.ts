import { computed, shallowRef } from 'vue'
import { getUserBlessPet, type Pet } from '@/api/draws'
import { useCountdown } from '@/composables/useCountdown'
import { onHide, onShow } from '@/platform/pages'

const EMPTY = 2 // seconds that the place of a squad stays empty before the next one is asked for

/** The squad that is here, while it stays. */
export function useCurrentPet() {
  const known = shallowRef<Partial<Pet>>({})
  const { left, start, stop } = useCountdown(() => void load(), EMPTY)
  const pet = computed(() => {
    const { pet_name, surplus_time } = known.value
    return pet_name && (left.value > 0 || !Number(surplus_time)) ? known.value : undefined
  })

  async function load() {
    const reply = await getUserBlessPet().catch(() => undefined)
    if (!reply) return
    stop()
    known.value = reply.data ?? {}
    const seconds = Number(known.value.surplus_time)
    if (seconds > 0) start(seconds)
  }
  onShow(load)
  onHide(stop)
  return { pet, left }
}
