import { writeClipboard } from '@/platform/clipboard'
import { modal, toast } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'

/** Collectors reach each other by WeChat: without an id nobody can trade. */
export async function askWechatId(content: string, confirmText: string): Promise<void> {
  if (await modal({ title: '提示', content, confirmText })) void openPage('pages/users/user_info/bindWechatNum')
}

/** Some phones let nothing be copied that came after the tap: there it can be read. */
export async function copyWechatId(id: string, notice: string): Promise<void> {
  if (!id) return
  const isCopied = await writeClipboard(id).then(
    () => true,
    () => false,
  )
  if (isCopied) void toast(notice)
  else void modal({ title: '微信号', content: id, showCancel: false })
}
