/*
 * Answers with the paid sales of the user's shops for each day between two dates, by the hour too
 * for a single day, and with the total of an equally long stretch before. Orders are sorted into
 * days by comparing the clock's date texts. salesOf also serves the shop's figures for today and
 * yesterday.
 */
import { orderStatistics } from '../../src/api/shopOrders.ts'
import { day, moment } from '../core/clock.ts'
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

const hourOf = (time: number) => Number(moment(time).slice(11, 13))

/** Today's hours so far, or all of an earlier day's. */
function hoursOf(now: number, date: string, all: Bought[]) {
  const sold = all.filter(({ order }) => day(order.paid) === date)
  // At 14:30, today has 15 rows, from 00:00 to 14:00.
  return Array.from({ length: date === day(now) ? hourOf(now) + 1 : 24 }, (_, hour) => ({
    day: `${String(hour).padStart(2, '0')}:00`,
    ...totals(sold.filter(({ order }) => hourOf(order.paid) === hour)),
  }))
}

const noon = (date: string) => Date.parse(`${date}T12:00:00+08:00`)

answer(orderStatistics, ({ world, user }, { start, end }) => {
  const first = noon(String(start))
  // Both ends count: the 1st and the 7th are 6 days apart and give 7.
  const days = Math.round((noon(String(end)) - first) / DAY) + 1
  // An unreadable date makes days NaN, which fails both comparisons and is refused.
  if (!(days >= 1 && days <= MOST_DAYS)) throw refuse(400, '请选择一年以内的日期')
  const all = shopsOrders(world, user).filter(({ order }) => order.paid)
  const before = all.filter(({ order }) => {
    // With 7 days chosen, back runs from 1, the day before the start, to 7.
    const back = Math.round((first - noon(day(order.paid))) / DAY)
    return back >= 1 && back <= days
  })
  return {
    list: Array.from({ length: days }, (_, at) => ({ day: day(first + at * DAY), ...salesOf(all, first + at * DAY) })),
    ...(days === 1 && { hours: hoursOf(world.now(), day(first), all) }),
    before: totals(before),
  }
})
