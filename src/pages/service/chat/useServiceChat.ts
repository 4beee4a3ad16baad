import { computed, onScopeDispose } from 'vue'
import type { Id } from '@/api/endpoint'
import { type ServiceMessage, serviceLog } from '@/api/service'
import { usePagedList } from '@/composables/usePagedList'
import { uid } from '@/store/app'
import { generateRandomString } from '@/utils/text'
import { sameId } from '@/utils/values'
import { lineTo } from './line'
import type { Unsent } from './outbox'

/** More rows than that would freeze a cheap phone: of a long talk the older part comes as its reader scrolls up. */
const MOST_ROWS = 100

const isMissingIn = (rows: ServiceMessage[]) => (message: ServiceMessage) =>
  !rows.some((row) => sameId(row.service_log_id, message.service_log_id))
const newestFirst = (a: ServiceMessage, b: ServiceMessage) => Number(b.service_log_id) - Number(a.service_log_id)

/**
 * A conversation with a merchant, or with a user (`userId`) for the merchant's staff. Rows stand the latest first. What was
 * missed while the network was gone is fetched. `isAtEnd`: nobody is reading further up.
 */
export function useServiceChat(mer_id: Id, userId: Id, isAtEnd: () => boolean) {
  const line = lineTo(`${Number(userId) || uid.value}-${mer_id}`)
  const { unsent } = line
  const talk = { mer_id, uid: userId }

  const list = usePagedList<ServiceMessage>({
    limit: 20,
    load: async (page, limit): Promise<ServiceMessage[]> => {
      if (page === 1) heard = []
      const before = page > 1 ? list.rows.value.at(-1)?.service_log_id : undefined
      const { data } = await serviceLog({ ...talk, limit, ...(before !== undefined && { before }) })
      return page > 1 ? data : [...heard.filter(isMissingIn(data)), ...data]
    },
  })
  /** What came before all that was missed was there: something older may still be missing below it. */
  let heard: ServiceMessage[] = []
  let hasGap = true
  const first = list.reload()

  /** Each once, however it came. */
  function add(messages: ServiceMessage[]) {
    const fresh = messages.filter(isMissingIn(list.rows.value))
    if (!fresh.length) return
    const rows = [...fresh, ...list.rows.value].sort(newestFirst)
    const isLoading = list.state.value === 'loading' // older ones, which follow on the last row
    const isCut = rows.length > MOST_ROWS && !isLoading && (fresh.length > MOST_ROWS || isAtEnd())
    list.rows.value = isCut ? rows.slice(0, MOST_ROWS) : rows
    if (isCut) list.ended.value = false
    if (isLoading || hasGap) heard.unshift(...fresh)
  }

  async function catchUp() {
    hasGap = true
    await first
    const after = list.rows.value.find((row) => !heard.includes(row))?.service_log_id
    if (after === undefined) return list.reload()
    const { data } = await serviceLog({ ...talk, limit: 100, after })
    hasGap = false
    add(data)
  }

  const leave = line.read({
    entered: () => catchUp().catch(() => {}), // the next entry tries again
    heard: (message) => add([message]),
    refused: () => list.reload(), // its reply tells why, and leads to the login when that has ended
  })
  onScopeDispose(leave)

  function say(msn_type: number, what: Id | File) {
    const isFile = what instanceof File
    const msn = isFile ? URL.createObjectURL(what) : String(what)
    unsent.value.push({ key: generateRandomString(16), msn_type, msn, failed: false, ...(isFile && { file: what }) })
    void line.send()
  }
  function again(message: Unsent) {
    message.refused = false
    void line.send()
  }

  return { list, unsent: computed(() => [...unsent.value].reverse()), say, again }
}
