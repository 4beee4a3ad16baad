import { computed, ref, shallowRef } from 'vue'
import type { Id, Paging } from '@/api/endpoint'
import { usePagedList } from '@/composables/usePagedList'

const SORTS = [
  { value: 1, text: '默认排序' },
  { value: 2, text: '面额最大' },
  { value: 3, text: '面额最小' },
  { value: 4, text: '球星值最高' },
  { value: 5, text: '球星值最低' },
]

interface Options<T> {
  limit: number
  /** The kind that stands for all of them. */
  all: Id
  sorts: number[]
  load: (query: Paging & { sort: number }, kind: Id) => Promise<T[]>
}

/** One of the shop's two lists, with its kinds and its order. */
export function useShelf<T>({ limit, all, sorts, load }: Options<T>) {
  const kind = ref<Id>(all)
  const sort = shallowRef(SORTS[0]!)
  const list = usePagedList<T>({
    limit,
    ends: 'empty',
    load: (page, size) => load({ page, limit: size, sort: sort.value.value }, kind.value),
  })
  return {
    kind,
    sort,
    list,
    /** All but the one that holds now. */
    otherSorts: computed(() => SORTS.filter((one) => sorts.includes(one.value) && one !== sort.value)),
    chooseKind(value: Id) {
      kind.value = value
      return list.restart()
    },
    chooseSort(value: number) {
      sort.value = SORTS.find((one) => one.value === value)!
      return list.restart()
    },
    /** Somebody comes anew: everything, in the order chosen before. */
    enter() {
      kind.value = all
      return list.restart()
    },
  }
}
