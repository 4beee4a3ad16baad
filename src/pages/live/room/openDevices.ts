/*
 * Starts the microphone and then the camera for a broadcaster, and answers with a boolean that the
 * room takes as leave to go on. On iOS a stored mark divides the first attempt, which goes
 * straight to the devices, from later ones, which end at a dialog as long as a permission is
 * lacking.
 */
import { modal, toast } from '@/platform/dialogs'
import { hasPermission, openPermissionSettings } from '@/platform/media'
import { platform } from '@/platform/native'
import { getStorage, setStorage } from '@/platform/storage'
import type { RoomLog } from './roomLog'

/** An iPhone asks once; from then on only its settings help. */
const ASKED = 'isNotFirstLive'

interface Devices {
  startMicrophone: () => Promise<void>
  startCamera: () => Promise<void>
}

/** Gets microphone and camera for a broadcast, or says what is missing. */
export async function openDevices({ startMicrophone, startCamera }: Devices, log: RoomLog): Promise<boolean> {
  if (platform() === 'ios' && !((await hasPermission('camera')) && (await hasPermission('microphone')))) {
    if (getStorage(ASKED)) {
      const content = '开启直播失败，请前往系统应用设置中允许访问麦克风和摄像头权限'
      log(`iOS - ${content}`)
      if (await modal({ title: '提示', content, confirmText: '确认' })) openPermissionSettings()
      return false
    }
    setStorage(ASKED, true)
  }
  const works = async (start: () => Promise<void>, name: string, device: string) => {
    try {
      await start()
      return true
    } catch (error) {
      console.warn(error)
      const title = platform() === 'ios' ? 'iOS不允许访问麦克风和摄像头权限exitRoom' : `android-${device}授权error`
      log(title, String(error))
      await toast(`开启直播失败，请允许访问${name}权限后重试`)
      return false
    }
  }
  // The camera is tried only once the microphone runs, so somebody who refuses both gets one
  // toast, about the microphone.
  return (await works(startMicrophone, '录音', 'RECORD_AUDIO')) && works(startCamera, '摄像头', 'CAMERA')
}
