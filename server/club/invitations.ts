import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'

/** What a user's training brings to those who invited him. */
export function shareGain(_world: World, _user: User, _amount: number): void {}
