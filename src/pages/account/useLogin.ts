/*
 * Drives the login page in its two modes, SMS code and password. `submit` checks the fields of the
 * current mode, then the consent, then sends the matching request; both replies end in
 * `finishLogin`, which stores the login before it leaves the page. The invitation code in the
 * cache goes along with either request.
 */
import { reactive, ref } from 'vue'
import { type LoginReply, loginH5, loginMobile } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { codeProblem, phoneProblem, useSmsCode } from '@/composables/useSmsCode'
import { CHANNEL } from '@/config/app'
import { KEYS } from '@/config/keys'
import { cache } from '@/platform/cache'
import { toast } from '@/platform/dialogs'
import { keepLogin } from '@/services/login'
import { tellFailure } from '@/services/notices'
import { leaveLogin } from '@/services/session'

const NO_PHONE = '请输入手机号码'
const NOT_AGREED = '请勾选《服务协议》与《隐私条款》'

/** Both forms of the login page. They share `account`, so that a change of the form keeps what was typed. */
export function useLogin() {
  const form = reactive({ account: '', captcha: '', password: '', isAgree: false })
  const mode = ref<'captcha' | 'password'>('captcha')

  // Both arguments are functions, so they read the account as it stands when they are called, not
  // as it was at setup.
  const sms = useSmsCode(
    () => ({ phone: form.account, type: 'login', key: '', code: '' }),
    () => phoneProblem(form.account, NO_PHONE),
  )

  /** True once the user has ticked the agreements; tells him otherwise. */
  function agreed(): boolean {
    if (!form.isAgree) void toast(NOT_AGREED)
    return form.isAgree
  }

  // Returns the first problem found, or undefined. An account takes 5 to 16 letters, digits or
  // underscores: "abcd" is too short and "abc-de" fails for its dash.
  function accountProblem() {
    if (!form.account) return '请输入账号'
    if (!/^\w{5,16}$/.test(form.account)) return '请输入正确的账号'
    return form.password ? undefined : '请输入密码'
  }

  // `send` is a function so that no request starts before the fields and the consent have passed.
  // `finishLogin` stands inside the try as well, so its failures are told to the user too.
  async function logIn(problem: string | undefined, send: () => Promise<{ data: LoginReply }>) {
    if (problem) return void toast(problem)
    if (!agreed()) return
    try {
      await finishLogin((await send()).data)
    } catch (error) {
      tellFailure(error)
    }
  }

  const spread = () => cache.get(KEYS.SPREAD)
  const { busy, run: submit } = useOnce(() => {
    const { account, captcha, password } = form
    return mode.value === 'captcha'
      ? logIn(phoneProblem(account, NO_PHONE) ?? codeProblem(captcha), () =>
          loginMobile({ phone: account, sms_code: captcha, spread: spread() }),
        )
      : logIn(accountProblem(), () => loginH5({ account, password, spread: spread() }))
  })

  function show(next: typeof mode.value) {
    if (CHANNEL === 'huawei') form.isAgree = false // that store wants the consent with each form
    mode.value = next
  }

  return { form, mode, sms, agreed, busy, submit, show }
}

export async function finishLogin(reply: LoginReply): Promise<void> {
  keepLogin(reply)
  await leaveLogin()
}
