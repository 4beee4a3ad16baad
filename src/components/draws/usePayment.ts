/*
 * Takes a draw purchase from the pay button to the outcome. `submit` tests the buyer's choice
 * against the current prices and hands a channel to the checkout, which gets its callbacks here
 * for creating the order and for each way it can end. Points have a request of their own; other
 * channels go through `order`.
 */
import { buyStoreItemNoVerify, orderCreateNoVerify } from '@/api/checkout'
import type { Amount } from '@/api/endpoint'
import type { PayChannel } from '@/api/shared'
import { bookedAtOnce } from '@/components/checkout/answers'
import { groupCheck } from '@/components/checkout/asking'
import { isPoints, POINTS } from '@/components/checkout/channels'
import { couponMap } from '@/components/checkout/prices'
import { showUnpaid } from '@/components/checkout/showUnpaid'
import { useCheckout } from '@/components/checkout/useCheckout'
import { toast } from '@/platform/dialogs'
import { setStorage } from '@/platform/storage'
import { times } from '@/utils/money'
import { keysOf } from './keys'
import { KINDS, type Purchase } from './kinds'
import { purchaseReports } from './reports'
import type { Prices } from './usePrices'
import type { DrawsOrdered } from './useWaitingOrder'

interface Ends {
  /** An order goes out: from here on something may have been bought. */
  ordered: () => void
  bought: () => void
  missed: () => void
  /** There is an order, and the server knows of no payment yet. */
  unpaid: () => void
}

/** Draws of a pool are opened on its own page as soon as they are paid, and a round has its own list of keys. */
function whereToldOf({ kind, product, sale }: Purchase) {
  if (kind === 'pool')
    return { records: 'pages/reward/reward', recordsQuery: { product_id: product.product_id } } as const
  if (kind === 'chicken')
    return { records: 'pages/users/kunorderdetail/index', recordsQuery: { id: sale.schedule_id } } as const
}

/** From the press of the pay button to the server's word. */
export function usePayment(purchase: Purchase, prices: Prices, ends: Ends) {
  const { kind, cart_id, product, sale, memory } = purchase
  const reports = purchaseReports(purchase)
  const { payments, asks } = groupCheck()

  const checkout = useCheckout({
    purchase: String(cart_id),
    records: KINDS[kind].records,
    tells: whereToldOf(purchase),
    ...(kind !== 'pool' && { lost: ends.unpaid }),
    // Reads the prices when called, because count and coupon can change after setup. The price
    // falls back to 0, as points can be spent before one is known.
    note: (): DrawsOrdered => ({
      draws_of: product.product_id,
      price: prices.toPay.value ?? 0,
      points: times(product.sell_price, prices.count.value),
      keys: keysOf(purchase, prices.count.value),
    }),
    create(channel) {
      // Comes before the request, so it holds even if the reply is lost.
      ends.ordered()
      return channel === POINTS.value ? bookedAtOnce(buyWithPoints()) : order(channel)
    },
    asks,
    paid({ order_id, channel }) {
      const payment = payments.get(order_id)
      // Without a recorded payment only the report is dropped; the buyer still gets the draws.
      if (payment) reports.paid(payment, channel)
      ends.bought()
    },
    unpaid() {
      reports.act('pay_fail')
      void toast('暂未查询到付款')
      ends.unpaid()
    },
    refused() {
      // Clears `toPay` until the new answer arrives, so `submit` turns down other channels than
      // points meanwhile.
      void prices.check()
      ends.missed()
      return false
    },
  })

  const buyWithPoints = () =>
    buyStoreItemNoVerify.answer({
      num: prices.count.value,
      product_id: product.product_id,
      schedule_id: sale.schedule_id ?? '',
    })

  async function order(pay_type: string) {
    // Set whenever `toPay` is, which `submit` has tested; a later check replaces the entry but
    // never clears it.
    const entry = prices.entry.value!
    const reply = await orderCreateNoVerify.answer({
      cart_id: [cart_id],
      address_id: 0,
      coupon: couponMap([entry], product.product_id),
      pay_type,
      mark: {},
      order_type: prices.orderType.value,
      take: [],
      receipt_data: {},
      product_key: 'no',
      is_fast_group: 0,
      point: 0,
      real_name_price: prices.toPay.value,
    })
    if (reply?.status === 200) reports.ordered(reply, prices.count.value, entry.order.pay_price)
    showUnpaid(reply)
    return reply
  }

  /** `money`: the buyer's balance, where it is known. */
  async function submit(channel: PayChannel | undefined, money?: Amount) {
    if (!memory.hasAgreed) return void toast('请先同意购买须知')
    // Leaves before the price, limit and balance tests, which concern money only.
    if (isPoints(channel)) return checkout.pay(POINTS.value)
    const amount = prices.toPay.value
    if (amount === undefined) return void toast('价格确认中，请稍候')
    // A missing or zero limit means none. With a limit of 500, exactly 500 passes and 500.01
    // doesn't.
    if (Number(channel?.pay_limit) > 0 && amount > Number(channel?.pay_limit)) return void toast('超过单笔最大限额')
    // `memory` is shared by the page's purchases, so this is reported once per page, not per
    // press.
    if (amount > 0 && !memory.isReported) {
      memory.isReported = true
      reports.act('confirm_pay')
    }
    if (amount > 0 && !channel) return void toast('请选择支付方式')
    // An undefined balance becomes NaN, which is never less than the total, so it doesn't stop the
    // purchase.
    if (channel?.value === 'balance' && Number(money) < prices.total.value!) return void toast('点券不足！')
    setStorage('isVDTCheck', 1)
    // Nothing left to pay goes out as 'balance', whatever was chosen: a total of 8 with a discount
    // of 10 gives 0.
    return checkout.pay(amount > 0 ? channel!.value : 'balance')
  }

  return { checkout, submit }
}
