/*
 * Reports one payment to the device bridge twice and, for a pickup, to the ERP as well; price and
 * way of payment come from the paid order, the product mostly from the page before.
 */
import type { PaidOrder } from '@/api/checkout'
import { ORDER_PAID_BY } from '@/api/codes'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { staticonEventPurchase, staticPay } from '@/services/deviceBridge'
import { uid } from '@/store/app'

/** Tells the operator of a payment; `goods` is what the page before knew of it. */
export function reportPaid(order_id: string, order: PaidOrder, goods: Record<string, unknown>) {
  const { pay_price, pay_type, erp_product_id: erp_id } = order
  const { product_type = '', product_name = '', product_id, product_num } = goods
  staticPay(order_id, pay_price, pay_type)
  // The count is sent as a whole number: "2" gives 2, and a missing one becomes NaN and then 0.
  staticonEventPurchase(
    product_type,
    product_name,
    product_id,
    Math.trunc(Number(product_num)) || 0,
    pay_type,
    pay_price,
  )
  if (pay_type !== ORDER_PAID_BY.pickup) return
  const action = { user: uid.value, action: 'buy_by_virtual', is_mh: 0, origin: 'order_pay_status' }
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, { ...action, erp_id, product_id })
}
