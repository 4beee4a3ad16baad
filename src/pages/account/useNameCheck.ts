import { reactive } from 'vue'
import { verifiedCheckStatic } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { toast, whileLoading } from '@/platform/dialogs'
import { emitEvent } from '@/platform/events'
import { openPage, usePage } from '@/platform/pages'
import { NSLog } from '@/services/deviceBridge'

let handed = ''

/** Opens the form with a photo of the user's face, which stays out of the address. */
export function openNameCheck(photo: string): Promise<boolean> {
  handed = photo
  return openPage('pages/users/user_verified/verified_inputname')
}

/** Links may still carry the photo. It leaves the address at once; a "+" in it has arrived as a blank. */
function takePhoto(): string {
  const { query } = usePage()
  const photo = query.faceBase64?.replaceAll(' ', '+') ?? handed
  handed = ''
  if (query.faceBase64) history.replaceState(history.state, '', location.pathname)
  delete query.faceBase64
  return photo
}

export function useNameCheck() {
  const photo = takePhoto()
  const form = reactive({ idCard: '', realName: '' })

  function problem() {
    if (!form.idCard) return '请输入身份证号码'
    if (!form.realName) return '请输入姓名'
    return photo ? undefined : '没有人脸图片，请返回重新获取人脸图'
  }

  const { run: next } = useOnce(async () => {
    const found = problem()
    if (found) return void toast(found)
    const record = { real_name: form.realName, id_card: form.idCard, photo }
    try {
      const { data } = await whileLoading(() => verifiedCheckStatic(record), '正在实名认证中')
      NSLog('请求成功： =', data)
      emitEvent('real_name_status', 1)
      await openPage('pages/users/user_verified/verified_result')
    } catch (error) {
      NSLog('请求失败： =', error)
      await openPage('pages/users/user_verified/verified_error', { result: JSON.stringify(error) })
    }
  })
  return { form, next }
}
