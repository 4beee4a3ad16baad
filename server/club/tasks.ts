import type { World } from '../core/world.ts'

/** Whether players wait to be claimed for what the user has spent. */
export const hasReward = (_world: World, _uid: number): boolean => false
