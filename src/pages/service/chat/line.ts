import { effectScope, type Ref, watch } from 'vue'
import type { ServiceMessage } from '@/api/service'
import { SOCKET_URL } from '@/config/app'
import { hasNoReply } from '@/platform/http'
import { compressPicture } from '@/platform/media'
import { openSocket } from '@/platform/socket'
import { uploadPicture } from '@/services/uploads'
import { token, uid } from '@/store/app'
import { outbox, type Unsent, waitingRooms } from './outbox'

type Heard =
  | { type: 'entered' }
  | { type: 'message'; message: ServiceMessage }
  | { type: 'sent'; key: string; message: ServiceMessage }
  | { type: 'refused'; key: string }

/** The page that shows the conversation. */
interface Reader {
  entered: () => unknown
  heard: (message: ServiceMessage) => unknown
  refused: () => unknown
}

const PATIENCE = 8000
/** The line to one conversation. It stays while its page is open, and after that until all that was said has arrived. */
interface Line {
  unsent: Ref<Unsent[]>
  /** Sends what waits. */
  send: () => Promise<void>
  /** Returns how to stop reading. */
  read: (by: Reader) => () => void
  close: () => void
}
const lines = new Map<string, Line>()
export const lineTo = (room: string): Line => lines.get(room) ?? effectScope(true).run(() => openLine(room))! // or it would end with the page that opens it

/** What was said without a network goes out wherever the user is by now. */
export const sendWaiting = () => waitingRooms().forEach(lineTo)

watch(uid, () => {
  for (const line of lines.values()) line.close()
})

function openLine(room: string): Line {
  const unsent = outbox(room)
  let reader: Reader | undefined
  /** The message that is on its way, and who waits for its answer. */
  let asked: { key: string; settle: (isAnswered: boolean) => void } | undefined

  const socket = openSocket<Heard>(`${SOCKET_URL}/ws/service/${room}`, {
    hello: () => ({ token: token.value }),
    heard(reply) {
      if (reply.type === 'entered') {
        reader?.entered()
        isFresh = true
        asked?.settle(false) // it was said on a connection that is gone
        return void send()
      }
      if (reply.type === 'refused') refuse(unsent.value.find(({ key }) => key === reply.key))
      else {
        if (reply.type === 'sent') unsent.value = unsent.value.filter(({ key }) => key !== reply.key)
        else if (reader) socket.send({ type: 'seen' })
        reader?.heard(reply.message)
      }
      if (reply.type !== 'message' && reply.key === asked?.key) asked.settle(true)
    },
    refused: () => (reader ? reader.refused() : close()),
  })
  function refuse(message?: Unsent) {
    if (message) Object.assign(message, { failed: true, refused: true })
  }

  /** Whether the server has answered. It knows each message by its key, so that a second sending does no harm. */
  async function deliver(message: Unsent): Promise<boolean> {
    const { key, msn_type, file } = message
    try {
      if (file) Object.assign(message, { msn: await uploadPicture(await compressPicture(file)), file: undefined })
    } catch (error) {
      if (hasNoReply(error)) return false
      refuse(message)
      return true
    }
    const isAnswered = new Promise<boolean>((settle) => {
      asked = { key, settle }
      setTimeout(settle, PATIENCE, false)
    })
    socket.send({ type: 'say', key, msn_type, msn: message.msn })
    return isAnswered
  }

  /** One after the other, so that all arrives in the order in which it was said. */
  async function sendAll() {
    const next = () => unsent.value.find(({ refused }) => !refused)
    for (const message of unsent.value) message.failed = Boolean(message.refused)
    for (let message = next(); message && lines.get(room) === line; message = next()) {
      if (await deliver(message)) continue
      for (const waiting of unsent.value) waiting.failed = true
      return // until there is a connection again
    }
    if (!reader) close()
  }
  let isSending = false
  let isFresh = false
  async function send() {
    if (isSending) return
    isSending = true
    do {
      isFresh = false
      await sendAll()
    } while (isFresh)
    isSending = false
  }

  function close() {
    socket.close()
    if (lines.get(room) === line) lines.delete(room)
  }
  const line: Line = {
    unsent,
    send,
    close,
    read(by) {
      reader = by
      return () => {
        if (reader !== by) return
        reader = undefined
        unsent.value = unsent.value.filter(({ refused }) => !refused) // he has seen that they failed
        if (!unsent.value.length) close()
      }
    },
  }
  lines.set(room, line)
  return line
}
