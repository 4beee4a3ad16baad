import { computed, ref, shallowRef, watch } from 'vue'
import type { OrderCheckGroup } from '@/api/checkout'
import { useChoice } from '@/composables/useChoice'
import { toast, whileLoading } from '@/platform/dialogs'
import { onShow, useLeave } from '@/platform/pages'
import { toLogin } from '@/services/session'
import { isLogin } from '@/store/app'
import { sameId } from '@/utils/values'
import { hasDeposit } from './amounts'
import { useChannels } from './useChannels'
import { useDeduction } from './useDeduction'
import { usePurchase } from './usePurchase'
import { useRules } from './useRules'
import { useSubmission } from './useSubmission'

const NEW_BUYERS_COUNT = 3
/** What their box saves besides the server's discount. */
const NEW_BUYERS_BONUS = 68.99

/** An order of the mall from its cart to its payment, for the pages that show it. */
export function useOrderPage(query: Record<string, string>) {
  const { origin, cartId } = query
  const rules = useRules()
  const purchase = usePurchase(query)
  const deduction = useDeduction(purchase, rules)
  const submission = useSubmission(purchase, rules, deduction, origin)
  const { mode, first, delivery, groups } = purchase
  const { checkout, channel } = submission
  const channels = useChannels(channel, mode === 'pickup', origin !== 'pelino')
  /** A box is ordered without one. */
  const hasAddress = computed(() => mode === 'box' || Boolean(delivery.address.value?.real_name))
  const leave = useLeave()

  if (!cartId) void toast('请选择要购买的商品').then(leave)
  else if (!isLogin.value) toLogin()

  onShow(async () => {
    if (!cartId || !isLogin.value) return
    void rules.loadConfig()
    void rules.loadUser()
    void channels.load()
    if (checkout.isOrdered) return // its price stands
    const load = async () => {
      if (mode !== 'box') await delivery.load()
      await purchase.confirm()
    }
    await (purchase.check.value ? load() : whileLoading(load))
  })

  /** The box for new buyers comes in threes; asked for once, or a server that says no would be asked for ever. */
  const isForNewBuyers = () => {
    const id = Number(rules.config.value.new_user_manghe_id)
    return id > 0 && sameId(id, first.value?.product.product_id)
  }
  let isSet = false
  watch([first, rules.config], () => {
    if (isSet || !purchase.canCount || !isForNewBuyers() || Number(first.value?.cart_num) === NEW_BUYERS_COUNT) return
    isSet = true
    void purchase.setCount(NEW_BUYERS_COUNT)
  })
  watch(purchase.check, (check) => {
    if (check && hasDeposit(check)) void rules.loadAgreement()
  })

  const { sheet, ask } = useChoice()
  async function chooseDelivery(group: OrderCheckGroup) {
    const ways = [
      { text: '快递配送', value: 0 as const },
      { text: `到店自提 · ${group.take?.mer_take_name ?? ''}`, value: 1 as const },
    ]
    const isTake = await ask('配送方式', ways)
    if (isTake !== undefined) purchase.takeDelivery(group, isTake)
  }

  const choosesCoupon = ref(false)
  const couponsOf = shallowRef<OrderCheckGroup>()
  function chooseCoupon(group: OrderCheckGroup) {
    deduction.forget()
    couponsOf.value = group
    choosesCoupon.value = true
  }

  return {
    hasAddress,
    rules,
    purchase,
    deduction,
    submission,
    channels: channels.rows,
    /** Up to so many; undefined where the count stands. */
    most: () =>
      purchase.canCount && !checkout.isOrdered && !isForNewBuyers() && !submission.needsNotice.value
        ? purchase.most
        : undefined,
    bonus: () => (mode === 'box' && isForNewBuyers() ? NEW_BUYERS_BONUS : 0),
    deliverySheet: sheet,
    chooseDelivery,
    choosesCoupon,
    couponsOf,
    chooseCoupon,
    setCount(count: number) {
      deduction.forget()
      return purchase.setCount(count)
    },
    /** What points take off the only part there is; with several it shows in the total alone. */
    off: () => (groups.value.length === 1 && deduction.isUsed.value ? deduction.worth.value : 0),
  }
}
export type OrderPage = ReturnType<typeof useOrderPage>
