import { PACK_CONFIG, PRODUCT_NAME } from '@/config/app'
import { modal } from '@/platform/dialogs'
import { hasPermission, openPermissionSettings, requestPermission } from '@/platform/media'
import { platform } from '@/platform/native'
import { scanCode } from '@/platform/phone'
import { getStorage, setStorage } from '@/platform/storage'
import type { WebMessage } from '@/platform/webview'
import { shareCard } from '@/services/share'
import { thumb } from '@/utils/pictures'

/** What the web console asks of the app: to send a card to WeChat, and to scan a code. */

interface Request {
  action?: string
  data?: { url?: string; title?: string; imageUrl?: string }
}

const share = ({ url = '', title = PRODUCT_NAME, imageUrl }: NonNullable<Request['data']>) =>
  shareCard({ path: url, title, picture: imageUrl ?? thumb(`${PACK_CONFIG.ImagePrefix}public/fan_new_logo.png`, 200) })

const ASKED = 'isNotFirstScan'

/** An iPhone asks by itself, but only once. */
async function mayScan(): Promise<boolean> {
  if (platform() === 'android') return (await requestPermission('camera')) === 1
  if (await hasPermission('camera')) return true
  if (getStorage(ASKED)) return false
  setStorage(ASKED, true)
  return true
}

async function scan(call: Call) {
  if (await mayScan()) {
    const code = await scanCode().catch(() => undefined)
    if (code) call('scanCodeResult', JSON.stringify(code))
    return
  }
  const content = '开启扫描失败，请前往系统应用设置中允许访问相机权限'
  if (await modal({ title: '提示', content, confirmText: '确认' })) openPermissionSettings()
}

/** Calls one of the console's own functions with a text. */
type Call = (name: string, argument: string) => void

/** Messages come as a list, of which the first counts. */
export const hearConsole = (call: Call) => (message: WebMessage) => {
  const { action, data } = ([message.data].flat()[0] ?? {}) as Request
  if (action === 'share') void share(data ?? {})
  if (action === 'nativeScan') void scan(call)
}
