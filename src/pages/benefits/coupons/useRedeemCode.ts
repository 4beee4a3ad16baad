import { ref } from 'vue'
import { UseCode } from '@/api/coupons'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { hasNoReply } from '@/platform/http'
import { openPage } from '@/platform/pages'

const LENGTH = 16

/** Codes of coupons are redeemed here, those of gift packages on the package's own page. */
export function useRedeemCode(isPackage: boolean, redeemed: () => unknown) {
  const code = ref('')
  const typing = ref(false)

  const { busy, run: redeem } = useSend(
    async () => {
      const given = code.value
      code.value = ''
      if (isPackage || given.includes('YHLB')) {
        typing.value = false
        return openPage('pages/coupon/index', { code: given, opt_type: 2 })
      }
      try {
        await UseCode({ code: given })
      } catch (error) {
        // Nobody refused the code: it can be sent again, and the coupon may be there already.
        if (hasNoReply(error)) {
          code.value ||= given
          redeemed()
        }
        throw error
      }
      void toast('兑换成功')
      typing.value = false
      redeemed()
    },
    { problem: () => (code.value.length === LENGTH ? undefined : '请输入正确的16位兑换码') },
  )
  return { code, typing, busy, redeem }
}
