import { type Ref, shallowRef, watch } from 'vue'
import { openOwnManghe } from '@/api/activities'
import type { Id } from '@/api/endpoint'
import type { WarehouseItem } from '@/api/warehouse'

const isNew = ({ box_level }: WarehouseItem) => Number(box_level ?? -1) >= 0

/** What lay in blind boxes that were paid comes out once, one thing after the other. */
export function useBoxContents(rows: Ref<WarehouseItem[]>) {
  const shown = shallowRef<WarehouseItem>()
  const seen = new Set<Id>()

  function next() {
    shown.value = rows.value.find((item) => isNew(item) && !seen.has(item.id))
    if (!shown.value) return
    const { id } = shown.value
    seen.add(id)
    openOwnManghe(id, {}).catch(() => {}) // then it comes out again at the next visit
  }
  watch(rows, () => shown.value || next())

  return { shown, next }
}
