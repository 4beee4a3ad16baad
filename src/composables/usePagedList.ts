import { computed, type Ref, ref, shallowRef } from 'vue'

interface Options<T> {
  /** Asks for one page, counted from 1: its rows, or the reply's `{ list, count }`. */
  load: (page: number, limit: number) => Promise<T[] | { list?: T[]; count?: number } | undefined>
  limit?: number
  /** What tells that a page was the last: fewer rows than asked for, no rows at all, or the reply's `count`. */
  ends?: 'short' | 'empty' | 'count' | 'never'
  /** A reload leaves the old rows until the first new ones are there. */
  keepRows?: boolean
}

/**
 * A list that grows page by page. One request runs at a time; a reload takes the place of what is under way, whose reply
 * is then dropped. A page that failed is asked for again by the next `loadMore`.
 */
export function usePagedList<T>({ load, limit = 10, ends = 'short', keepRows = true }: Options<T>) {
  const rows = shallowRef<T[]>([]) as Ref<T[]>
  const state = ref<'fresh' | 'loading' | 'ready' | 'failed'>('fresh')
  const ended = ref(false)
  let page = 0
  let run = 0

  async function next() {
    const mine = ++run
    const wanted = page + 1
    state.value = 'loading'
    try {
      const reply = await load(wanted, limit)
      if (mine !== run) return
      const more = (Array.isArray(reply) ? reply : reply?.list) ?? []
      rows.value = wanted === 1 ? more : [...rows.value, ...more]
      page = wanted
      ended.value =
        !more.length ||
        (ends === 'short' && more.length < limit) ||
        (ends === 'count' && rows.value.length >= ((Array.isArray(reply) ? undefined : reply?.count) ?? 0))
      if (ends === 'never') ended.value = false
      state.value = 'ready'
    } catch (error) {
      if (mine !== run) return
      state.value = 'failed'
      throw error
    }
  }

  return {
    rows,
    state,
    ended,
    isEmpty: computed(() => state.value === 'ready' && !rows.value.length),
    loadMore: async () => {
      if (state.value !== 'loading' && !ended.value) await next().catch(() => {})
    },
    /** From the first page; rejects when that fails, so that the host can say it. */
    reload: () => {
      page = 0
      ended.value = false
      if (!keepRows) rows.value = []
      return next()
    },
  }
}
