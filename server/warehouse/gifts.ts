import { giftRecord, giftSecretRecord, sendGift } from '../../src/api/warehouse.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { type Gift, type GiftKind, giftable, giftState, gifts, makeGift } from '../core/gifts.ts'
import { entriesOf, give, holds, type Part } from '../core/holdings.ts'
import { paged } from '../core/lists.ts'
import { PHONES, userOfPhone, users } from '../core/users.ts'
import type { World } from '../core/world.ts'

/** Goods that people give one another. */

interface Present extends Part {
  store_name: string
  image: string
  taken?: number
}

answer(sendGift, ({ world, user }, product_id, { store_id, num }) => {
  const entry = entriesOf(world, user.uid).find(({ id }) => String(id) === String(store_id))
  if (!entry || String(entry.product_id) !== String(product_id) || !holds(world, user.uid, { id: store_id, num })) {
    throw refuse(400, '物品数量不足')
  }
  if (!Number(entry.product.is_show)) throw refuse(400, '该商品已下架，暂不支持赠送')
  const { store_name, image } = entry.product
  return said(makeGift<Present>(world, 'goods', user.uid, { id: entry.id, num, store_name, image }))
})

/** Goods leave the giver's warehouse when they are taken, not when they are offered. */
giftable<Present>('goods', (world, { from, thing }, taker) => {
  if (!holds(world, from, thing)) throw refuse(456, '赠送已失效')
  give(world, from, [thing], taker.uid)
  thing.taken = world.now()
  return undefined
})

const person = (world: World, uid: number) => {
  const { nickname = '', user_random_id = '' } = users(world)[uid] ?? {}
  return { nickname, user_random_id }
}

/** The app asks for a new gift with every count that it shows: of those that nobody took, only the last was sent. */
const MINUTE = 60_000
const wasSent = ({ to, thing, made }: Gift<Present>, at: number, all: Gift<Present>[]) =>
  to > 0 || !all.slice(at + 1).some((later) => later.thing.id === thing.id && later.made - made < MINUTE)

answer(giftRecord, ({ world, user }, query) => {
  const isGiven = Number(query.type) === 1
  const shown = (Object.values(gifts(world)) as Gift<Present>[])
    .filter(({ kind, thing, from, to }) => kind === 'goods' && thing && (isGiven ? from : to) === user.uid)
    .filter(wasSent)
    .reverse()
  const list = paged(shown, query).map((gift) => {
    const { store_name, image, num, taken, id } = gift.thing
    return {
      store_name,
      image,
      num: Number(num),
      status: giftState(world, gift, holds(world, gift.from, { id, num })),
      receive_time: taken ? moment(taken) : '',
      receive_user: gift.to ? person(world, gift.to) : undefined,
      from_user: person(world, gift.from),
    }
  })
  return { list, count: shown.length }
})

/** Card keys and tickets are told of by those who keep them; of other kinds there are none. */
answer(giftSecretRecord, () => ({ list: [], count: 0 }))

/** Somebody has given something: `{ kind }` "goods", "book" or "keys"; answers with its id. */
control('gift', ({ world }, { kind = 'goods' }) => {
  const giver = userOfPhone(world, PHONES.buyer)!
  const [entry] = entriesOf(world, giver.uid)
  const { store_name = '', image = '' } = entry?.product ?? {}
  return { id: makeGift(world, kind as GiftKind, giver.uid, entry && { id: entry.id, num: 1, store_name, image }) }
})
