import { type Ref, ref, shallowRef } from 'vue'
import { tellFailure } from '@/services/notices'
import { newestOnly } from '@/utils/newest'

type Reply<T> = T[] | { list?: T[]; count?: number } | undefined

interface Options<T> {
  /** Asks for one page, counted from 1: its rows, or the reply's `{ list, count }`. A renewal asks for larger ones. */
  load: (page: number, limit: number) => Promise<Reply<T>>
  limit?: number
  /** What tells that a page was the last: fewer rows than asked for, the reply's `count`, or only a page without any rows. */
  ends?: 'short' | 'empty' | 'count'
  /** Rows of an earlier visit, for the time until the first reply and without a network. */
  known?: T[]
}

/** What a `ListEnd` needs of a list. */
export interface PagedList {
  rows: Ref<unknown[]>
  state: Ref<'fresh' | 'loading' | 'ready' | 'failed'>
  ended: Ref<boolean>
  loadMore: () => Promise<void>
  retry: () => Promise<void>
}

const MOST = 100 // rows that servers give at a time

/**
 * A list that grows page by page. One request runs at a time; a reload takes the place of what is under way, whose reply
 * is then dropped. It says why a page failed, and then waits for the user: `loadMore`, which nobody's finger calls, does
 * nothing until a `retry`, `reload` or `restart`. `ListEnd` belongs below its rows.
 */
export function usePagedList<T>({ load, limit = 10, ends = 'short', known = [] }: Options<T>) {
  const rows = shallowRef(known) as Ref<T[]>
  const state = ref<'fresh' | 'loading' | 'ready' | 'failed'>('fresh')
  const ended = ref(false)
  let page = known.length && 1
  let asked = 0
  let hasOwnSize = false // the server gives more rows than are asked for
  const begin = newestOnly()

  const rowsOf = (reply: Reply<T>) => (Array.isArray(reply) ? reply : reply?.list) ?? []
  /** Once its rows are among the others. */
  function isLast(reply: Reply<T>): boolean {
    const { length } = rowsOf(reply)
    const count = Array.isArray(reply) ? 0 : (reply?.count ?? 0)
    return !length || { short: length < limit, empty: false, count: rows.value.length >= count }[ends]
  }

  async function ask(wanted: number) {
    const isNewest = begin()
    asked = wanted
    state.value = 'loading'
    try {
      const reply = await load(wanted, limit)
      if (!isNewest()) return
      const more = rowsOf(reply)
      hasOwnSize ||= more.length > limit
      rows.value = wanted === 1 ? more : [...rows.value, ...more]
      if (more.length || wanted === 1) page = wanted
      ended.value = isLast(reply)
      state.value = 'ready'
    } catch (error) {
      if (!isNewest()) return
      state.value = 'failed'
      if (!page) rows.value = [] // they are those of the former list
      tellFailure(error)
    }
  }

  /** Takes all rows anew, so that whoever comes back finds the same place; nobody waits for it or hears of a failure. */
  async function renew() {
    if (!page) return ask(1)
    const isNewest = begin()
    state.value = 'loading'
    const replies = await takeAll().catch(() => undefined)
    if (!isNewest()) return
    if (replies) {
      rows.value = replies.flatMap(rowsOf)
      if (replies.length === page) page = Math.max(1, replies.findLastIndex((reply) => rowsOf(reply).length) + 1)
      ended.value = isLast(replies.at(-1))
    }
    state.value = 'ready'
  }
  /** All before the last page in a few large pieces; page by page where the server doesn't give them. */
  async function takeAll(): Promise<Reply<T>[]> {
    const first = (count: number, size: number) => Array.from({ length: count }, (_, index) => load(index + 1, size))
    if (hasOwnSize) return Promise.all(first(page, limit))
    const before = page > 1 ? (page - 1) * limit : 0
    const count = Math.ceil(before / MOST)
    const pieces = first(count, Math.ceil(before / count)).map((piece) => piece.catch(() => []))
    const [last, ...large] = await Promise.all([load(page, limit), ...pieces])
    hasOwnSize ||= rowsOf(last).length > limit
    const rows = large.flatMap(rowsOf).slice(0, before)
    return rows.length === before ? [rows, last] : Promise.all(first(page, limit))
  }

  /** Another list: its order or its filter has changed. The old rows stay until the first new ones are there. */
  function replace() {
    page = 0
    ended.value = false
    return ask(1)
  }
  /** Another list, from its top. */
  function restart() {
    rows.value = []
    return replace()
  }

  const retry = async () => {
    if (state.value === 'failed') await ask(asked)
    else if (state.value !== 'loading' && !ended.value) await ask(page + 1)
  }

  return {
    rows,
    state,
    ended,
    loadMore: async () => {
      if (state.value !== 'failed') await retry()
    },
    retry,
    /** The same list from its first page; a failure leaves what is there. */
    reload: () => ask(1),
    replace,
    restart,
    renew,
  }
}
