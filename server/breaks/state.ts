import { refuse } from '../endpoints.ts'
import { slice, type World } from '../world.ts'
import type { Break, Cart, Order, Sale, Shop } from './records.ts'
import { seedBreaks, seedShops } from './seed.ts'

export const shops = slice(
  'shops',
  (world): Record<number, Shop> => Object.fromEntries(seedShops(world).map((shop) => [shop.mer_id, shop])),
)

const market = slice('breaks', (world): { products: Record<number, Break>; sales: Sale[] } => {
  const { breaks, sales } = seedBreaks(world)
  return { products: Object.fromEntries(breaks.map((product) => [product.product_id, product])), sales }
})
export const breaks = (world: World): Break[] => Object.values(market(world).products)
export const sales = (world: World): Sale[] => market(world).sales

export const carts = slice('carts', (): Record<number, Cart> => ({}))
/** By `group_order_id`. */
export const orders = slice('orders', (): Record<number, Order> => ({}))

export const findBreak = (world: World, id: unknown): Break | undefined => market(world).products[Number(id)]

export function breakOf(world: World, id: unknown): Break {
  const product = findBreak(world, id)
  if (!product) throw refuse(400, '商品已下架')
  return product
}

export const shopOf = (world: World, { mer_id }: Pick<Break, 'mer_id'>): Shop => shops(world)[mer_id]!

/** Callers know an order by its payment's number or by its own. */
export const findOrder = (world: World, id: unknown): Order | undefined =>
  orders(world)[Number(id)] ?? Object.values(orders(world)).find(({ order_id }) => order_id === Number(id))

export function orderOf(world: World, id: unknown, uid: number): Order {
  const order = findOrder(world, id)
  if (order?.uid !== uid) throw refuse(400, '订单不存在')
  return order
}
