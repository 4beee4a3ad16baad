import { orderStatistics } from '../../src/api/shopOrders.ts'
import { day } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { sum, yuan } from '../core/money.ts'
import type { Bought } from './records.ts'
import { shopsOrders } from './state.ts'

const DAY = 86_400_000
const MOST_DAYS = 366

const totals = (all: Bought[]) => ({ total: all.length, pay_price: yuan(sum(all.map(({ shop }) => shop.pay))) })

/** What was paid on the day of that moment. */
export const salesOf = (all: Bought[], time: number) =>
  totals(all.filter(({ order }) => order.paid && day(order.paid) === day(time)))

answer(orderStatistics, ({ world, user }, { start, end }) => {
  const [first, last] = [start, end].map((text) => Date.parse(`${text}T12:00:00+08:00`))
  const days = Math.round((last! - first!) / DAY) + 1
  if (!(days >= 1 && days <= MOST_DAYS)) throw refuse(400, '请选择一年以内的日期')
  const all = shopsOrders(world, user)
  const list = Array.from({ length: days }, (_, at) => first! + at * DAY)
  const before = all.filter(({ order }) => {
    const back = Math.round((first! - Date.parse(`${day(order.paid)}T12:00:00+08:00`)) / DAY)
    return order.paid && back >= 1 && back <= days
  })
  return { list: list.map((time) => ({ day: day(time), ...salesOf(all, time) })), before: totals(before) }
})
