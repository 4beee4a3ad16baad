import { computed, reactive, ref } from 'vue'
import { registerVerify } from '@/api/account'
import { toast } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { checkPhone } from '@/utils/text'
import { useCountdown } from './useCountdown'
import { useOnce } from './useOnce'

const PAUSE = 60 // seconds until the next code may be asked for

/** What is wrong with a typed phone number, in words for the user. */
export const phoneProblem = (phone: string, empty = '请填写手机号码'): string | undefined =>
  phone ? (checkPhone(phone) ? undefined : '请输入正确的手机号码') : empty

export function codeProblem(code: string): string | undefined {
  if (!code) return '请输入验证码'
  return /^\w+$/.test(code) ? undefined : '请输入正确的验证码'
}

interface Request {
  phone: string
  type: 'login' | 'change_pwd' | 'accountCancel' | 'withdraw' | 'intention'
  /** Answer of a picture captcha, for the purposes that have one. */
  key?: string
  code?: string
}

/** The button beside an SMS code's field. `problem` tells why no code can be sent yet; `disabled`: one is on its way. */
export function useSmsCode(request: () => Request, problem: () => string | undefined) {
  const { left, start } = useCountdown()
  const asked = ref(false)
  const disabled = computed(() => left.value > 0)
  const text = computed(() => (disabled.value ? `${left.value}s` : asked.value ? '重新发送' : '获取验证码'))

  const { run: send } = useOnce(async () => {
    const found = disabled.value ? '获取中,请勿重新获取' : problem()
    if (found) return void toast(found)
    try {
      const { message } = await registerVerify(request())
      void toast(message)
      asked.value = true
      start(PAUSE)
    } catch (error) {
      tellFailure(error)
    }
  })
  return reactive({ text, disabled, send })
}
export type SmsCode = ReturnType<typeof useSmsCode>
