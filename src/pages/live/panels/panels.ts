/*
 * Tracks which sheet is open and asks the user before a live is reported. `open` holds a single
 * name, so opening one sheet closes another.
 */
import { ref } from 'vue'
import { reportLive } from '@/api/live'
import { modal, toast } from '@/platform/dialogs'

/** The sheets over a live or a recording, one at a time: `v-bind="panel('keys')"`. */
export function usePanels<T extends string>() {
  const open = ref<T | ''>('')
  const panel = (name: T) => ({
    open: open.value === name,
    'onUpdate:open'(now?: boolean) {
      // A sheet that tells of its closing late mustn't close its successor.
      if (!now && open.value === name) open.value = ''
    },
  })
  return { open, panel }
}

export async function report(what: Parameters<typeof reportLive>[0]): Promise<void> {
  if (!(await modal({ content: '是否举报此直播间？', confirmText: '确认' }))) return
  await reportLive(what).then(
    () => toast('举报成功'),
    () => toast('举报失败，请稍后重试'),
  )
}
