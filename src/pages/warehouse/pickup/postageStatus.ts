import { type OrderStatusReply, queryOrderStatus } from '@/api/checkout'
import { type Asking, readStatus } from '@/components/checkout/asking'
import { PAY_TIME } from '@/components/checkout/openOrders'
import { datetime_to_unix } from '@/utils/time'

/** Seconds left for a pickup's postage. Where the server doesn't name them, they count from the order's creation. */
export function timeToPay({ count_down_pay, orderList: [first] }: OrderStatusReply): number {
  return Number(count_down_pay ?? datetime_to_unix(first?.create_time ?? '') + (PAY_TIME - Date.now()) / 1000)
}

export const POSTAGE_STATUS: Asking = {
  times: 1,
  pause: 1000,
  async ask(order_id) {
    const reply = await queryOrderStatus(order_id)
    return { ...readStatus(reply), left: timeToPay(reply.data) }
  },
}
