import type { ShopOrderState } from '@/api/shopOrders'

/** The states of a shop's orders, in the order in which they ask for work. */
export const STATES: { value: ShopOrderState; title: string }[] = [
  { value: 'unsent', title: '待发货' },
  { value: 'refund', title: '退款' },
  { value: 'unpaid', title: '待付款' },
  { value: 'sent', title: '已发货' },
  { value: 'done', title: '已完成' },
]
