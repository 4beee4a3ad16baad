import { two } from '@/utils/time'

export type Period = 'today' | 'yesterday' | 'seven' | 'month'
export const PERIODS: { time: Period; title: string }[] = [
  { time: 'today', title: '今天' },
  { time: 'yesterday', title: '昨天' },
  { time: 'seven', title: '最近7天' },
  { time: 'month', title: '本月' },
]

const day = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
export const span = (first: Date, last: Date) => ({ start: day(first), end: day(last) })

const BEIJING = 480 // minutes
/** A shop's day is the server's, wherever its phone is. */
function today(): Date {
  const now = new Date()
  return new Date(now.getTime() + (BEIJING + now.getTimezoneOffset()) * 60_000)
}

/** The days that a period holds now, both ends counted. */
export function daysOf(time: Period, now = today()) {
  const back = (days: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - days)
  if (time === 'yesterday') return span(back(1), back(1))
  if (time === 'month') return span(new Date(now.getFullYear(), now.getMonth(), 1), now)
  return span(back(time === 'seven' ? 6 : 0), now)
}

/** How much more or less than before, and in percent; from nothing anything is a rise of 100 %. */
export function growth(now: number, before: number) {
  const change = now - before
  const rate = before ? (Math.abs(change) / before) * 100 : change ? 100 : 0
  return { rises: change >= 0, change: Math.abs(change), rate: rate.toFixed(2) }
}
