import { computed, reactive } from 'vue'
import { registerForget } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { phoneProblem, useSmsCode } from '@/composables/useSmsCode'
import { toast } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'
import { tellFailure } from '@/services/notices'

/** A new password, proved by an SMS code: for a forgotten one and for a change. */
export function usePasswordReset() {
  const form = reactive({ account: '', captcha: '', password: '' })
  const isFilled = computed(() => Boolean(form.account && form.captcha && form.password))
  const sms = useSmsCode(
    () => ({ phone: form.account, type: 'change_pwd', key: '', code: '' }),
    () => phoneProblem(form.account),
  )

  function problem() {
    if (form.password === '123456') return '您输入的密码过于简单'
    return form.captcha ? undefined : '请填写验证码'
  }

  const leave = useLeave()
  const { busy, run: registerReset } = useOnce(async () => {
    const found = phoneProblem(form.account) ?? problem()
    if (found) return void toast(found)
    const { account: phone, captcha: sms_code, password: pwd } = form
    try {
      const { message } = await registerForget({ phone, sms_code, pwd, confirm_pwd: pwd })
      await toast(message, { icon: 'success' })
      await leave()
    } catch (error) {
      tellFailure(error)
    }
  })
  return { form, isFilled, sms, busy, registerReset }
}
