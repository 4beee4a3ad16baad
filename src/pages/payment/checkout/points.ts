import type { Amount } from '@/api/endpoint'
import { fits, floorCents, money, sub, times } from '@/utils/money'

/** Points that pay part of an order. */
export interface PointRules {
  /** Whether the operator lets them, and whether they may pay less than all of it. */
  isOn: boolean
  isPartial: boolean
  /** Points for one yuan. */
  rate: number
}

/** What so many points take off, in whole cents. */
export const worthOf = (points: Amount, rate: number): number => fits(times(points, 100), rate) / 100

/** How many points pay for a total: as many as the buyer has, or the ones that were typed. */
export function pointsFor(total: number, own: number, { isOn, isPartial, rate }: PointRules, typed?: number): Amount {
  if (!isOn || rate <= 0) return 0
  const cover = times(total, rate)
  if (!isPartial) return own && cover <= own ? cover : 0
  if (typed !== undefined) return Math.min(typed, cover)
  return cover > own ? money(times(worthOf(own, rate), rate)) : cover
}

/** Typed points: no more than there are or than the order takes, and only whole yuan. */
export const takenPoints = (typed: number, most: number, own: number, rate: number): number =>
  times(fits(Math.min(typed, most, own), rate), rate)

export const lessPoints = (total: number, points: Amount, rate: number): number =>
  Math.max(0, floorCents(sub(total, worthOf(points, rate))))
