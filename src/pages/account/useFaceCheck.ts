/*
 * Checks a person's identity in three steps: the server turns name, identity number and device
 * data into a certification id, the phone's plugin looks at the face under that id, and the server
 * is then asked for the result. The plugin's code decides whether the last step happens.
 */
import { computed, reactive } from 'vue'
import { realNameCheck, realNameCommitInfo } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { toast, whileLoading } from '@/platform/dialogs'
import { callPlugin, plugin } from '@/platform/native'
import { useLeave } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { pause } from '@/utils/time'
import { parseJson } from '@/utils/values'

const PAUSE = 500 // so that the notice is seen before the page goes
const ENDED = [1000, 2006]
const WORDS: Record<number, string> = {
  1001: '系统错误，请稍后重试',
  1003: '验证中断，请稍后重试',
  2003: '设备时间错误，请稍后重试',
}

/** Name and identity number go to the server, which names a certification; the phone's own view then looks at the face. */
export function useFaceCheck() {
  const form = reactive({ realname: '', idNumber: '' })
  const isActive = computed(() => form.realname !== '' && form.idNumber.length >= 18)
  const faces = plugin('AP-FaceDetectModule')
  const leave = useLeave()

  // Wraps the plugin's callback in a promise that gives the bare code; a failed check is therefore
  // a number to look at, not a rejection.
  const verify = (certifyId: string) =>
    new Promise<number>((done) => {
      callPlugin(faces, 'verify', { certifyId }, ({ code }: { code: number }) => done(code))
    })

  async function ask(): Promise<string> {
    const answer = callPlugin(faces, 'getMetaInfo')
    // Falls back to the raw answer when parsing gives null or undefined.
    const meta_info = parseJson<unknown>(answer) ?? answer
    const { data } = await realNameCommitInfo({ real_name: form.realname, id_card: form.idNumber, meta_info })
    return data.certify_id
  }

  const { run: btnClickFaceVerified } = useOnce(async () => {
    if (!isActive.value) return
    if (!faces) return void toast('当前设备不支持人脸认证')
    try {
      const certify_id = await whileLoading(ask)
      const code = await verify(certify_id)
      if (WORDS[code]) void toast(WORDS[code])
      // With 1003 the user reads its words and the run stops here; with 1000 no words are shown
      // and the server is asked.
      if (!ENDED.includes(code)) return
      const { message } = await whileLoading(() => realNameCheck({ certify_id }))
      void toast(message || '认证成功')
      await pause(PAUSE)
      await leave()
    } catch (error) {
      tellFailure(error)
    }
  })
  return { form, isActive, btnClickFaceVerified }
}
