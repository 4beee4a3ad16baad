/*
 * Leads a new avatar from the picked photo to the saved profile. `pick` puts a photo into
 * `waitCrop` for the cropper, and the cropped square comes back through `keep`, which uploads and
 * saves it.
 */
import { shallowRef } from 'vue'
import { editheadimg } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { PRODUCT_NAME } from '@/config/app'
import { toast, whileLoading } from '@/platform/dialogs'
import { pickPictures } from '@/platform/media'
import { NSLog } from '@/services/deviceBridge'
import { tellFailure } from '@/services/notices'
import { refreshUser } from '@/services/session'
import { mayRead, uploadPicture } from '@/services/uploads'

type Source = 'camera' | 'album'

const WHY: Record<Source, string> = {
  camera: `您好，上传头像，需要您允许“${PRODUCT_NAME}”读取手机相机的权限后才可拍照上传修改头像。`,
  album: `您好，上传头像，需要您允许“${PRODUCT_NAME}”读取手机存储的权限可访问照片、媒体和文件后才可上传修改头像`,
}

/** From a photo to the new avatar: pick, crop, upload, keep. */
export function useAvatar(changed: () => void) {
  /** The picture under the cropper, while there is one. */
  const waitCrop = shallowRef<Blob>()

  async function pick(sourceType: Source) {
    // A rejected permission request counts as a refusal, and nothing is picked.
    if (!(await mayRead(sourceType, WHY[sourceType]).catch(() => false))) return
    waitCrop.value = (await pickPictures({ sourceType }))[0]
  }

  const { run: keep } = useOnce(async (square: Blob) => {
    // Emptied first, so the cropper's picture is gone before the upload starts.
    waitCrop.value = undefined
    try {
      await whileLoading(async () => {
        await editheadimg({ type: 'avatar', typeValue: await uploadPicture(square) })
        // The avatar is already saved here, so a failed refresh must not be reported as a failed
        // change.
        await refreshUser().catch(() => {})
      }, '上传中')
      void toast('修改头像成功')
      changed()
    } catch (error) {
      NSLog('avatar', error)
      tellFailure(error)
    }
  })
  return { waitCrop, pick, keep }
}
