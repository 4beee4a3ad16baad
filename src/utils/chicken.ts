import type { Id } from '@/api/endpoint'
import { two } from './time'

/** A round of a chicken box in few letters: group 3 and round 12 are "03组-12期". */
export const runLabel = (group?: Id, round?: Id): string => `${two(Number(group) || 0)}组-${two(Number(round) || 0)}期`

/** The same where there is room for it. */
export const runName = (group: Id = 0, round: Id = 0): string => `第${group}组-第${round}期`
