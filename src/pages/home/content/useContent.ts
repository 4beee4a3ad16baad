import { ref, shallowRef, watch } from 'vue'
import type { Envelope, Id, Paging } from '@/api/endpoint'
import { type ContentCategory, getInfoCategoryData } from '@/api/home'
import { usePagedList } from '@/composables/usePagedList'
import { type Page, usePage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'

const ALL: ContentCategory = { store_category_id: 0, cate_name: '全部', pid: 0 }
/** A page that shows a list anew needn't ask for its categories again. */
const known = new WeakMap<Page, Partial<Record<1 | 2, ContentCategory[]>>>()

/**
 * Videos (1) or articles (2): all of them until a category is chosen, and anew each time the list comes into sight, at the
 * same place.
 */
export function useContent<T>(
  type: 1 | 2,
  ask: (query: Paging & { cid: Id }) => Promise<Envelope<{ list: T[]; count: number }>>,
  isActive: () => boolean,
) {
  const page = usePage()
  const categories = shallowRef(known.get(page)?.[type] ?? [ALL])
  const category = ref<Id>(0)
  async function loadCategories() {
    if (known.get(page)?.[type]) return
    const { data } = await getInfoCategoryData({ type })
    categories.value = [ALL, ...data]
    known.set(page, { ...known.get(page), [type]: categories.value })
  }

  const list = usePagedList<T>({
    limit: 20,
    ends: 'count',
    load: async (page, limit) => {
      const rows = ask({ page, limit, cid: category.value })
      const [reply] = await Promise.all([rows, page === 1 && loadCategories().catch(tellFailure)])
      if (reply.status !== 200) throw reply
      return reply.data
    },
  })
  watch(isActive, (active) => active && void list.renew(), { immediate: true })

  function choose({ store_category_id }: ContentCategory) {
    if (store_category_id === category.value && list.state.value === 'loading') return // the strip tells its first entry too
    const isOther = store_category_id !== category.value
    category.value = store_category_id
    void (isOther ? list.restart() : list.reload())
  }
  return { categories, category, list, choose }
}
