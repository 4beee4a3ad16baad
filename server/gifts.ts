/*
 * Keeps each user's warehouse and the gifts on offer, and moves goods between users. An offer
 * comes from `sendGift` or from the control and is only noted, by `wrap`. The three calls that
 * take a gift share `receive`, which makes the checks and, where there is an item, lets `hand`
 * move it. Nothing is set aside meanwhile, so the number is checked when offering and again when
 * taking.
 */
import { sendGift, type WarehouseItem } from '../src/api/cart.ts'
import type { Id } from '../src/api/endpoint.ts'
import { getStoreList, receiveGiftCardKey, receiveGiftStoreProduct, recStoreGift } from '../src/api/order.ts'
import { addressesOf } from './breaks/addresses.ts'
import { OFFICIAL_SHOP } from './breaks/seed.ts'
import { control } from './control.ts'
import { answer, refuse, said } from './endpoints.ts'
import { picture } from './lists.ts'
import { DEMO, type User, userOfPhone } from './users.ts'
import { slice, type World } from './world.ts'

/** What users own, and what they give one another. */

type Kind = 'goods' | 'book' | 'keys'
interface Gift {
  kind: Kind
  from: number
  /** Who has it now; 0 while nobody has taken it. */
  to: number
  /**
   * Its `num` is how many are given, not how many the giver has.
   */
  item?: WarehouseItem
}

const product = (product_id: number, store_name: string, sell_price: string) => ({
  product_id,
  product_type: 0,
  store_name,
  image: picture('card', store_name),
  mer_id: OFFICIAL_SHOP,
  mer_logo: picture('shop', 'Lumivex 官方店'),
  mer_show_name: 'Lumivex 官方店',
  sell_price,
  recycling_type: 1,
  is_show: 1,
  is_prop: 0,
  attr: [],
  sku: {},
})

const warehouses = slice('warehouses', (world): Record<number, WarehouseItem[]> => {
  const demo = userOfPhone(world, DEMO.phone)
  if (!demo) return {}
  const items = [product(7001, '磁吸卡砖 35PT', '18.00'), product(7002, '星河 签字卡 2/25', '268.00')]
  return {
    [demo.uid]: items.map((one, at) => ({
      id: 9001 + at,
      product_id: one.product_id,
      num: 2 - at,
      is_base: 0,
      product: one,
    })),
  }
})
const gifts = slice('gifts', (): Record<string, Gift> => ({}))

/**
 * Puts the empty list into the record, so that what a caller pushes onto it stays.
 */
const ownedBy = (world: World, uid: number) => (warehouses(world)[uid] ??= [])

function wrap(world: World, gift: Omit<Gift, 'to'>): string {
  const id = `g${world.id('gift')}`
  gifts(world)[id] = { ...gift, to: 0 }
  return id
}

answer(getStoreList, ({ world, user }) => ownedBy(world, user.uid))

answer(sendGift, ({ world, user }, product_id, { store_id, num }) => {
  const item = ownedBy(world, user.uid).find(({ id }) => String(id) === String(store_id))
  const count = Number(num)
  // Text that is no number, "0" and "1.5" all fail here, and a missing item leaves 0 to give.
  const isHad = Number.isInteger(count) && count >= 1 && count <= (item?.num ?? 0)
  if (!item || String(item.product_id) !== String(product_id) || !isHad) throw refuse(400, '物品数量不足')
  return said(wrap(world, { kind: 'goods', from: user.uid, item: { ...item, num: count } }))
})

/** A gift is taken once. Goods leave the giver's warehouse when they are taken, not when they are offered. */
function receive(world: World, user: User, id: Id, kind: Kind): Gift {
  const gift = gifts(world)[String(id)]
  // A gift of another kind is answered like one that doesn't exist, so each of the three calls
  // takes only its own kind.
  if (gift?.kind !== kind) throw refuse(400, '礼物不存在或已失效')
  if (gift.to) throw refuse(kind === 'goods' ? 455 : 400, '礼物已被领取')
  if (gift.from === user.uid) throw refuse(kind === 'goods' ? 454 : 400, '等待好友领取')
  if (!addressesOf(world, user.uid).length) throw refuse(452, '请先填写收货地址，再领取礼物')
  // Comes before `to` is set: if `hand` refuses, the gift stays untaken.
  if (gift.item) hand(world, gift, user)
  gift.to = user.uid
  return gift
}

function hand(world: World, { from, item }: Gift, user: User): void {
  // Two offers of the same two pieces can stand side by side. The first one taken empties the row,
  // which is then removed; the second finds no row and is refused with 456.
  const own = ownedBy(world, from).find(({ id }) => id === item!.id)
  if (!own || own.num < item!.num) throw refuse(456, '赠送已失效')
  own.num -= item!.num
  warehouses(world)[from] = ownedBy(world, from).filter(({ num }) => num > 0)
  // The new id makes this a row of its own, beside whatever the receiver has already.
  ownedBy(world, user.uid).push({ ...item!, id: world.id('warehouse') })
}

answer(recStoreGift, ({ world, user }, id) => {
  receive(world, user, id, 'goods')
  return said('已放入您的仓库')
})
answer(receiveGiftStoreProduct, ({ world, user }, id) => {
  receive(world, user, id, 'book')
  return said('已放入您的卡册')
})
answer(receiveGiftCardKey, ({ world, user }, id) => {
  receive(world, user, id, 'keys')
  return said('卡密已到账', null)
})

/** Somebody has given something: `{ kind }` "goods", "book" or "keys"; answers with its id. */
control('gift', ({ world }, { kind = 'goods' }) => {
  const giver = userOfPhone(world, DEMO.phone)!
  const item = kind === 'goods' ? ownedBy(world, giver.uid)[0] : undefined
  return { id: wrap(world, { kind: kind as Kind, from: giver.uid, item: item && { ...item, num: 1 } }) }
})
