import { getQlyToken } from '@/api/console'
import type { Envelope } from '@/api/endpoint'
import { verified } from '@/api/request'
import { HTTP_REQUEST_URL, PHOTO_HOST, PHOTO_STORAGE, requestHeaders } from '@/config/app'
import { modal, whileLoading } from '@/platform/dialogs'
import { upload } from '@/platform/http'
import { compressPicture, hasPermission, type PickOptions, pickPictures, requestPermission } from '@/platform/media'
import { platform } from '@/platform/native'
import { token } from '@/store/app'

/** Sends a picture to the server; resolves with its path there, which the other requests then name. */
export async function uploadPicture(file: Blob): Promise<string> {
  const url = `${HTTP_REQUEST_URL}/api/upload/image`
  const headers = requestHeaders(token.value)
  const { body } = await upload({ url, file, name: 'file', headers })
  return verified(body as Envelope<{ path: string }>, headers).data.path
}

/** Sends a photo to the object storage; resolves with its address, which stands for itself from then on. */
export async function storePicture(picture: File): Promise<string> {
  const { token: ticket } = (await getQlyToken()).data
  const ending = /\.[^.]*$/.exec(picture.name)?.[0] ?? ''
  const key = `${Date.now() + Math.floor(Math.random() * 100)}${ending}`
  const file = await compressPicture(picture)
  const request = { url: PHOTO_STORAGE, file, name: 'file', data: { key, token: ticket } }
  const { status, body } = await upload(request).catch(() => Promise.reject('上传失败，请检查网络后重试'))
  const stored = (body as { key?: unknown } | undefined)?.key
  if (status >= 400 || typeof stored !== 'string' || !stored) return Promise.reject(`上传失败（${status}）`)
  return `${PHOTO_HOST}/${stored}`
}

type Crop = (picture: File) => Promise<Blob>

/** Lets the user pick a picture and sends it; resolves with its path, or with nothing when he has changed his mind. */
export async function uploadImageOne(from?: PickOptions['sourceType'], crop: Crop = compressPicture) {
  const [picture] = await pickPictures({ sourceType: from })
  return picture && whileLoading(async () => uploadPicture(await crop(picture)), '上传中')
}

/** Android's users are told first what the permission is for. */
export async function mayRead(source: 'camera' | 'album', why: string): Promise<boolean> {
  if (platform() === 'android') {
    if (await hasPermission(source)) return true
    if (!(await modal({ title: '提示', content: why }))) return false
  }
  return (await requestPermission(source)) === 1
}
