import { computed, onScopeDispose } from 'vue'
import type { Id } from '@/api/endpoint'
import { type ServiceMessage, serviceLog } from '@/api/service'
import { usePagedList } from '@/composables/usePagedList'
import { SOCKET_URL } from '@/config/app'
import { compressPicture } from '@/platform/media'
import { openSocket } from '@/platform/socket'
import { uploadPicture } from '@/services/uploads'
import { token, uid } from '@/store/app'
import { generateRandomString } from '@/utils/text'
import { sameId } from '@/utils/values'
import { outbox, type Unsent } from './outbox'

type Heard =
  | { type: 'entered' }
  | { type: 'message'; message: ServiceMessage }
  | { type: 'sent'; key: string; message: ServiceMessage }
  | { type: 'refused'; key: string }

const PATIENCE = 8000

const isMissingIn = (rows: ServiceMessage[]) => (message: ServiceMessage) =>
  !rows.some((row) => sameId(row.service_log_id, message.service_log_id))

/**
 * A conversation with a merchant, or with a user (`userId`) for the merchant's staff. Rows stand the latest first. What was
 * missed while the network was gone is fetched, and what wasn't sent goes out again: the server knows each by its key.
 */
export function useServiceChat(mer_id: Id, userId: Id) {
  const room = `${Number(userId) || uid.value}-${mer_id}`
  const unsent = outbox(`${uid.value}:${room}`)
  const talk = { mer_id, uid: userId }

  const list = usePagedList<ServiceMessage>({
    limit: 20,
    load: async (page, limit): Promise<ServiceMessage[]> => {
      const before = page > 1 ? list.rows.value.at(-1)?.service_log_id : undefined
      const { data } = await serviceLog({ ...talk, limit, ...(before !== undefined && { before }) })
      return page > 1 ? data : [...heard.filter(isMissingIn(data)), ...data]
    },
  })
  /** What came while the first page was on its way. */
  const heard: ServiceMessage[] = []
  const first = list.reload()

  /** Each once, however it came. */
  function add(messages: ServiceMessage[]) {
    const fresh = messages.filter(isMissingIn(list.rows.value))
    if (!fresh.length) return
    list.rows.value = [...fresh, ...list.rows.value]
    if (list.state.value === 'loading') heard.unshift(...fresh)
  }

  async function catchUp() {
    for (const message of unsent.value) if (!message.refused) void deliver(message)
    await first
    const after = list.rows.value[0]?.service_log_id
    if (after === undefined) return list.reload()
    add((await serviceLog({ ...talk, limit: 100, after })).data)
  }

  const find = (key: string) => unsent.value.find((message) => message.key === key)
  function fail(key: string, refused = false) {
    const message = find(key)
    if (message) Object.assign(message, { failed: true, refused })
  }

  const socket = openSocket<Heard>(`${SOCKET_URL}/ws/service/${room}`, {
    hello: () => ({ token: token.value }),
    heard(reply) {
      if (reply.type === 'entered') return void catchUp().catch(() => {}) // the next entry tries again
      if (reply.type === 'refused') return fail(reply.key, true)
      if (reply.type === 'sent') unsent.value = unsent.value.filter(({ key }) => key !== reply.key)
      add([reply.message])
      if (reply.type === 'message') socket.send({ type: 'seen' })
    },
    refused: () => void list.reload(), // its reply tells why, and leads to the login when that has ended
  })
  onScopeDispose(socket.close)

  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))
  async function deliver(message: Unsent) {
    message.failed = false
    const { key, msn_type, file } = message
    try {
      if (file) Object.assign(message, { msn: await uploadPicture(await compressPicture(file)), file: undefined })
    } catch {
      return fail(key)
    }
    socket.send({ type: 'say', key, msn_type, msn: message.msn })
    timers.add(setTimeout(fail, PATIENCE, key))
  }

  function say(msn_type: number, what: Id | File) {
    const isFile = what instanceof File
    const msn = isFile ? URL.createObjectURL(what) : String(what)
    unsent.value.push({ key: generateRandomString(16), msn_type, msn, failed: false, ...(isFile && { file: what }) })
    void deliver(unsent.value.at(-1)!)
  }

  return { list, unsent: computed(() => [...unsent.value].reverse()), say, again: deliver }
}
