import { control } from '../core/control.ts'
import type { World } from '../core/world.ts'
import { somebodyBuys } from './life.ts'
import { completeGroup } from './purchase.ts'
import { type Break, STATUS } from './records.ts'
import { publish } from './result.ts'
import { findBreak } from './state.ts'
import { stockOf, unsold } from './stock.ts'

/**
 * What a person or a test does in place of others:
 *
 *     POST /control/fill     { product_id, left? }   others buy until so many shares are left
 *     POST /control/publish  { product_id }          the merchant has opened the break and publishes its result
 */

function known(world: World, id: unknown): Break {
  const product = findBreak(world, id)
  if (!product) throw new Error('No such break')
  return product
}

control('fill', ({ world }, { product_id, left = 0 }) => {
  const product = known(world, product_id)
  for (let tries = 5000; tries > 0 && stockOf(world, product).left > Number(left); tries--)
    somebodyBuys(world, product, 1)
  return { left: stockOf(world, product).left }
})

control('publish', ({ world }, { product_id }) => {
  const product = known(world, product_id)
  if (product.status === STATUS.onSale && unsold(product).length) throw new Error('Fill it first')
  if (product.status === STATUS.onSale) completeGroup(world, product)
  if (product.status !== STATUS.published) publish(world, product)
})
