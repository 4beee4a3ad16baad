import { shallowRef } from 'vue'
import { editheadimg } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { PRODUCT_NAME } from '@/config/app'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { hasPermission, pickPictures, requestPermission } from '@/platform/media'
import { platform } from '@/platform/native'
import { NSLog } from '@/services/deviceBridge'
import { refreshUser } from '@/services/session'
import { uploadPicture } from '@/services/uploads'
import { failureText } from '@/utils/values'

type Source = 'camera' | 'album'

const WHY: Record<Source, string> = {
  camera: `您好，上传头像，需要您允许“${PRODUCT_NAME}”读取手机相机的权限后才可拍照上传修改头像。`,
  album: `您好，上传头像，需要您允许“${PRODUCT_NAME}”读取手机存储的权限可访问照片、媒体和文件后才可上传修改头像`,
}

/** Android's users are told first what the permission is for. */
async function mayRead(source: Source): Promise<boolean> {
  if (platform() === 'android') {
    if (await hasPermission(source)) return true
    if (!(await modal({ title: '提示', content: WHY[source] }))) return false
  }
  return (await requestPermission(source)) === 1
}

/** From a photo to the new avatar: pick, crop, upload, keep. */
export function useAvatar(changed: () => void) {
  /** The picture under the cropper, while there is one. */
  const waitCrop = shallowRef<Blob>()

  async function pick(sourceType: Source) {
    if (!(await mayRead(sourceType).catch(() => false))) return
    waitCrop.value = (await pickPictures({ sourceType }))[0]
  }

  const { run: keep } = useOnce(async (square: Blob) => {
    waitCrop.value = undefined
    try {
      await whileLoading(async () => {
        await editheadimg({ type: 'avatar', typeValue: await uploadPicture(square) })
        await refreshUser().catch(() => {})
      }, '上传中')
      void toast('修改头像成功')
      changed()
    } catch (error) {
      NSLog('avatar', error)
      void toast(failureText(error))
    }
  })
  return { waitCrop, pick, keep }
}
