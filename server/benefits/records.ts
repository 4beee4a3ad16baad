import { findBreak } from '../breaks/state.ts'
import { productCard } from '../breaks/views.ts'
import { couponOf, type Holding, holdingRecord } from '../core/coupons.ts'
import type { World } from '../core/world.ts'

/** A coupon in its owner's list, with the products that it is for. */
export function heldRecord(world: World, holding: Holding) {
  const coupon = couponOf(world, holding)
  const breaks = coupon.products.map((id) => findBreak(world, id)).filter((product) => product !== undefined)
  return { ...holdingRecord(world, holding), product: breaks.map((one) => productCard(world, one, holding.uid)) }
}
