import { getMyAwardFleetCount } from '../../src/api/account.ts'
import { orderData } from '../../src/api/orders.ts'
import { answer } from './endpoints.ts'
import type { User } from './users.ts'
import type { World } from './world.ts'

/**
 * The numbers on the "我的" tab. The module that keeps the things counts them, and what nobody counts yet is 0:
 *
 *     count('openCardCount', (world, user) => …)
 */
const BREAKS = ['arewardCount', 'fleetCount', 'fuBoxCount', 'openCardCount'] as const
const ORDERS = ['all', 'noPay', 'noPostage', 'noDeliver'] as const
type Counted = (typeof BREAKS | typeof ORDERS)[number]
type Counter = (world: World, user: User) => number
const counters = new Map<Counted, Counter>()

export const count = (what: Counted, counter: Counter) => void counters.set(what, counter)
export const counted = (what: Counted, world: World, user: User) => counters.get(what)?.(world, user) ?? 0

const all = <K extends Counted>(kinds: readonly K[], world: World, user: User) =>
  Object.fromEntries(kinds.map((kind) => [kind, counted(kind, world, user)])) as Record<K, number>

answer(getMyAwardFleetCount, ({ world, user }) => all(BREAKS, world, user))
answer(orderData, ({ world, user }) => all(ORDERS, world, user))
