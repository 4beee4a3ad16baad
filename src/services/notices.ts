/*
 * Puts failures into a passing toast and coupon rules into a one-button dialog; callers get
 * nothing to await.
 */
import { modal, toast } from '@/platform/dialogs'
import { failureText } from '@/utils/values'

/** Says why something failed. */
export const tellFailure = (error: unknown, fallback?: string): void => void toast(failureText(error, fallback))

export const showCouponRules = (content: string) =>
  void modal({ title: '使用规则', content, confirmText: '关闭', showCancel: false })
