import { type Ref, ref, shallowRef } from 'vue'
import { tellFailure } from '@/services/notices'
import { newestOnly } from '@/utils/newest'

type Reply<T> = T[] | { list?: T[]; count?: number } | undefined

interface Options<T> {
  /** Asks for one page, counted from 1: its rows, or the reply's `{ list, count }`. */
  load: (page: number, limit: number) => Promise<Reply<T>>
  limit?: number
  /** What tells that a page was the last: fewer rows than asked for, the reply's `count`, or only a page without any rows. */
  ends?: 'short' | 'empty' | 'count'
  /** The old rows stay until the first new ones are there. */
  keepRows?: boolean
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

/**
 * A list that grows page by page. One request runs at a time; a reload takes the place of what is under way, whose reply
 * is then dropped. It says why a page failed, and then waits for the user: `loadMore`, which nobody's finger calls, does
 * nothing until a `retry`, `reload` or `restart`. `ListEnd` belongs below its rows.
 */
export function usePagedList<T>({ load, limit = 10, ends = 'short', keepRows = true, known = [] }: Options<T>) {
  const rows = shallowRef(known) as Ref<T[]>
  const state = ref<'fresh' | 'loading' | 'ready' | 'failed'>('fresh')
  const ended = ref(false)
  let page = known.length && 1
  let asked = 0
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
      rows.value = wanted === 1 ? more : [...rows.value, ...more]
      page = wanted
      ended.value = isLast(reply)
      state.value = 'ready'
    } catch (error) {
      if (!isNewest()) return
      state.value = 'failed'
      if (!page) rows.value = [] // they are those of the former list
      tellFailure(error)
    }
  }

  /** Takes all pages anew at once, so that whoever comes back finds the same place; nobody waits for it or hears of a failure. */
  async function renew() {
    if (!page) return ask(1)
    const isNewest = begin()
    state.value = 'loading'
    const pages = Array.from({ length: page }, (_, index) => load(index + 1, limit))
    const replies = await Promise.all(pages).catch(() => undefined)
    if (!isNewest()) return
    if (replies) {
      rows.value = replies.flatMap(rowsOf)
      ended.value = isLast(replies.at(-1))
    }
    state.value = 'ready'
  }

  /** Another list from its first page: its order or its filter has changed. */
  function restart() {
    page = 0
    ended.value = false
    if (!keepRows) rows.value = []
    return ask(1)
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
    reload: () => (keepRows ? ask(1) : restart()),
    restart,
    renew,
  }
}
