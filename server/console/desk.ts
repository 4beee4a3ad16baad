import { type Break, CARD_KEY, LUCKY_BOX, STATUS } from '../breaks/records.ts'
import { findBreak } from '../breaks/state.ts'
import { refuse } from '../core/endpoints.ts'
import { staffed } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'

/** The calls of several editors name the kinds by 1 and 2. */
export const KINDS = { 1: CARD_KEY, 2: LUCKY_BOX } as const

interface Caller {
  world: World
  user: User
}

/** A break of the caller's own merchant; everybody else is refused. */
export function ownBreak({ world, user }: Caller, id: unknown, kind?: Break['product_type']): Break {
  const product = findBreak(world, id)
  if (!product || (kind && product.product_type !== kind)) throw refuse(400, '商品不存在')
  staffed(world, user, product.mer_id)
  return product
}

/** Its result can be entered once its live is over. */
export function openedBreak(caller: Caller, id: unknown, kind?: Break['product_type']): Break {
  const product = ownBreak(caller, id, kind)
  if (product.status !== STATUS.awaitingReport && product.status !== STATUS.published) {
    throw refuse(400, '直播结束后才能录入结果')
  }
  return product
}
