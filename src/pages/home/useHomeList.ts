import { reactive, ref } from 'vue'
import type { ProductCard } from '@/api/home'
import { usePagedList } from '@/composables/usePagedList'
import { whileLoading } from '@/platform/dialogs'
import type { LoadProducts, SortQuery } from './categories'

export interface SortKey {
  title: string
  type: string
  status: SortQuery['sortType']
}

const NEXT = { '': 'asc', asc: 'desc', desc: '' } as const

/** A list of the home tab with its three sort keys; a reply to an older order never lands in a newer one. */
export function useHomeList(load: LoadProducts, loaded: () => void) {
  const keys = reactive<SortKey[]>([
    { title: '最新', type: 'new', status: '' },
    { title: '价格', type: 'price', status: '' },
    { title: '即将发车', type: 'progress', status: '' },
  ])
  const current = ref<SortKey>()

  const list = usePagedList<ProductCard>({
    ends: 'empty',
    load: async (page, limit) => {
      const { type = '', status = '' } = current.value ?? {}
      const { data } = await load({ queryType: type, sortType: status, page, limit })
      if (page === 1) loaded()
      return data
    },
  })

  /** A key steps up, down and back to neither, and stays chosen; leaving it puts it back. */
  function sort(key: SortKey) {
    if (current.value && current.value.type !== key.type) current.value.status = ''
    key.status = NEXT[key.status]
    current.value = key
    void whileLoading(list.restart)
  }

  return { list, keys, current, sort }
}
