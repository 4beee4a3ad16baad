/*
 * Checks the form, sends the new password with the SMS code and leaves the page after the server's
 * message. `problem` stops the sending at its first finding: the phone number, then the password,
 * then the code.
 */
import { computed, reactive } from 'vue'
import { registerForget } from '@/api/account'
import { useSend } from '@/composables/useSend'
import { phoneProblem, useSmsCode } from '@/composables/useSmsCode'
import { toast } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'

/** A new password, proved by an SMS code: for a forgotten one and for a change. */
export function usePasswordReset() {
  const form = reactive({ account: '', captcha: '', password: '' })
  const isFilled = computed(() => Boolean(form.account && form.captcha && form.password))
  const sms = useSmsCode(
    () => ({ phone: form.account, type: 'change_pwd', key: '', code: '' }),
    () => phoneProblem(form.account),
  )

  function problem() {
    const found = phoneProblem(form.account)
    if (found) return found
    if (form.password === '123456') return '您输入的密码过于简单'
    return form.captcha ? undefined : '请填写验证码'
  }

  const leave = useLeave()
  const { busy, run: reset } = useSend(
    async () => {
      const { account: phone, captcha: sms_code, password: pwd } = form
      // The form has a single password field, so its value also fills the confirmation.
      const { message } = await registerForget({ phone, sms_code, pwd, confirm_pwd: pwd })
      // The toast is awaited so that leaving starts only after it.
      await toast(message, { icon: 'success' })
      await leave()
    },
    { problem },
  )
  return { form, isFilled, sms, busy, reset }
}
