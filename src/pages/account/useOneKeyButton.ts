/*
 * Logs in with the number of the phone's own SIM. A tap first checks that the device supports it,
 * then obtains the permission on Android, and only then starts `onceLogin`, which is handed
 * `logIn` to exchange the token for a login.
 */
import { aliPhoneLogin } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { PACK_CONFIG, PRODUCT_NAME } from '@/config/app'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { modal, toast } from '@/platform/dialogs'
import { hasPermission, requestPermission } from '@/platform/media'
import { platform } from '@/platform/native'
import { enterByOwnNumber } from '@/services/login'
import { isOnceLogin, onceLogin } from '@/services/onceLogin'

const WHY = `您好，本机号码一键登录，需要您允许“${PRODUCT_NAME}”读取手机信息的权限后才可使用。`
const REFUSED = `您已为“${PRODUCT_NAME}”关闭读取手机信息的权限，您可以在“系统应用设置”中为此App打开读取手机信息的权限。`

/** Android reads the phone's own number only with the user's leave. */
async function mayReadPhone(): Promise<boolean> {
  // Other platforms, and phones where the permission is already granted, pass without a question.
  if (platform() !== 'android' || (await hasPermission('phone'))) return true
  if (!(await modal({ title: '提示', content: WHY }))) return false
  // A request that fails counts as -1 and so gets the REFUSED text, which points to the system
  // settings; an answer of 0 shows the reason again. Only 1 lets the login go on.
  const answer = await requestPermission('phone').catch(() => -1)
  if (answer !== 1) void modal({ title: '提示', content: answer === 0 ? WHY : REFUSED })
  return answer === 1
}

/** The login page's button for a login with the phone's own number. It always leads to the home tab. */
export function useOneKeyButton() {
  const { run: logIn } = useOnce(async (access_token: string) => {
    const spread = cache.get(KEYS.SPREAD) ?? ''
    try {
      const { data } = await aliPhoneLogin({ access_token, spread, uni_appid: PACK_CONFIG.uni_appid })
      await enterByOwnNumber(data)
    } catch {
      console.warn('one-key login refused')
    }
  })

  return async () => {
    if (!isOnceLogin()) return void toast('当前设备不支持一键登录，请使用验证码登录')
    if (await mayReadPhone()) onceLogin(logIn)
  }
}
