import type { OrderPayResult } from '@/api/checkout'
import type { Answer } from '@/api/request'
import { openPage } from '@/platform/pages'

const NOT_PAID = ['ORDER_EXIST', 'EXTEND_ORDER', 'PAY_ERROR']

/** There is an order, but this payment came to nothing: the page of its payment says why, and leads on to it. */
export function showUnpaid(reply: Answer<OrderPayResult>): void {
  const { status = '', result } = reply?.data ?? {}
  if (result?.order_id && NOT_PAID.includes(status)) {
    void openPage('pages/order_pay_status/index', { order_id: result.order_id, msg: reply!.message })
  }
}
