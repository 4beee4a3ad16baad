/*
 * Checks and redeems a 16-character code. `redeem` either sends it from here or, for packages,
 * hands it to the package page.
 */
import { ref } from 'vue'
import { UseCode } from '@/api/coupons'
import { couponClaim } from '@/composables/couponClaim'
import { useDeed } from '@/composables/useDeed'
import { openPage } from '@/platform/pages'

const LENGTH = 16

/** Codes of coupons are redeemed here, those of gift packages on the package's own page. */
export function useRedeemCode(isPackage: boolean, redeemed: () => unknown) {
  const code = ref('')
  const typing = ref(false)

  const { busy, run: send } = useDeed({
    about: () => `code ${code.value}`,
    problem: () => (code.value.length === LENGTH ? undefined : '请输入正确的16位兑换码'),
    send: () => UseCode.answer({ code: code.value }),
    ...couponClaim,
    success: '兑换成功',
    done() {
      code.value = ''
      typing.value = false
    },
    // A refusal empties the field but leaves `typing` on for another attempt.
    refused() {
      code.value = ''
      return false
    },
    renew: redeemed,
  })
  function redeem() {
    // A code of the wrong length goes to `send` even for packages, because `problem` there tells
    // the user.
    if (code.value.length !== LENGTH || !(isPackage || code.value.includes('YHLB'))) return send()
    // Copied first, since the field is emptied before the page opens.
    const given = code.value
    code.value = ''
    typing.value = false
    return openPage('pages/coupon/index', { code: given, opt_type: 2 })
  }
  return { code, typing, busy, redeem }
}
