import { control } from '../core/control.ts'
import type { World } from '../core/world.ts'
import type { Bought } from './records.ts'
import { bought, dispatch, handOut, receive } from './state.ts'
import { COURIERS } from './tracking.ts'

/**
 * What merchants and time do to an order of goods, by its own number or by its payment's:
 *
 *     POST /control/ship    { order_id, number? }   the merchant ships it
 *     POST /control/arrive  { order_id }            the buyer's receipt, without its screen
 *     POST /control/verify  { order_id }            goods that are fetched were handed out
 *     POST /control/review  { order_id }            the order is done
 */
const known = (world: World, id: unknown): Bought[] => {
  const all = bought(world).filter(({ order, shop }) => [order.group_order_id, shop.order_id].includes(Number(id)))
  if (!all.length) throw new Error('No such order')
  return all
}
const levers: Record<string, (world: World, one: Bought, number: string) => void> = {
  ship: (world, one, number) => dispatch(world, one, { by: 1, name: COURIERS[0]!, number }),
  arrive: (world, { shop }) => receive(world, shop),
  verify: (_, { shop }) => handOut(shop),
  review: (_, { shop }) => {
    shop.status = 3
  },
}
for (const [name, pull] of Object.entries(levers)) {
  control(name, ({ world }, { order_id, number = 'SF1392026000' }) => {
    const all = known(world, order_id)
    for (const one of all) pull(world, one, String(number))
    return all.map(({ shop }) => ({ order_id: shop.order_id, status: shop.status }))
  })
}
