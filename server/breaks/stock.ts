import { sum } from '../core/money.ts'
import type { World } from '../core/world.ts'
import type { Break, CardKey, Choice } from './records.ts'
import { carts, orders } from './state.ts'

/**
 * What is left of a break. Nothing is booked for a hold: an unpaid order and a cart with boxes hold their shares for as
 * long as their time runs, so a hold that runs out is free again by itself.
 */

export const unpaidOrders = (world: World, product: Break) =>
  orders.all(world).filter((order) => order.product_id === product.product_id && order.state === 'unpaid')

/** The order that has a key now: the one that bought it, or the latest that received it as a gift. */
export const holderOf = ({ sale, gifts }: CardKey): number => gifts?.at(-1) ?? sale
export const unsold = ({ keys }: Break): CardKey[] => keys.filter(({ sale }) => !sale)

const cartHolds = (world: World, product: Break, uid: number) =>
  carts
    .all(world)
    .filter((cart) => cart.product_id === product.product_id && cart.uid !== uid && cart.heldUntil > world.now())

/** Boxes sold, and boxes that others hold; what a buyer's own cart holds is free for this buyer. */
export function boxesOf(world: World, product: Break, uid = 0) {
  const sold = product.keys.filter(({ sale }) => sale).map(({ box }) => box)
  const holds = [...unpaidOrders(world, product), ...cartHolds(world, product, uid)]
  const held = new Set(holds.flatMap(({ choice }) => choice.boxes ?? []))
  // A buyer's later cart may hold a box that an earlier one has bought.
  for (const box of sold) held.delete(box)
  return { sold, held: [...held] }
}

/** `left` can be bought now, `waiting` may fall back. */
export function stockOf(world: World, product: Break, uid = 0) {
  const free = unsold(product).length
  const waiting = sum(unpaidOrders(world, product).map(({ choice }) => choice.num))
  const held = product.way === 'boxes' ? boxesOf(world, product, uid).held.length : waiting
  return { total: product.keys.length, left: free - held, waiting: held }
}

export function teamStock(world: World, product: Break, team_id: number) {
  const keys = product.keys.filter((key) => key.team_id === team_id)
  const chosen = unpaidOrders(world, product).flatMap(({ choice }) => choice.teams ?? [])
  const held = sum(chosen.filter((team) => team.team_id === team_id).map(({ num }) => num))
  const taken = keys.filter(({ sale }) => sale).length + held
  return { total: keys.length, taken, left: keys.length - taken }
}

/** Whether all that is chosen can still be had. */
export function isAvailable(world: World, product: Break, choice: Choice, uid: number): boolean {
  if (choice.teams) return choice.teams.every(({ team_id, num }) => teamStock(world, product, team_id).left >= num)
  if (choice.boxes) {
    const { sold, held } = boxesOf(world, product, uid)
    const taken = new Set([...sold, ...held])
    return choice.boxes.every((box) => box >= 1 && box <= product.keys.length && !taken.has(box))
  }
  return stockOf(world, product, uid).left >= choice.num
}

const ordersOf = (world: World, product: Break, uid: number) =>
  orders
    .all(world)
    .filter(
      (order) =>
        order.uid === uid &&
        order.product_id === product.product_id &&
        !order.isGift &&
        ['unpaid', 'paid'].includes(order.state),
    )

export const hasFirstPrice = (world: World, product: Break, uid = 0) =>
  product.firstPrice !== undefined && !(uid && ordersOf(world, product, uid).length)

/** How many shares a buyer may still take: in all, and now. */
export function limitOf(world: World, product: Break, uid = 0) {
  const { count = 0, hours = 0 } = product.limit ?? {}
  const bought = ordersOf(world, product, uid).filter(({ isFree }) => !isFree)
  const surplus = Math.max(0, count - sum(bought.map(({ choice }) => choice.num)))
  const latest = Math.max(0, ...bought.map(({ created }) => created))
  const wait = hours && latest ? Math.max(0, Math.ceil((latest + hours * 3_600_000 - world.now()) / 1000)) : 0
  const now = !product.limit ? Number.POSITIVE_INFINITY : hours ? Math.min(surplus, wait ? 0 : 1) : surplus
  return { count, hours, surplus, wait, now }
}
