import { type LiveLogEntry, upLoadLiveLog } from '@/api/live'
import { isLogin, uid } from '@/store/app'

/**
 * What happens in a room, for the operator's support. One entry goes out at a time, in order; only one that got no reply is
 * sent again. Nothing is sent for somebody who has logged out.
 */
const PAUSE = 200
const PAUSE_WITHOUT_NETWORK = 5000
const MOST = 300

const queue: LiveLogEntry[] = []
let isScheduled = false

async function sendNext() {
  isScheduled = false
  const [entry] = queue
  if (!entry) return
  if (!isLogin.value) return void queue.splice(0)
  const hasReply = await upLoadLiveLog(entry).then(
    () => true,
    () => false,
  )
  if (hasReply) queue.splice(queue.indexOf(entry), 1)
  schedule(hasReply ? PAUSE : PAUSE_WITHOUT_NETWORK)
}

function schedule(pause: number) {
  if (!isScheduled) setTimeout(sendNext, pause)
  isScheduled = true
}

export const roomLog =
  (room: () => string) =>
  (title: string, value?: unknown): void => {
    if (!isLogin.value) return
    queue.push({ uid: uid.value ?? 0, room_id: room(), info: { send_time: Date.now(), title, value } })
    if (queue.length > MOST) queue.shift()
    schedule(PAUSE)
  }
export type RoomLog = ReturnType<typeof roomLog>
