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
  /** Takes what tells how much of the list, from 0 to 1, reaches down to the lower edge of the screen. */
  measureBy: (depth: () => number) => void
}

const FEW = 4 // pages that a renewal asks for at most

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
  let depthOf = () => 1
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
      tellFailure(error)
    }
  }

  /**
   * Takes anew what lies around the user's place, so that whoever comes back finds it; what is further down loads when he gets
   * there. Nobody waits for it or hears of a failure.
   */
  async function renew() {
    if (!page) return ask(1)
    const isNewest = begin()
    state.value = 'loading'
    const last = Math.min(page, Math.ceil(page * depthOf()) + 1)
    const first = Math.max(1, last - FEW + 1)
    const pages = Array.from({ length: last - first + 1 }, (_, index) => load(first + index, limit))
    const replies = await Promise.all(pages).catch(() => undefined)
    if (!isNewest()) return
    if (replies) {
      const fresh = replies.flatMap(rowsOf)
      rows.value = first === 1 ? fresh : [...rows.value.slice(0, placeOf(fresh[0], (first - 1) * limit)), ...fresh]
      page = last
      ended.value = isLast(replies.at(-1))
    }
    state.value = 'ready'
  }
  /** Rows that came or went further up have moved it. */
  function placeOf(row: T | undefined, usual: number): number {
    const text = JSON.stringify(row)
    const place = rows.value.findIndex((known) => JSON.stringify(known) === text)
    return place < 0 ? usual : place
  }

  /** Another list, from its top: its order or its filter has changed. */
  function restart() {
    page = 0
    ended.value = false
    rows.value = []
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
    /** From the first page, while the old rows stay; a failure leaves them. */
    reload: () => ask(1),
    restart,
    renew,
    measureBy(depth: () => number) {
      depthOf = depth
    },
  }
}
