/*
 * Keeps the breaks and sales of a world in one slice, filled by seedBreaks, and gives the other
 * files their way to them. Products are stored by product_id, so a lookup needs no search, and
 * breaks lists them by ascending number.
 */
import { cartsOf } from '../core/carts.ts'
import { notMine } from '../core/endpoints.ts'
import { ordersOf } from '../core/orders.ts'
import { slice, type World } from '../core/world.ts'
import type { Break, BreakCart, BreakOrder, Sale } from './records.ts'
import { seedBreaks } from './seed.ts'

const market = slice('breaks', (world): { products: Record<number, Break>; sales: Sale[] } => {
  const { breaks, sales } = seedBreaks(world)
  return { products: Object.fromEntries(breaks.map((product) => [product.product_id, product])), sales }
})
export const breaks = (world: World): Break[] => Object.values(market(world).products)
export const sales = (world: World): Sale[] => market(world).sales

export const carts = cartsOf<BreakCart>('break')
export const orders = ordersOf<BreakOrder>('break')

/**
 * Takes an id as text or number; one that is not a number becomes NaN and finds nothing.
 */
export const findBreak = (world: World, id: unknown): Break | undefined => market(world).products[Number(id)]

export function breakOf(world: World, id: unknown): Break {
  const product = findBreak(world, id)
  if (!product) throw notMine('商品已下架')
  return product
}
