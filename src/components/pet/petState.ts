import { ref, shallowRef } from 'vue'
import { getUserBlessPet, type Pet } from '@/api/draws'
import type { Point } from '@/composables/useDrag'
import { onEvent } from '@/platform/events'
import { getStorage, setStorage } from '@/platform/storage'
import { checkLogin } from '@/services/session'
import { token } from '@/store/app'
import { newestOnly } from '@/utils/newest'

/** The pet and the place of all bubbles: one request serves them all, and where one is dropped, all are. */
const PLACE = 'petPositionData'

const kept = getStorage<Partial<Point>>(PLACE)
export const place = ref<Point>({ x: Number(kept?.x ?? 330) || 0, y: Number(kept?.y ?? 580) || 0 })
export const pet = shallowRef<Partial<Pet>>({})

/** Whose pet is known, and until when it stays. */
let owner: string | null = null
let until = 0
const begin = newestOnly()

/** Another phone may have called a new pet meanwhile, and so may a request whose reply was lost. */
const FRESH = 60_000

/** Asks after a login, when the pet's time is over, and when nobody has asked for a while. */
export async function lookForPet(): Promise<void> {
  if (!checkLogin()) {
    owner = null
    pet.value = {}
  } else if (owner !== token.value || Date.now() > until) await ask()
}

async function ask() {
  const isNewest = begin()
  const asking = token.value
  if (owner !== asking) pet.value = {}
  owner = asking
  until = Number.POSITIVE_INFINITY
  const reply = await getUserBlessPet().catch(() => undefined)
  if (!isNewest()) return
  if (!reply)
    owner = null // the next bubble asks again
  else {
    pet.value = reply.data ?? {}
    const left = Number(pet.value.surplus_time) * 1000
    until = Date.now() + (left > 0 ? Math.min(left, FRESH) : FRESH)
  }
}

onEvent<{ isRefresh?: boolean; position?: Point }>('petSonPageData', ({ isRefresh, position }) => {
  if (isRefresh && checkLogin()) void ask()
  if (!position) return
  setStorage(PLACE, position)
  place.value = position
})
