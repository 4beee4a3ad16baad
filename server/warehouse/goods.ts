import { getStoreList, sendGift, type WarehouseProduct } from '../../src/api/warehouse.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { type GiftKind, giftable, makeGift } from '../core/gifts.ts'
import { beginWith, entriesOf, give, holds, type Part } from '../core/holdings.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP } from '../core/merchants.ts'
import { PHONES, userOfPhone } from '../core/users.ts'

/** What users own, and what they give one another. */

const goods = (product_id: number, store_name: string, sell_price: string): WarehouseProduct => ({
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

beginWith((world) => {
  const { uid = 0 } = userOfPhone(world, PHONES.buyer) ?? {}
  return [
    { uid, product: goods(7001, '磁吸卡砖 35PT', '18.00'), num: 2 },
    { uid, product: goods(7002, '星河 签字卡 2/25', '268.00') },
  ]
})

answer(getStoreList, ({ world, user }) =>
  entriesOf(world, user.uid).map(({ uid: _, state, order, time, ...item }) => item),
)

answer(sendGift, ({ world, user }, product_id, { store_id, num }) => {
  const thing = { id: store_id, num }
  const item = entriesOf(world, user.uid).find(({ id }) => String(id) === String(store_id))
  if (String(item?.product_id) !== String(product_id) || !holds(world, user.uid, thing)) {
    throw refuse(400, '物品数量不足')
  }
  return said(makeGift<Part>(world, 'goods', user.uid, thing))
})

/** Goods leave the giver's warehouse when they are taken, not when they are offered. */
giftable<Part>('goods', (world, { from, thing }, taker) => {
  if (!holds(world, from, thing)) throw refuse(456, '赠送已失效')
  give(world, from, [thing], taker.uid)
  return undefined
})

/** Somebody has given something: `{ kind }` "goods", "book" or "keys"; answers with its id. */
control('gift', ({ world }, { kind = 'goods' }) => {
  const giver = userOfPhone(world, PHONES.buyer)!
  const [item] = entriesOf(world, giver.uid)
  return { id: makeGift(world, kind as GiftKind, giver.uid, item && { id: item.id, num: 1 }) }
})
