/*
 * Carries a prepared purchase through the shared checkout: it builds the order for the chosen
 * channel, answers refusals and opens the reveal once the order is paid. `buy` comes first and
 * either pays from the balance at once or lets the buyer choose a channel, which then reaches
 * `pay`. The checkout calls back into `create`, `refused`, `paid` and `closed`. Counts, coupon and
 * total are read from `order` at the moment of a request, and whether an order exists flows back
 * into `order.frozen`, which stops further edits.
 */
import { ref, watch } from 'vue'
import { unlockFuBox } from '@/api/breaks'
import { buyStoreItemNoVerify, type OrderCreateRequest, orderCreateNoVerify, orderPay } from '@/api/checkout'
import { PAID_WITH, REFUSED } from '@/api/codes'
import type { Envelope } from '@/api/endpoint'
import { bookedAtOnce } from '@/components/checkout/answers'
import { ORDER_STATUS } from '@/components/checkout/asking'
import { POINTS } from '@/components/checkout/channels'
import { couponMap } from '@/components/checkout/prices'
import type { Closing } from '@/components/checkout/settings'
import { useCheckout } from '@/components/checkout/useCheckout'
import { HTTP_REQUEST_URL } from '@/config/app'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { onSystemBack } from '@/platform/pages'
import { breakPages } from '@/services/breakPages'
import { openReveal } from '@/services/openers'
import { pause } from '@/utils/time'
import type { BreakOrder } from './useBreakOrder'

/**
 * The longest that leaving the page waits for the chosen boxes to be released, in the unit that
 * `pause` takes.
 */
const RELEASE_TIME = 4000

/** From the press of the pay button to the reveal: what a break adds to the checkout. */
export function useOrderPayment(order: BreakOrder) {
  const isAnonymous = ref(false)
  const hasReadNotes = ref(false)
  /** Others took the chosen boxes, and the buyer is content with any. */
  let takesAnyBoxes = false
  const type = order.isLuckyBox ? 1 : 0

  const checkout = useCheckout({
    purchase: order.cartId,
    records: breakPages(type).records,
    asks: order.isLuckyBox ? { ...ORDER_STATUS, times: 2 } : ORDER_STATUS,
    note: () => order.shares.value,
    create: (channel) =>
      channel === POINTS.value ? bookedAtOnce(buyWithPoints()) : orderCreateNoVerify.answer(request(channel)),
    // `type` is the payment channel here and hides the 1 or 0 above.
    repay: (id, type) => orderPay.answer(id, { type, return_url: `${HTTP_REQUEST_URL}/mo_pay.html` }),
    refused,
    closed,
    // The noted count goes to the reveal; without a note, the count that the page shows now takes
    // its place.
    paid: ({ order_id, channel, note: num = order.shares.value }, open) =>
      openReveal(
        {
          num,
          product_id: order.productId,
          order_id,
          pay_type: channel === POINTS.value ? PAID_WITH.points : PAID_WITH.money,
          form: 1,
          ...(order.isLuckyBox && { type: 1 }),
        },
        open,
      ),
  })
  // `sync` sets the flag before the code that changed `isOrdered` goes on, so `edit` and
  // `fitCounts` can't act on an ordered purchase in between; `immediate` covers an order that is
  // there from the start.
  watch(
    () => checkout.isOrdered,
    (isOrdered) => {
      order.frozen.value = isOrdered
    },
    { immediate: true, flush: 'sync' },
  )

  // --- The press ---

  function buy() {
    if (order.isLimited.value) return
    if (!hasReadNotes.value) return void toast('请仔细阅读并勾选购买须知')
    const price = order.item.value.total_price
    // `Number` turns null and an empty string into 0, so both are ruled out first: '0.00' costs
    // nothing, an unknown price doesn't.
    const costsNothing =
      !order.isLuckyBox && price !== undefined && price !== null && price !== '' && Number(price) <= 0
    if (order.isFree || costsNothing) return void checkout.pay('balance')
    if (order.total.value !== undefined) checkout.choosesChannel = true
    else {
      // A failed check leaves the total undefined, so this press asks the server again and a later
      // one can go on.
      void toast('价格确认中，请稍候')
      void order.checkPrices()
    }
  }

  async function pay(channel: string) {
    const isNew = checkout.state === 'choosing'
    // Points don't depend on the total in money, so a new order with them skips the price and
    // coupon checks below.
    if (channel === POINTS.value && isNew) return checkout.pay(POINTS.value)
    if (order.total.value === undefined) return void toast('价格确认中，请稍候')
    if (isNew && order.losesCoupon.value) {
      if (!(await modal({ content: '优惠券面值大于订单金额，是否消耗此优惠继续支付？' }))) return
    }
    // A coupon can bring the total down to 0; then the balance is used, whichever channel was
    // tapped.
    return checkout.pay(order.total.value <= 0 ? 'balance' : channel)
  }

  // --- The order ---

  function buyWithPoints() {
    const { way, teamChoice, productId, address, shares } = order
    const byTeam = way.value === 'teams'
    // With teams the counts travel in `team_info`: 2 shares of one and 3 of another send `num` 1,
    // while a plain purchase of 5 sends 5.
    return buyStoreItemNoVerify.answer({
      product_id: productId,
      address_id: address.value?.address_id,
      num: byTeam ? 1 : shares.value,
      is_xuandui_page: byTeam ? 1 : 0,
      is_anonymous_buy: isAnonymous.value ? 1 : 0,
      ...(byTeam && { team_info: teamChoice() }),
      ...boxChoice(),
    })
  }

  // Read anew for each request, so one that is repeated after the buyer accepted random boxes
  // carries the 1.
  const boxChoice = () => ({
    ...(order.boxes && { select_number: order.boxes }),
    ...(order.isLuckyBox && { is_random_select_fu_box: takesAnyBoxes ? (1 as const) : (0 as const) }),
  })

  function request(pay_type: string): OrderCreateRequest {
    // An undefined or null price counts as 1 and so doesn't make the order free. A free one sends
    // no coupons and a real price of 0.
    const isPriceless = order.isFree || (!order.isLuckyBox && Number(order.item.value.total_price ?? 1) <= 0)
    return {
      cart_id: [order.cartId],
      address_id: order.address.value?.address_id ?? null,
      coupon: isPriceless ? { product: [], general: '' } : couponMap(order.entries.value, order.productId),
      pay_type,
      mark: {},
      order_type: order.check.value?.order_type ?? 0,
      take: [],
      receipt_data: {},
      product_key: order.productKey,
      is_fast_group: 0,
      is_anonymous_buy: isAnonymous.value ? 1 : 0,
      ...(!order.isLuckyBox && { is_xuandui_page: order.way.value === 'teams' ? 1 : 0 }),
      real_name_price: isPriceless ? 0 : (order.total.value ?? 0),
      ...(order.isFree && { act_id: order.activityId }),
      ...boxChoice(),
    }
  }

  /** Others may have been quicker: what is left of the choice can still be bought. */
  async function refused({ status, message }: Envelope, channel: string) {
    if (status === REFUSED.boxesTaken) {
      const question = { content: '选择的盒子已被抢，是否随机选盒？', confirmText: '随机选盒', cancelText: '返回重选' }
      takesAnyBoxes = await modal(question)
      if (takesAnyBoxes) return 'again'
      void order.goBack()
    } else if (await order.fitStock()) {
      // Stock is fitted before the sold-out status is looked at, since part of the choice may
      // remain: of 5 shares with 3 left, the cart now holds 3. The channel choice closes, and the
      // buyer has to press again for the new count.
      checkout.choosesChannel = false
    } else if (status === REFUSED.soldOut) {
      await modal({ content: message, confirmText: '返回重选', showCancel: false })
      void order.goBack()
    } else {
      const isShort = order.way.value === 'coupon' && message?.includes('库存不足') // nobody can lower this count
      const told = toast(isShort ? '剩余数量已不足以使用此优惠券' : message || '请求失败，请稍后重试')
      // These purchases stay on the page after the message; the others go back once the toast's
      // promise has settled.
      if (order.isLuckyBox || order.isFree || channel === POINTS.value) return true
      await told
      void order.goBack()
    }
    return true
  }

  async function closed(why: Closing) {
    const again = order.boxes
      ? { content: '超时未支付，请重新选择盒子', confirmText: '返回重选' }
      : { content: '超时未支付，请重新下单', confirmText: '返回' }
    // Only an expired order is explained; other reasons for closing go straight back.
    if (why === 'expired') await modal({ ...again, showCancel: false })
    void order.goBack()
  }

  onSystemBack(async () => {
    // Without boxes, with an order already made or while the checkout is busy, there is no choice
    // to give up and no question is asked.
    if (!order.boxes || order.frozen.value || checkout.busy) return false
    const content = '返回后，您当前选中的盒子将不再保留'
    if (await modal({ title: '提示', content, confirmText: '继续支付', cancelText: '返回' })) return true
    // The holds run out by themselves, so a failed release doesn't keep the buyer here.
    const release = () => unlockFuBox({ product_id: order.productId, select_number: order.boxes! })
    await whileLoading(() => Promise.race([release(), pause(RELEASE_TIME)]), '请稍等').catch(() => {})
    return false
  })

  return { checkout, isAnonymous, hasReadNotes, buy, pay }
}
