/*
 * Puts states, refunds, shipping times and opening hours of orders into the words the buyer reads,
 * and answers a few questions on their state. Each function works from its argument alone, and a
 * state without a title gives ''. The list and the order's own page keep separate tables because
 * some states read differently there, so a new state has to be considered in both.
 */
import type { CartGoods } from '@/api/checkout'
import { ORDER_STATE, PRESELL_TYPE, PRODUCT_TYPE } from '@/api/codes'
import type { OrderProductRow, OrderRecord } from '@/api/orders'
import { isOn } from '@/utils/values'

/** How orders are spoken of. */

/** The final payment of a presale is due, or was missed. */
export const isRestDue = ({ activity_type, status }: OrderRecord) =>
  activity_type === PRODUCT_TYPE.presale && [ORDER_STATE.restDue, ORDER_STATE.restMissed].includes(status)
/**
 * Needs both a parcel that was sent and a delivery_type of 1 or 2, which may come as text.
 */
export const isTracked = ({ status, delivery_type }: OrderRecord) =>
  [ORDER_STATE.sent, ORDER_STATE.received, ORDER_STATE.done].includes(status) && [1, 2].includes(Number(delivery_type))

/**
 * Only these fields are asked for, so a partial record will do.
 */
type Order = Pick<OrderRecord, 'status' | 'delay_deliver' | 'count_down_desc'>
export function listTitle({ status, delay_deliver, count_down_desc }: Order): string {
  if (status === ORDER_STATE.unsent) return isOn(delay_deliver) ? '待发货（延迟合并发货）' : '待发货'
  // Without a countdown, trim() takes away the space that would be left behind 待收货.
  const titles: Record<number, string> = {
    [ORDER_STATE.sent]: `待收货 ${count_down_desc ?? ''}`.trim(),
    [ORDER_STATE.received]: '待评价',
    [ORDER_STATE.done]: '已完成',
    [ORDER_STATE.revoking]: '撤销审核中',
    [ORDER_STATE.refunded]: '交易关闭',
    [ORDER_STATE.revoked]: '交易关闭',
  }
  return titles[status] ?? ''
}

const REVOKED = '已为您撤销订单,感谢您的支持'
export function detailTitle({ status, order_type, orderProduct }: OrderRecord): string {
  // Built at each call, since two of the titles depend on the order; for a refunded one the first
  // goods decide between revoked and paid back.
  const titles: Record<number, string> = {
    [ORDER_STATE.unsent]: order_type === 1 ? '待核销' : '待发货',
    [ORDER_STATE.sent]: '待收货',
    [ORDER_STATE.done]: '已完成',
    [ORDER_STATE.joining]: '等待其他人参加拼团',
    [ORDER_STATE.revoking]: '撤销审核中',
    [ORDER_STATE.refunded]: isOn(orderProduct?.[0]?.is_revoke) ? REVOKED : '已为您退款,感谢您的支持',
    [ORDER_STATE.revoked]: REVOKED,
  }
  return titles[status] ?? ''
}

/** Something of it is asked back, and the merchant hasn't answered yet. */
export const isRefunding = ({ orderProduct }: Pick<OrderRecord, 'orderProduct'>) =>
  orderProduct.some(({ is_refund }) => [1, 4].includes(is_refund))

/**
 * The place in the list is is_refund. 0 gives '', which is falsy, so `listRefund` goes on to
 * is_revoke; any real refund text wins over 已取消.
 */
const LIST_REFUNDS = ['', '退款中', '部分退款', '全部退款', '退款中']
/** In the list; the order's own page tells less. */
export const listRefund = ({ is_refund, is_revoke }: OrderProductRow) =>
  LIST_REFUNDS[is_refund] || (isOn(is_revoke) ? '已取消' : '')
/**
 * Here 2 and 3 read the same, and is_revoke isn't looked at.
 */
export const detailRefund = ({ is_refund }: OrderProductRow) =>
  ['', '退款中', '已退款', '已退款', '退款中'][is_refund] ?? ''

/** When a presale is shipped. */
export function promiseOf({ productPresell }: CartGoods): string {
  if (!productPresell) return ''
  // Paid whole, with delivery_type 1 and 3 days, it reads 发货时间：支付成功后3天内. With another
  // delivery_type the days run from the end of the presale, however it is paid.
  const { presell_type, delivery_type, delivery_day } = productPresell
  const paid = presell_type === PRESELL_TYPE.whole ? '支付成功后' : '支付尾款后'
  return `发货时间：${Number(delivery_type) === 1 ? paid : '预售结束后'}${delivery_day}天内`
}

/**
 * The picture of the chosen variant goes first; an empty one is passed over too.
 */
export const pictureOf = ({ cart_info: { product, productAttr } }: OrderProductRow) =>
  productAttr?.image || product.image

/** "2023-05-01 10:00:00" reads 05月01日 10:00:00. */
export const dayLabel = (text: string) => text.replace(/\d+-(\d+)-(\d+)/, '$1月$2日')

/**
 * The place is the number of the day: 1 is 一, and 7 is 日.
 */
const WEEKDAYS = '零一二三四五六日'
export function openingHours({
  mer_take_day: days = [],
  mer_take_time: times = ['', ''],
}: Partial<NonNullable<OrderRecord['take']>>) {
  // Days 1 and 2 from 09:00 to 18:00 read 周一,周二,09:00-18:00. All seven become 每日：, and no days
  // give '' whatever the times are.
  const on = days.length === 7 ? '每日：' : days.map((day) => `周${WEEKDAYS[Number(day)]},`).join('')
  return days.length ? `${on}${times[0]}-${times[1]}` : ''
}
