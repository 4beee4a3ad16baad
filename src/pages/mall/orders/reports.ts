/*
 * Goes through the orders and hands each one paid today to the device bridge, first as a payment,
 * then as a purchase. Nothing is remembered between calls, so the caller decides how often an
 * order is told.
 */
import type { OrderRecord } from '@/api/orders'
import { staticonEventPurchase, staticPay } from '@/services/deviceBridge'
import { isToday } from '@/utils/time'
import { isOn } from '@/utils/values'

const ALL = -1

/** Today's payments, for the statistics of the phone's plug-ins; among all orders only those of blind boxes. */
export function reportToday(orders: OrderRecord[], tab: number): void {
  for (const { group_order_id, pay_time, pay_price, pay_type, is_manghe, orderProduct } of orders) {
    if (!group_order_id || !pay_time || !isToday(pay_time) || (tab === ALL && !isOn(is_manghe))) continue
    staticPay(group_order_id, pay_price, pay_type)
    // Only the first goods are named, though pay_price is that of the order.
    const row = orderProduct?.[0]
    const { product_type, store_name, product_id } = row?.cart_info.product ?? {}
    const [type, name, id] = [product_type, store_name, product_id].map((value) => String(value ?? ''))
    staticonEventPurchase(type!, name!, id!, row?.product_num, pay_type, pay_price)
  }
}
