/*
 * Holds the actions of the settings page: the recommendation switch, clearing the picture cache,
 * binding WeChat, diagnostics and logout. They share no state with one another, and each can be
 * used alone. What must outlast the page goes to storage.
 */
import { ref } from 'vue'
import { getLogout } from '@/api/account'
import { useSend } from '@/composables/useSend'
import { HTTP_REQUEST_URL } from '@/config/app'
import { modal, toast } from '@/platform/dialogs'
import { platform } from '@/platform/native'
import { onShow } from '@/platform/pages'
import { pictureCache } from '@/platform/pictureCache'
import { launchMiniProgram, shareServices } from '@/platform/share'
import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'
import { getConfigJava, NSLog, showDokit } from '@/services/deviceBridge'
import { endLogin, toLogin } from '@/services/session'
import { globalData } from '@/store/global'
import { pause } from '@/utils/time'

const SWITCH = 'switchtype'

export function useRecommendation() {
  // Recommendations count as wanted until the user has chosen.
  const isWanted = ref(getStorage<boolean>(SWITCH) ?? true)
  async function toggle() {
    const question = { title: '要关闭个性化推荐吗？', content: '关闭后会影响使用个性化推荐内容，确认关闭吗？' }
    // Only turning them off asks first; turning them on takes effect at once.
    if (isWanted.value && !(await modal(question))) return
    isWanted.value = !isWanted.value
    setStorage(SWITCH, isWanted.value)
  }
  return { isWanted, toggle }
}

const UNITS = ['B', 'KB', 'MB', 'GB']
export function formatSize(bytes: number): string {
  // The logarithm to base 1024 gives the unit: 1536 yields 1, hence "1.5KB". Zero is caught first
  // because its logarithm is minus infinity, and sizes beyond the list stay in GB. The plus sign
  // drops a trailing ".0", so 1024 reads "1KB".
  const unit = bytes ? Math.min(UNITS.length - 1, Math.floor(Math.log(bytes) / Math.log(1024))) : 0
  return `${+(bytes / 1024 ** unit).toFixed(1)}${UNITS[unit]}`
}

/** Pictures kept on the phone, and the broadcaster's saved lists of card keys. */
export function usePictureSpace() {
  const cacheSize = ref('0B')
  onShow(async () => {
    cacheSize.value = formatSize(await pictureCache.size())
  })
  function clear() {
    for (const key of storageKeys()) if (key.includes('kami_')) removeStorage(key)
    pictureCache.clear()
    cacheSize.value = '0B'
    void toast('缓存清除成功', { icon: 'success' })
  }
  return { cacheSize, clear }
}

/** The operator's mini program ties the account to WeChat. */
export async function bindWechat(): Promise<void> {
  NSLog('bind wechat')
  if (!shareServices().includes('weixin')) {
    return void modal({ content: '当前环境不支持微信操作!', showCancel: false })
  }
  const program = { id: globalData.minipro_initid, type: globalData.miniProgramType, path: 'pages/user/index' }
  // A failed launch is only logged; the user gets no message.
  await launchMiniProgram(program).catch((error) => NSLog('bind wechat failed', String(error)))
}

/** The fifth tap on the version shows what the app was built with. */
export function useDiagnostics() {
  let taps = 0
  return () => {
    taps += 1
    // Exactly the fifth tap counts: later ones give false, and so does nothing happen without a
    // config.
    const config = taps === 5 && getConfigJava()
    if (!config) return
    void modal({ title: 'config check', content: `${config} u:${HTTP_REQUEST_URL.slice(6, 10)}` })
    if (platform() === 'android') showDokit()
  }
}

export function useLogout() {
  const { run: leave } = useSend(
    async () => {
      // The cart is emptied even if the request then fails. The local session ends only after
      // `getLogout` has succeeded.
      setStorage('cartList', [])
      await getLogout()
      endLogin()
      await pause(300)
      toLogin(false)
    },
    { mask: '退出中...' },
  )
  return async () => (await modal({ title: '提示', content: '确认退出登录?' })) && leave()
}
