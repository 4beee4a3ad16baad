/*
 * Turns an order record into two lists of labelled rows, one on delivery and payment, one on the
 * amounts. Apart from the courier's rows, a row without a value stays in the list with an empty
 * text or undefined, so whoever shows the facts has to deal with it.
 */
import { PRODUCT_TYPE } from '@/api/codes'
import type { OrderRecord } from '@/api/orders'
import type { Fact } from '@/components/FactList.vue'
import { yuan } from '@/utils/money'
import { isGiven, isOn } from '@/utils/values'

/**
 * Compared after Number(), so a delivery_type of "2" counts too.
 */
const BY_HAND = 2

export const factsOf = (order: OrderRecord): Fact[] => [
  ...(Number(order.delivery_type) === BY_HAND
    ? [
        { name: '配送方式：', value: '送货' },
        { name: '配送员：', value: order.delivery_name },
        { name: '联系电话：', value: order.delivery_id },
      ]
    : []),
  { name: '订单编号：', value: order.order_sn, copies: '复制' },
  { name: '下单时间：', value: order.create_time },
  { name: '支付状态：', value: '已支付' },
  { name: '支付时间：', value: order.pay_time },
  { name: '支付方式：', value: order.pay_type_name, stays: true },
  { name: '买家留言：', value: order.mark },
]

/**
 * A missing, zero or unreadable amount gives '', so that no deduction of nothing is shown.
 */
const off = (amount: OrderRecord['coupon_price'] | undefined) => (Number(amount) ? `-${yuan(amount)}` : '')

export function amountsOf(order: OrderRecord): Fact[] {
  const hasPostage = order.order_type !== 1 && Number(order.pay_postage) > 0
  // A presale takes its sum from another field than the other orders.
  const paid = order.activity_type === PRODUCT_TYPE.presale ? order.presell_price : order.pay_price
  return [
    { name: '运费：', value: hasPostage ? `+${yuan(order.pay_postage)}` : '' },
    { name: '优惠券抵扣：', value: isGiven(order.coupon_id) ? `-${yuan(order.coupon_price)}` : '' },
    { name: '立减优惠：', value: off(order.purchase_discount) },
    { name: '积分抵扣：', value: off(order.point_price) },
    { name: '实付款：', value: yuan(paid), total: true },
    { name: '商家备注：', value: isOn(order.is_abnormal) ? order.remark : '' },
  ]
}
