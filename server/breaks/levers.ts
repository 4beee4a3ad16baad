import { control } from '../control.ts'
import type { World } from '../world.ts'
import { somebodyBuys } from './life.ts'
import { completeGroup, markPaid } from './purchase.ts'
import { type Break, STATUS } from './records.ts'
import { findBreak, findOrder } from './state.ts'
import { stateOf, stockOf, unsold } from './stock.ts'

/**
 * What a person or a test does in place of others:
 *
 *     POST /control/fill     { product_id, left? }   others buy until so many shares are left
 *     POST /control/publish  { product_id }          the merchant has opened the break and publishes its result
 *     POST /control/pay      { order_id }            the outside payment arrives
 *     POST /control/expire   { order_id }            the time to pay is over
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
  product.status = STATUS.published
  product.isLive = false
})

control('pay', ({ world }, { order_id }) => {
  const order = findOrder(world, order_id)
  if (!order) throw new Error('No such order')
  markPaid(world, order)
  return { state: order.state }
})

control('expire', ({ world }, { order_id }) => {
  const order = findOrder(world, order_id)
  if (!order) throw new Error('No such order')
  order.payUntil = world.now()
  return { state: stateOf(world, order) }
})
