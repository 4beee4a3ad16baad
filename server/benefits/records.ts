import { findBreak } from '../breaks/state.ts'
import { productCard } from '../breaks/views.ts'
import { type Coupon, couponOf, type Holding, holdingRecord } from '../core/coupons.ts'
import type { World } from '../core/world.ts'
import { findGoods, stockOf } from '../mall/goods.ts'
import { listed } from '../mall/views.ts'

/** The mall's goods among the products that a coupon is for. */
export const listedGoods = (world: World, { products }: Coupon) =>
  products
    .map((id) => findGoods(world, id))
    .filter((goods) => goods !== undefined)
    .map((goods) => ({
      ...listed(world, goods),
      surplus_num: stockOf(goods),
      total_num: stockOf(goods) + goods.sold,
    }))

/** A coupon in its owner's list, with the products that it is for. */
export function heldRecord(world: World, holding: Holding) {
  const coupon = couponOf(world, holding)
  const breaks = coupon.products.map((id) => findBreak(world, id)).filter((product) => product !== undefined)
  const product = [...breaks.map((product) => productCard(world, product, holding.uid)), ...listedGoods(world, coupon)]
  return { ...holdingRecord(world, holding), product }
}
