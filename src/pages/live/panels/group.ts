import type { Id } from '@/api/endpoint'

/** A chosen group of a chicken box; without a `value` it is all of them. */
export interface GroupChoice {
  lable: Id
  value: Id | null
}
