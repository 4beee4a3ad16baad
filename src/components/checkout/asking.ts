import { type GroupOrderCheck, groupOrderCheck, type OrderStatusReply, queryOrderStatus } from '@/api/checkout'
import type { Envelope, Id } from '@/api/endpoint'
import { modal, whileLoading } from '@/platform/dialogs'
import { networkType } from '@/platform/network'
import { tellFailure } from '@/services/notices'
import { pause as sleep } from '@/utils/time'
import { isOn } from '@/utils/values'

/** What the server says of an order. */
export interface OrderWord {
  isPaid: boolean
  message?: string
  /** The id that pays and cancels it, where it has another one. */
  group_order_id?: Id
  /** Seconds left to pay; undefined where the server doesn't tell. */
  left?: number
}

/** How a page learns whether an order is paid: so often, and each time after a pause in which the payment can arrive. */
export interface Asking {
  times: number
  pause: number
  ask: (order_id: Id) => Promise<OrderWord>
}

export function readStatus({ data, message }: Envelope<OrderStatusReply>): OrderWord {
  const { orderList, group_order_id, count_down_pay } = data
  return { isPaid: isOn(orderList?.[0]?.paid), message, group_order_id, left: Number(count_down_pay) || 0 }
}

export const ORDER_STATUS: Asking = {
  times: 3,
  pause: 3000,
  ask: async (order_id) => readStatus(await queryOrderStatus(order_id)),
}

/** For who also needs what the server tells of a payment, such as its sum. */
export function groupCheck() {
  const payments = new Map<Id, GroupOrderCheck>()
  const asks: Asking = {
    times: 1,
    pause: 1100,
    async ask(order_id) {
      const { data, message } = await groupOrderCheck(order_id)
      const isPaid = isOn(data.paid)
      if (isPaid) payments.set(order_id, data)
      return { isPaid, message }
    },
  }
  return { payments, asks }
}

/**
 * Asks until the order is paid, the times are over or the buyer has left. Undefined when the server can't be asked, and the
 * buyer doesn't want to try again.
 */
export async function inquire(
  { times, pause, ask }: Asking,
  order_id: Id,
  hasLeft: () => boolean,
): Promise<OrderWord | undefined> {
  let word: OrderWord = { isPaid: false }
  for (let asked = 0; asked < times && !word.isPaid && !hasLeft(); ) {
    try {
      word = await whileLoading(() => sleep(pause).then(() => ask(order_id)), '订单确认中')
      asked++
    } catch (error) {
      if (hasLeft()) return undefined
      if (networkType() !== 'none') tellFailure(error)
      if (!(await modal({ content: '订单确认失败，是否重新确认' }))) return undefined
    }
  }
  return word
}
