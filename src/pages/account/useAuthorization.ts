/*
 * Runs the login through a mini program's host. Showing the page opens the question and fetches a
 * code; agreeing sends that code with the user's profile to the host. Two events tie the steps
 * together: 'authColse' shows or hides the question, and 'onLoadFun' ends the visit.
 */
import { computed, ref, watch } from 'vue'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { loading, toast, whileLoading } from '@/platform/dialogs'
import { emitEvent, onEvent } from '@/platform/events'
import { callPlugin, plugin } from '@/platform/native'
import { onShow, useLeave } from '@/platform/pages'
import { isLogin, userInfo } from '@/store/app'
import { globalData } from '@/store/global'
import { failureText } from '@/utils/values'

/** The login of a mini program's host. Elsewhere there is none, and each call fails. */
async function host<T>(method: string, ...args: unknown[]): Promise<T> {
  const answer = callPlugin<Promise<T>>(plugin('routineLogin'), method, ...args)
  // As the function is async, this becomes a rejected promise that callers can catch.
  if (!answer) throw new Error('No mini program')
  return answer
}

const WAIT = '正在登录中'

export function useAuthorization() {
  const isShowAuth = ref(false)
  const code = ref<string | number>(1)
  const isAsking = computed(() => isShowAuth.value && Boolean(code.value))
  const leave = useLeave()
  let left = false

  watch(isShowAuth, async (shows) => {
    if (!shows) {
      // Without this, the next opening would count as asking while it still held the previous
      // code.
      code.value = ''
      return
    }
    try {
      code.value = await whileLoading(() => host<string>('getCode'), WAIT)
    } catch {
      void toast('登录失败', { duration: 2000 })
    }
  })
  onShow(() => {
    isShowAuth.value = true
  })
  onEvent<boolean>('authColse', (shows) => {
    isShowAuth.value = shows
  })
  onEvent('onLoadFun', () => {
    isShowAuth.value = false
    // The event can come twice for one login, from `authorize` and from the watcher on `isLogin`;
    // `left` keeps the second from leaving another page.
    if (!left) void leave()
    left = true
  })
  watch(isLogin, (now) => now && emitEvent('onLoadFun', userInfo.value))

  const dismiss = () => emitEvent('authColse', false)

  async function authorize() {
    // Gathered before `dismiss`, because hiding the question empties `code`.
    const login = {
      code: code.value,
      spread_spid: cache.get(KEYS.SPREAD) ?? globalData.spid,
      spread_code: globalData.code,
    }
    const close = loading(WAIT)
    dismiss()
    const profile = await host<{ userInfo: Record<string, unknown> }>('getUserInfo').catch(() => undefined)
    if (!profile) return close()
    try {
      await host('authUserInfo', { ...profile.userInfo, ...login })
      close()
      dismiss()
      emitEvent('onLoadFun', userInfo.value)
    } catch (error) {
      close()
      void toast(failureText(error), { duration: 2000 })
    }
  }
  return { isAsking, dismiss, authorize }
}
