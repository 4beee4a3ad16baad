import { ref } from 'vue'
import type { Envelope } from '@/api/endpoint'
import type { SortQuery } from '@/api/home'
import type { ProductCard } from '@/api/shared'
import { whileLoading } from '@/platform/dialogs'
import { usePagedList } from './usePagedList'

export type LoadProducts<T = ProductCard> = (query: SortQuery) => Promise<Envelope<T[]>>

/** By what a list can be sorted. A `plain` key has no direction. */
export interface SortKey {
  title: string
  type: string
  plain?: boolean
}
export type Sort = Pick<SortQuery, 'queryType' | 'sortType'>

export const SORT_KEYS: SortKey[] = [
  { title: '最新', type: 'new' },
  { title: '价格', type: 'price' },
  { title: '即将发车', type: 'progress' },
]

const NEXT = { '': 'asc', asc: 'desc', desc: '' } as const

/** Products page by page, in an order that the user changes; a plain first key is chosen from the start. */
export function useProductList<T = ProductCard>(
  load: LoadProducts<T>,
  [first]: SortKey[],
  loaded = () => {},
  known?: T[],
) {
  const sort = ref<Sort>({ queryType: first?.plain ? first.type : '', sortType: '' })

  const list = usePagedList<T>({
    ends: 'empty',
    known,
    load: async (page, limit) => {
      const { data } = await load({ ...sort.value, page, limit })
      if (page === 1) loaded()
      return data
    },
  })

  /** A key steps up, down and back to neither, and stays chosen. */
  function sortBy({ type, plain }: SortKey) {
    const { queryType, sortType } = sort.value
    sort.value = { queryType: type, sortType: plain ? '' : NEXT[type === queryType ? sortType : ''] }
    void whileLoading(list.reload)
  }

  return { list, sort, sortBy }
}
