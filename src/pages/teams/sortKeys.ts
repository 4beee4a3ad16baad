/*
 * The sort choices for a product list, in the order written here.
 */
import type { SortKey } from '@/composables/useProductList'

export const SORT_KEYS: SortKey[] = [
  { title: '推荐', type: 'recommend', plain: true },
  { title: '最新', type: 'new' },
  { title: '价格', type: 'price' },
  { title: '即将结束', type: 'progress' },
]
