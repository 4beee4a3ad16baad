/*
 * Works out how many points an order may take and what is left to pay after them. The amount
 * follows the total, the buyer's points and a typed count, but lowers the price only once toggle
 * has switched it on. The figures are computed, so a new price or new rules reach them without a
 * call.
 */
import { computed, ref } from 'vue'
import { toast } from '@/platform/dialogs'
import { isOn } from '@/utils/values'
import { lessPoints, pointsFor, takenPoints, worthOf } from './points'
import type { Purchase } from './usePurchase'
import type { Rules } from './useRules'

/** Points that take something off the total. */
export function useDeduction({ mode, first, total, due, isPostageOnly }: Purchase, { config, user, points }: Rules) {
  const isTaken = ref(false)
  const typed = ref<number>()
  const own = computed(() => Number(user.value.total_point) || 0)
  // A missing limit or a missing figure of the buyer counts as 0, so without a limit the last test
  // passes.
  const isOffered = computed(
    () =>
      mode !== 'pickup' &&
      !isPostageOnly &&
      isOn(first.value?.product.is_point_buy) &&
      points.value.isOn &&
      (Number(user.value.pay_price_220324) || 0) >= (Number(config.value.qudou_buy_amount_limit) || 0),
  )
  const amount = computed(() =>
    isOffered.value ? pointsFor(total.value ?? 0, own.value, points.value, typed.value) : 0,
  )
  // isTaken outlives a price change, so the amount is tested as well: at 0 points nothing is taken
  // off.
  const isUsed = computed(() => isTaken.value && Number(amount.value) > 0)

  return {
    isOffered,
    isUsed,
    own,
    points: amount,
    worth: computed(() => worthOf(amount.value, points.value.rate)),
    /** Points that pay part of the order; 0 without any. */
    point: computed(() => (isUsed.value ? amount.value : 0)),
    /** What is left to pay. */
    due: computed(() => {
      // An unknown price has to stay undefined, for the submission refuses on that; 0 would pass
      // for an order with nothing to pay.
      if (due.value === undefined) return undefined
      return isUsed.value ? lessPoints(Number(due.value), amount.value, points.value.rate) : Number(due.value)
    }),
    toggle() {
      if (Number(amount.value) <= 0) return void toast('您的趣豆不足以抵扣')
      isTaken.value = !isTaken.value
    },
    type(count: number) {
      // At 500 points for one yuan, 1300 typed points become 1000, if the buyer has them and the
      // total takes as many.
      typed.value = takenPoints(count, (total.value ?? 0) * points.value.rate, own.value, points.value.rate)
    },
    /** Another price: typed points belong to the former one. */
    forget() {
      typed.value = undefined
    },
  }
}
export type Deduction = ReturnType<typeof useDeduction>
