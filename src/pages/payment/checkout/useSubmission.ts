/*
 * Takes an order from the button to the payment. press runs the checks, may first switch the page
 * to its paying step, and then calls the shared checkout, which is given create, refused, closed
 * and paid as callbacks. create builds the request from the purchase, the deduction and the fields
 * kept here. What happens on the way is reported, and leaving before the order is submitted counts
 * as a cancel.
 */
import { computed, ref, watch } from 'vue'
import { type OrderCreateRequest, orderCreateNoVerify } from '@/api/checkout'
import type { Plain } from '@/api/endpoint'
import { newtihuo } from '@/api/warehouse'
import { mallOrder } from '@/components/checkout/mallOrder'
import { mallCouponMap } from '@/components/checkout/prices'
import { showUnpaid } from '@/components/checkout/showUnpaid'
import { useCheckout } from '@/components/checkout/useCheckout'
import { useLater } from '@/composables/useLater'
import { modal, toast } from '@/platform/dialogs'
import { onUnload, redirectPage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { openTalk, tellTalk } from '@/services/floatingBall'
import { WAREHOUSE } from '@/services/openers'
import { uid } from '@/store/app'
import { hasEmoji } from '@/utils/text'
import { isGiven, isOn, sameId } from '@/utils/values'
import { hasDeposit } from './amounts'
import { reportGoods, reportLeaving, reportOrder } from './reports'
import type { Deduction } from './useDeduction'
import type { Purchase } from './usePurchase'
import type { Rules } from './useRules'

const NOTICE_READ = 'isVDTCheck'
const PARTNER = 'pelino'
const BALANCE = 'balance'
const TWO_TAPS = 600

/** From the press of the button to the order: what the mall adds to the one checkout. */
export function useSubmission(purchase: Purchase, rules: Rules, deduction: Deduction, origin = '') {
  const { mode, cart_id, product_key, check, groups, first, delivery } = purchase
  const { address } = delivery
  // False while the button only confirms the order, true once the next press is to pay.
  const paysNow = ref(false)
  const channel = ref(mode === 'pickup' ? 'storeItem' : '')
  const marks = ref<Record<string, string>>({})
  const receipt = ref<Plain>({})
  const hasReadNotice = ref(Boolean(getStorage(NOTICE_READ)))
  const hasAgreed = ref(false)
  // Set once the checks are passed, before the reminder and the payment, so that leaving from then
  // on isn't reported as a cancel.
  let isSubmitted = false
  /** The button that pays lies where the one before it was: a quick second tap isn't meant for it. */
  const isTurning = ref(false)
  const later = useLater()

  // Read anew at each call, because the first item comes with the price; until then the fields are
  // undefined, except is_manghe for a box.
  const goods = () => {
    const { product, cart_num } = first.value ?? {}
    return {
      product_type: product?.product_type,
      product_name: product?.store_name,
      product_id: product?.product_id,
      product_num: cart_num,
      is_manghe: mode === 'box' ? 1 : product?.is_manghe,
      erp_product_id: product?.erp_product_id === undefined ? undefined : String(product.erp_product_id),
    }
  }

  const follow = mallOrder(() => undefined, false, 'order_pay')
  // Members written after the spread replace those of mallOrder; paid still calls the replaced one
  // through follow.
  const checkout = useCheckout({
    ...follow,
    ...(mode === 'box' && { records: WAREHOUSE, recordsQuery: () => ({ pageType: 1 }) }),
    order: undefined,
    purchase: cart_id.join(','),
    note: () => ({ order_id: '', ...goods() }),
    async create(pay_type) {
      const reply = await (mode === 'pickup' ? newtihuo : orderCreateNoVerify).answer(request(pay_type))
      // The amount reported is the one after points, the same that the request carries.
      if (reply) reportOrder(reply, goods(), deduction.due.value)
      showUnpaid(reply)
      return reply
    },
    /** Price, stock or address may have changed meanwhile. */
    refused() {
      void purchase.confirm()
      return false
    },
    async closed(why) {
      // The message is awaited, so the page isn't left before it has been shown.
      await toast(why === 'cancelled' ? '订单已取消' : '订单超时未支付，已自动关闭')
      void purchase.leave()
    },
    async paid(order, open) {
      if (mode === 'pickup') reportGoods('iwant', goods(), isOn(goods().is_manghe) ? 'manghe' : 'iwant')
      await follow.paid(order, open)
      // Only a box bought from the partner's page is announced to the talk, 200 ms after the
      // common handling; the further arguments of setTimeout go to tellTalk.
      if (mode !== 'box' || origin !== PARTNER) return
      setTimeout(tellTalk, 200, 'manghePaySuccess', { is_manghe: 1, product_id: order.note?.product_id })
    },
  })
  const isFound = checkout.isOrdered // before a reload; what it costs stands in the list of orders
  watch(
    () => checkout.state,
    (state) => {
      if (state === 'outside') reportGoods('buy', goods())
      // An order created on this page may reach the waiting state too, but stays here; only one
      // found during setup is sent on to the list.
      if (state === 'waiting' && isFound) void redirectPage('pages/users/order_list/index', { fromPage: 'order_pay' })
    },
  )
  onUnload(() => {
    if (uid.value && !isSubmitted && first.value) reportLeaving(goods(), origin)
    if (origin === PARTNER) openTalk()
  })

  /** The star-card box has a notice of its own. */
  const needsNotice = computed(() => {
    const id = rules.config.value.manghe_star_card_id
    return isGiven(id) && sameId(id, first.value?.product.product_id)
  })

  // What stops either press, in the order in which the buyer can mend it. The last test also
  // guarantees the price that press then reads as defined.
  function refusal(): string | undefined {
    if (mode !== 'box' && !address.value?.address_id) return '请选择收货地址'
    if (needsNotice.value && !hasReadNotice.value) return '请同意购买须知'
    if (purchase.isChecking.value || deduction.due.value === undefined) return '价格确认中，请稍候'
    return undefined
  }

  // A pickup is paid from the balance whatever the channel is called.
  const takesBalance = () => mode === 'pickup' || channel.value === BALANCE

  // Asked only by the press that orders, since channel, agreement and remarks may still be filled
  // in after the first one. Tests of channel and balance are skipped when nothing is due.
  function orderRefusal(due: number): string | undefined {
    if (due > 0 && !channel.value) return '请选择支付方式'
    if (mode !== 'box' && check.value?.status !== 'finish') return '收货地址不在配送区域'
    if (hasDeposit(check.value!) && !hasAgreed.value) return '请阅读并勾选协议，否则无法进行操作'
    if (hasEmoji(Object.values(remarks())[0])) return '备注不允许输入表情！'
    // A balance that hasn't loaded gives NaN, and NaN < due is false, so it isn't mistaken for too
    // little.
    if (due > 0 && takesBalance() && Number(rules.user.value.now_money) < due) {
      return mode === 'pickup' ? '您的点券不足，请前往充值' : '点券不足！'
    }
    return undefined
  }

  // With 30 due in the mall, the first press only sets paysNow and the second one orders. A
  // pickup, or an order with nothing due, goes straight on to ordering.
  async function press() {
    const refused = refusal()
    if (refused) {
      // A refusal also helps on: without an address the chooser opens, and an unknown price that
      // nobody is fetching is asked for again, or the button would go on refusing.
      if (!address.value && mode !== 'box') delivery.choosing.value = true
      else if (deduction.due.value === undefined && !purchase.isChecking.value) void purchase.confirm()
      return void toast(refused)
    }
    setStorage(NOTICE_READ, 1)
    const due = deduction.due.value!
    if (!paysNow.value && mode !== 'pickup' && due > 0) {
      paysNow.value = true
      isTurning.value = true
      // press itself doesn't test isTurning; holding back taps for these 600 ms is up to the page.
      later(TWO_TAPS, () => {
        isTurning.value = false
      })
      if (mode === 'box') reportGoods(origin === PARTNER ? 'pk_confirm_pay' : 'confirm_pay', goods())
      return
    }
    const problem = orderRefusal(due)
    if (problem) return void toast(problem)
    isSubmitted = true
    if ((due > 0 && mode === 'pickup') || purchase.isPostageOnly) {
      // Declining the reminder ends the press before any order is created.
      if (!(await modal({ title: '温馨提醒', content: reminder() }))) return
    }
    // With nothing due no channel need be chosen, so the balance is named in its place.
    await checkout.pay(due > 0 ? channel.value : BALANCE)
  }

  function reminder(): string {
    const { postage_price = 0 } = check.value!
    const text = rules.texts.value?.THTIP ?? ''
    // The sentence on postage needs at least 2 to pay: 1.8 is floored to 1 and brings the plain
    // text, 8 brings both.
    if (Math.floor(Number(postage_price)) <= 1 || !takesBalance()) return text
    return `${text}\n本次提货将扣除${postage_price}点券用以支付运费！如点券不足，请先前往个人中心页面充值点券。`
  }

  // Blank remarks are dropped; the others go out as typed, since trimming serves the test alone.
  const remarks = () => Object.fromEntries(Object.entries(marks.value).filter(([, text]) => text.trim()))

  // Built when the order is created, so it takes the choices as they are then. The address is
  // certain by that time, because refusal lets only a box through without one, and a box sends 0.
  const request = (pay_type: string): OrderCreateRequest => ({
    cart_id,
    address_id: mode === 'box' ? 0 : address.value!.address_id,
    coupon: mallCouponMap(groups.value),
    pay_type,
    mark: remarks(),
    order_type: check.value!.order_type,
    take: groups.value.filter(({ isTake }) => isOn(isTake)).map(({ mer_id }) => mer_id),
    receipt_data: receipt.value,
    product_key,
    is_fast_group: 0,
    point: deduction.point.value,
    real_name_price: deduction.due.value,
  })

  return { checkout, paysNow, isTurning, channel, marks, receipt, needsNotice, hasReadNotice, hasAgreed, press }
}
export type Submission = ReturnType<typeof useSubmission>
