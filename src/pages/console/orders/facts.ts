/*
 * Turns a shop order into labelled rows for the fact list, in three independent groups: the order
 * itself, its amounts and its delivery.
 */
import type { ShopOrderRecord } from '@/api/shopOrders'
import type { Fact } from '@/components/FactList.vue'
import { yuan } from '@/utils/money'
import { isOn } from '@/utils/values'

export const factsOf = (order: ShopOrderRecord): Fact[] => [
  { name: '订单编号：', value: order.order_sn, copies: '复制' },
  { name: '下单时间：', value: order.create_time },
  { name: '支付状态：', value: isOn(order.paid) ? '已支付' : '未支付' },
  { name: '支付方式：', value: order.pay_type_name, stays: true },
  { name: '买家留言：', value: order.mark, stays: true },
]
export const amountsOf = (order: ShopOrderRecord): Fact[] => [
  { name: '支付金额：', value: yuan(order.total_price) },
  { name: '优惠券抵扣：', value: `-${yuan(order.coupon_price)}` },
  { name: '运费：', value: yuan(order.pay_postage) },
  { name: '实付款：', value: yuan(order.pay_price), total: true },
]
export function shippingOf({ delivery_type, delivery_name, delivery_id }: ShopOrderRecord): Fact[] {
  // The same two fields hold a courier's name and phone for 'send', and a carrier and parcel
  // number otherwise. Any other delivery type, even a missing one, therefore reads as express.
  const isSent = delivery_type === 'send'
  return [
    { name: '配送方式：', value: isSent ? '送货' : '快递' },
    { name: isSent ? '送货人：' : '快递公司：', value: delivery_name },
    { name: isSent ? '送货人电话：' : '快递单号：', value: delivery_id, copies: '复制' },
  ]
}
