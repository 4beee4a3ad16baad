import { getOrderList } from '../../src/api/orders.ts'
import { counted } from '../core/counters.ts'
import { answer } from '../core/endpoints.ts'

/** Which of the user's counted orders a state stands for. Only their numbers are known here, not the orders. */
const COUNTED = { 0: 'noPostage', 1: 'noDeliver' } as const

answer(getOrderList, ({ world, user }, { status }) => {
  const what = COUNTED[status as keyof typeof COUNTED]
  return { list: [], count: what ? counted(what, world, user) : 0 }
})
