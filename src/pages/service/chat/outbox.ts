import { effectScope, type Ref, ref, watch } from 'vue'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

/** What the user has said, until the server has it. */
export interface Unsent {
  key: string
  msn_type: number
  msn: string
  failed: boolean
  /** A picture that isn't uploaded yet; `msn` shows it meanwhile. */
  file?: Blob
  /** The server doesn't want it. */
  refused?: boolean
}

const boxes = new Map<string, Ref<Unsent[]>>()

/** What waits in a conversation: it outlives the page, and all but pictures on their way up a restart too. */
export function outbox(room: string): Ref<Unsent[]> {
  const place = `chat_unsent:${room}`
  const known = boxes.get(room)
  if (known) {
    known.value = known.value.filter(({ refused }) => !refused)
    return known
  }
  const box = ref(getStorage<Unsent[]>(place) ?? [])
  boxes.set(room, box)
  const keep = () => {
    const kept = box.value.filter(({ file, refused }) => !file && !refused)
    if (kept.length) setStorage(place, kept)
    else removeStorage(place)
  }
  effectScope(true).run(() => watch(box, keep, { deep: true, flush: 'sync' }))
  return box
}
