import type { World } from '../core/world.ts'

/** The club's weeks begin on Monday, its months on the first, both at Beijing's midnight. */
export interface Period {
  from: number
  until: number
}

const DAY = 86_400_000
const BEIJING = 8 * 3_600_000

export function weekOf(world: World, weeksAgo = 0): Period {
  const today = Math.floor((world.now() + BEIJING) / DAY)
  const monday = today - ((today + 3) % 7) - weeksAgo * 7 // the first of all days was a Thursday
  return { from: monday * DAY - BEIJING, until: (monday + 7) * DAY - BEIJING }
}

export function monthOf(world: World, monthsAgo = 0): Period {
  const now = new Date(world.now() + BEIJING)
  const first = (months: number) => Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + months, 1) - BEIJING
  return { from: first(-monthsAgo), until: first(1 - monthsAgo) }
}

export const isIn = ({ from, until }: Period, time: number) => time >= from && time < until
