import { modal, toast } from '@/platform/dialogs'
import {
  downloadPicture,
  hasPermission,
  openPermissionSettings,
  requestPermission,
  saveToAlbum,
} from '@/platform/media'
import { platform } from '@/platform/native'
import { getStorage, setStorage } from '@/platform/storage'

const ASKED = 'requestedPermission'

/** An iPhone asks the user by itself at the first picture; only after that a refusal is known. */
async function isAllowed(): Promise<boolean> {
  if (platform() !== 'ios') return (await requestPermission('album')) === 1
  const allowed = (await hasPermission('album')) || getStorage(ASKED) !== 'true'
  if (allowed) setStorage(ASKED, 'true')
  return allowed
}

/** Saves a picture to the phone's album and tells how it went. */
export async function savePosterPath(picture: Blob | string): Promise<void> {
  if (await isAllowed()) {
    return saveToAlbum(picture).then(
      () => toast('保存成功', { icon: 'success' }),
      () => toast('保存失败'),
    )
  }
  if (await modal({ title: '提示', content: '保存图片需要您设置授权，是否授权？' })) openPermissionSettings()
  else void toast('授权失败')
}

/** The same for a picture on a server. */
export async function saveImageWithUrl(address: string): Promise<void> {
  const picture = await downloadPicture(address).catch(() => undefined)
  if (picture) await savePosterPath(picture)
  else void toast('失败啦')
}
