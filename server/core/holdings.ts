import type { WarehouseItem, WarehouseProduct } from '../../src/api/warehouse.ts'
import { configuration } from './config.ts'
import { refuse } from './endpoints.ts'
import { cents, earn, sum } from './money.ts'
import type { User } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * The warehouse: what people own. An entry has one owner and one state at any moment; what is asked for moves as a whole
 * or, when one row of it isn't there any more, not at all:
 *
 *     store(world, uid, product)                       // won, drawn, bought
 *     reserve(world, uid, [{ id, num: 2 }], order_id)  // into an unpaid pickup order: release(…) or ship(…) it then, or
 *                                                      // with a `mer_id` only what comes from that merchant
 *     give(world, from, [{ id, num: 1 }], to)
 *     exchange(world, user, [{ id, num: 1 }])          // for points
 */
export interface Entry extends WarehouseItem {
  id: number
  uid: number
  state: 'held' | 'ordered' | 'shipped' | 'exchanged'
  /** The pickup order that it is in. */
  order: number
  time: number
}
export interface Part {
  id: unknown
  num: unknown
}

type First = { uid: number; product: WarehouseProduct } & Partial<Pick<Entry, 'num' | 'is_base' | 'take_num_limit'>>
const firsts: ((world: World) => First[])[] = []
/** What somebody owns from the beginning. */
export const beginWith = (first: (world: World) => First[]) => void firsts.push(first)

const entries = slice('warehouse', (world): Record<number, Entry> => {
  const time = world.now()
  const all = firsts
    .flatMap((first) => first(world))
    .map(({ uid, product, ...more }) => ({ ...entry(world, uid, product), time, ...more }))
  return Object.fromEntries(all.map((one) => [one.id, one]))
})

export const entriesOf = (world: World, uid: number, state: Entry['state'] = 'held') =>
  Object.values(entries(world)).filter((entry) => entry.uid === uid && entry.state === state)
export const entriesIn = (world: World, order: number, mer_id?: number) =>
  Object.values(entries(world)).filter(
    (entry) => entry.order === order && (mer_id === undefined || Number(entry.product.mer_id) === mer_id),
  )

/** All there is of a thing, whoever has it now. */
export const entriesWith = (world: World, product_id: number) =>
  Object.values(entries(world)).filter((entry) => entry.product_id === product_id)

const entry = (world: World, uid: number, product: WarehouseProduct, num = 1, is_base: 0 | 1 = 0): Entry => ({
  id: world.id('warehouse'),
  product_id: product.product_id,
  num,
  is_base,
  product,
  uid,
  state: 'held',
  order: 0,
  time: world.now(),
})

export function store(world: World, uid: number, product: WarehouseProduct, num = 1, is_base: 0 | 1 = 0): Entry {
  const stored = entry(world, uid, product, num, is_base)
  entries(world)[stored.id] = stored
  return stored
}

export function holds(world: World, uid: number, { id, num }: Part): boolean {
  const known = entries(world)[Number(id)]
  const count = Number(num)
  return known?.uid === uid && known.state === 'held' && Number.isInteger(count) && count >= 1 && count <= known.num
}

/** Part of an entry moves by itself, the rest stays. */
function move(world: World, uid: number, parts: Part[], change: Partial<Entry>): Entry[] {
  const isTwice = new Set(parts.map(({ id }) => Number(id))).size < parts.length
  if (!parts.length || isTwice || !parts.every((part) => holds(world, uid, part))) throw refuse(400, '物品数量不足')
  return parts.map(({ id, num }) => {
    const whole = entries(world)[Number(id)]!
    if (Number(num) === whole.num) return Object.assign(whole, change)
    whole.num -= Number(num)
    const part: Entry = { ...whole, id: world.id('warehouse'), num: Number(num), ...change }
    entries(world)[part.id] = part
    return part
  })
}

export const reserve = (world: World, uid: number, parts: Part[], order: number) =>
  move(world, uid, parts, { state: 'ordered', order })

/** A part goes back to the rest that it was taken from. */
export function release(world: World, order: number, mer_id?: number): void {
  for (const entry of entriesIn(world, order, mer_id)) {
    if (entry.state !== 'ordered') continue
    const { uid, product_id, time } = entry
    const rest = entriesOf(world, uid).find((other) => other.product_id === product_id && other.time === time)
    if (!rest) Object.assign(entry, { state: 'held', order: 0 })
    else {
      rest.num += entry.num
      delete entries(world)[entry.id]
    }
  }
}

export function ship(world: World, order: number, mer_id?: number): void {
  for (const entry of entriesIn(world, order, mer_id)) entry.state = 'shipped'
}

/** Takes back what was given by mistake, from whoever has it. What has been shipped is gone. */
export function withdraw(world: World, { id, state }: Entry): void {
  if (state !== 'shipped') delete entries(world)[id]
}

export const give = (world: World, from: number, parts: Part[], to: number) =>
  move(world, from, parts, { uid: to, time: world.now() })

/** Whole points, in exact decimals: 9.1 at a rate of 1.3 is 7. */
export function pointsOf(world: World, { sell_price }: WarehouseProduct, num: number): number {
  const rate = Math.round(Number(configuration(world).qudou_rate) * 1000)
  const worth = cents(sell_price) * num * 10
  return (worth - (worth % rate)) / rate
}

/** As many of these as it takes, the first ones first. */
export function taken(from: Entry[], num: number): { id: number; num: number }[] {
  let left = num
  const parts = from.flatMap(({ id, num: held }) => {
    const part = Math.min(left, held)
    left -= part
    return part > 0 ? [{ id, num: part }] : []
  })
  if (left > 0) throw refuse(400, '物品数量不足')
  return parts
}

/** The points can be counted in another way. */
export function exchange(world: World, user: User, parts: Part[], worth = pointsOf): number {
  const isFixed = ({ id }: Part) => entries(world)[Number(id)]?.product.recycling_type === -1
  if (parts.some(isFixed)) throw refuse(400, '该商品不支持兑换')
  const gone = move(world, user.uid, parts, { state: 'exchanged' })
  const points = sum(gone.map(({ product, num }) => worth(world, product, num)))
  earn(world, user, 'points', points, '仓库兑换')
  return points
}
