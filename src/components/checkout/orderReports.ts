/*
 * Tells the statistics and the device bridge how an order's payment ended. The checkout asks
 * through `asks`, which fills a map shared with `paid`, so a payment is found only after asking
 * under the same `order_id`. Both outcomes end in `report`, which sends the purchase events for a
 * payment alone.
 */
import type { GroupOrderCheck } from '@/api/checkout'
import type { Id, Switch } from '@/api/endpoint'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { staticonEventPurchase, staticPay } from '@/services/deviceBridge'
import { uid } from '@/store/app'
import { isOn } from '@/utils/values'
import { groupCheck } from './asking'
import type { PaidOrder } from './settings'

export interface OrderGoods {
  product_type?: number | string
  product_name?: string
  product_id?: Id
  product_num?: number
  is_manghe?: Switch
  erp_product_id?: string
}
export type Origin = 'order_list' | 'order_pay'

/** For a checkout of orders that exist: what the operator's statistics hear of each, by the server's word on its payment. */
export function orderReports(origin: Origin) {
  const { payments, asks } = groupCheck()
  return {
    asks,
    /** Undefined for an order that was paid at once: nobody had to ask, and nothing is told. */
    paid(order: PaidOrder<OrderGoods>): GroupOrderCheck | undefined {
      // Keys are compared strictly: a payment kept under 5 isn't found under '5'.
      const payment = payments.get(order.order_id)
      if (payment) report(order, origin, payment)
      return payment
    },
    unpaid: (order: PaidOrder<OrderGoods>) => report(order, origin),
  }
}

function report({ order_id, channel, note }: PaidOrder<OrderGoods>, origin: Origin, payment?: GroupOrderCheck) {
  const { product_id, product_type, product_name, product_num, is_manghe, erp_product_id } = note!
  // Once there is a payment, the note's own `is_manghe` no longer counts.
  const isBox = isOn(payment ? payment.collageOrder?.is_manghe : is_manghe)
  // Product 12 goes out as `rkbox_12` if it is a box, else under its `erp_product_id`.
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
    user: uid.value,
    action: payment ? 'pay' : 'pay_fail',
    is_mh: isBox ? 1 : 0,
    product_id,
    erp_id: isBox ? `rkbox_${product_id}` : payment ? payment.erp_product_id : erp_product_id,
    origin,
  })
  if (!payment) return
  const price = payment.pay_price
  // A missing value becomes '', not 'undefined'; 12 becomes '12'.
  const [type, name, id] = [product_type, product_name, product_id].map((value) => String(value ?? ''))
  staticPay(order_id, price, channel)
  staticonEventPurchase(type, name, id, product_num, channel, price)
  erpTrigger(ERP_ACTION.USER_RECHARGE, { user: uid.value, price, type: channel, order: payment.group_order_sn })
}
