import type { World } from '../core/world.ts'

/** The user's place in the week (1) or the month (2), from 1; 0 without one. */
export const placeOf = (_world: World, _uid: number, _type: 1 | 2): number => 0
