import { computed, onScopeDispose, ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { type ServiceMessage, serviceLog } from '@/api/service'
import { usePagedList } from '@/composables/usePagedList'
import { SOCKET_URL } from '@/config/app'
import { openSocket } from '@/platform/socket'
import { token, uid } from '@/store/app'
import { generateRandomString } from '@/utils/text'
import { sameId } from '@/utils/values'

/** What the user has said, until the server has it. */
export interface Unsent {
  key: string
  msn_type: number
  msn: string
  failed: boolean
}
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
  const unsent = ref<Unsent[]>([])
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
    for (const message of unsent.value) deliver(message)
    await first
    const after = list.rows.value[0]?.service_log_id
    if (after === undefined) return list.reload()
    add((await serviceLog({ ...talk, limit: 100, after })).data)
  }

  const find = (key: string) => unsent.value.find((message) => message.key === key)
  function fail(key: string) {
    const message = find(key)
    if (message) message.failed = true
  }

  const socket = openSocket<Heard>(`${SOCKET_URL}/ws/service/${Number(userId) || uid.value}-${mer_id}`, {
    hello: () => ({ token: token.value }),
    heard(reply) {
      if (reply.type === 'entered') return void catchUp().catch(() => {}) // the next entry tries again
      if (reply.type === 'refused') return fail(reply.key)
      if (reply.type === 'sent') unsent.value = unsent.value.filter(({ key }) => key !== reply.key)
      add([reply.message])
      if (reply.type === 'message') socket.send({ type: 'seen' })
    },
  })
  onScopeDispose(socket.close)

  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))
  function deliver(message: Unsent) {
    message.failed = false
    const { key, msn_type, msn } = message
    socket.send({ type: 'say', key, msn_type, msn })
    timers.add(setTimeout(fail, PATIENCE, key))
  }

  function say(msn_type: number, msn: Id) {
    unsent.value.push({ key: generateRandomString(16), msn_type, msn: String(msn), failed: false })
    deliver(unsent.value.at(-1)!)
  }

  return { list, unsent: computed(() => [...unsent.value].reverse()), say, again: deliver }
}
