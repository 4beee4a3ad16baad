import { ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { reportLive } from '@/api/live'
import { modal, toast } from '@/platform/dialogs'

/** The sheets over a live or a recording, one at a time: `v-bind="panel('keys')"`. */
export function usePanels<T extends string>() {
  const open = ref<T | ''>('')
  const panel = (name: T) => ({
    open: open.value === name,
    'onUpdate:open'(now?: boolean) {
      if (!now && open.value === name) open.value = ''
    },
  })
  return { open, panel }
}

/** A recording has no room any more: it is reported by its product. */
export async function report(room_id: Id | undefined): Promise<void> {
  if (!room_id || !(await modal({ content: '是否举报此直播间？', confirmText: '确认' }))) return
  await reportLive({ room_id }).then(
    () => toast('举报成功'),
    () => toast('举报失败，请稍后重试'),
  )
}
