import { effectScope, type Ref, ref, watch } from 'vue'
import { DAY, personalNotes } from '@/services/personalNotes'
import { uid } from '@/store/app'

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
  /** A picture that the app held when it was closed: only the user can send it again. */
  isLost?: boolean
}

const notes = personalNotes<{ messages: Unsent[] }>('chat_unsent', 7 * DAY)
const boxes = new Map<string, Ref<Unsent[]>>()

/** What waits in a conversation: it outlives the page, and all but pictures on their way up a restart too. */
export function outbox(room: string): Ref<Unsent[]> {
  const owner = uid.value
  const known = boxes.get(`${owner} ${room}`)
  if (known) return known
  const box = ref(notes.find(room)?.messages ?? [])
  boxes.set(`${owner} ${room}`, box)
  function keep() {
    if (uid.value !== owner) return // it waits for his next login as it is
    const messages = box.value
      .filter(({ refused, isLost }) => !refused || isLost)
      .map(({ file, ...message }) => (file ? { ...message, msn: '', refused: true, isLost: true } : message))
    if (messages.length) notes.keep(room, { messages })
    else notes.drop(room)
  }
  effectScope(true).run(() => watch(box, keep, { deep: true, flush: 'sync' }))
  return box
}

/** The conversations in which something waits. */
export const waitingRooms = () =>
  notes
    .all()
    .filter(({ messages }) => messages.some(({ refused }) => !refused))
    .map(({ about }) => about)
