import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'

/** For whoever binds an inviter, in hundredths of a player. */
export const BIND_AWARD = 100
export const FROM_FRIENDS = '下级球员贡献'

export const bondOf = (_world: World, _uid: number): object | undefined => undefined
export const invited = (_world: World, _uid?: number): object[] => []
/** Somebody has trained and got so much star value: those who brought him get their share on top. */
export function shareGain(_world: World, _user: User, _amount: number): void {}
