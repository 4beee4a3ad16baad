/*
 * Guides the user through deleting the account: consent, phone number and SMS code are checked, a
 * dialog asks once more, and then open orders are looked for before the server is told to delete.
 * The SMS button and the final button share the same form and checks.
 */
import { reactive } from 'vue'
import { getOrderList } from '@/api/order'
import { delAccount } from '@/api/user'
import { useOnce } from '@/composables/useOnce'
import { codeProblem, phoneProblem, useSmsCode } from '@/composables/useSmsCode'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { relaunch } from '@/platform/pages'
import { LOGIN_PAGE } from '@/services/login'
import { endLogin, refreshUser, requireLogin } from '@/services/session'
import { userInfo } from '@/store/app'

/** Orders waiting to be sent, and on their way. */
const UNFINISHED = [0, 1]

export function useCancellation() {
  const form = reactive({ isCheck: false, account: '', captcha: '' })
  // Fetches the user anew because `ownerProblem` compares with the stored account; if that fails,
  // the stored one is used.
  if (requireLogin()) refreshUser().catch(() => {})

  const consentProblem = () => (form.isCheck ? undefined : '请先同意资源放弃资产申请')
  const numberProblem = () => phoneProblem(form.account, '请输入账号绑定的手机号码')
  // A missing account becomes '', which an empty field would equal, but `numberProblem` runs
  // earlier in both chains and stops that.
  const ownerProblem = () => (form.account === String(userInfo.value.account ?? '') ? undefined : '账号绑定手机不一致')

  const sms = useSmsCode(
    () => ({ phone: form.account, type: 'accountCancel' }),
    () => consentProblem() ?? numberProblem() ?? ownerProblem(),
  )

  async function hasUnfinished(): Promise<boolean> {
    for (const status of UNFINISHED) {
      // One entry is enough, since just the count matters.
      const { data } = await getOrderList({ status, page: 1, limit: 1 })
      if (Number(data?.count ?? 0) > 0) return true
    }
    return false
  }

  async function leaveForGood() {
    const unfinished = await hasUnfinished()
    if (unfinished) return void toast('账户内有未完成的订单,请前往仓库查看')
    try {
      await delAccount({ phone: form.account, sms_code: form.captcha })
    } catch {
      return void toast('账号异常,请联系官方处理')
    }
    // Reached after a successful deletion alone; a failure returns above and leaves the user
    // logged in.
    endLogin()
    void toast('注销成功')
    await relaunch(LOGIN_PAGE)
  }

  const { run: onCancel } = useOnce(async () => {
    const problem = consentProblem() ?? numberProblem() ?? codeProblem(form.captcha) ?? ownerProblem()
    if (problem) return void toast(problem)
    const sure = await modal({
      title: '温馨提醒',
      content: '同一个手机号/微信号注销2次之后，将不能再重新注册!请您谨慎使用注销行为!',
      confirmColor: '#50B933',
    })
    if (sure) await whileLoading(leaveForGood).catch(() => {})
  })
  return { form, sms, onCancel }
}
