import type { Envelope } from '@/api/endpoint'
import { HTTP_REQUEST_URL, requestHeaders } from '@/config/app'
import { upload } from '@/platform/http'
import { compressPicture, type PickOptions, pickPictures } from '@/platform/media'
import { token } from '@/store/app'

/** Sends a picture to the server; resolves with its path there, which the other requests then name. */
export async function uploadPicture(file: Blob): Promise<string> {
  const url = `${HTTP_REQUEST_URL}/api/upload/image`
  const { body } = await upload({ url, file, name: 'file', headers: requestHeaders(token.value) })
  const { status, message, data } = body as Envelope<{ path: string }>
  if (status !== 200) throw message || '上传失败，请重试'
  return data.path
}

type Crop = (picture: File) => Promise<Blob>

/** Lets the user pick a picture and sends it; resolves with its path, or with nothing when he has changed his mind. */
export async function uploadImageOne(crop: Crop = compressPicture, from?: PickOptions['sourceType']) {
  const [picture] = await pickPictures({ sourceType: from })
  return picture && uploadPicture(await crop(picture))
}
