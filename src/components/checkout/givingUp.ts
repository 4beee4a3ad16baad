import { unOrderCancel } from '@/api/checkout'
import type { Id } from '@/api/endpoint'
import type { Answer } from '@/api/request'
import { ORDER_STATUS } from './asking'

/** What every `useDeed` that cancels an unpaid order shares: what the order held is free again. */
export const givingUp = (asks = ORDER_STATUS) => ({
  about: (id: Id) => `cancel order ${id}`,
  send: (id: Id) => unOrderCancel.answer(id),
  proof: {
    async isDone(_: unknown, id: Id) {
      const { isPaid, left = 0 } = await asks.ask(id)
      return !isPaid && left <= 0
    },
  },
  success: (answer: Answer) => answer?.message || '取消订单成功',
  unknown: { text: '网络异常，请稍后查看订单是否已取消' },
})
