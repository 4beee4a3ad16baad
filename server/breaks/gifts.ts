/*
 * Lets a buyer pass on keys of a break, and lists what was given and received. Sending records a
 * gift that names the keys but leaves them with the giver. Taking it places a paid order at no
 * charge for the taker and adds that order to each key. Because keys can move between the two
 * steps, orderWith looks up their present holder when a gift is sent, when it is taken and when
 * its state is listed.
 */
import { KEY_GIFT } from '../../src/api/codes.ts'
import { openCardSecretSendLst, sendSecretGift } from '../../src/api/records.ts'
import { giftSecretRecord } from '../../src/api/warehouse.ts'
import { addressesOf } from '../core/addresses.ts'
import { moment } from '../core/clock.ts'
import { answer, notMine, refuse, said } from '../core/endpoints.ts'
import { type Gift, giftable, giftState, gifts, makeGift } from '../core/gifts.ts'
import { paged } from '../core/lists.ts'
import { placeOrder } from '../core/orders.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { canBeGiven } from './bought.ts'
import { type Break, type BreakOrder, CARD_KEY, LUCKY_BOX } from './records.ts'
import { breakOf, orders } from './state.ts'
import { holderOf } from './stock.ts'
import { cardKey, keysOf } from './views.ts'

/** Card keys change hands until the box is opened. A gift that nobody has taken yet leaves them with their giver. */

interface KeyGift {
  product_id: number
  /**
   * The secret_id of each key, without duplicates.
   */
  keys: number[]
  /** The giver's. */
  order_id: number
  /** What the taker got, and when. */
  taken?: { order_id: number; time: number }
}

for (const endpoint of [openCardSecretSendLst.cardKey, openCardSecretSendLst.luckyBox]) {
  answer(endpoint, ({ world, user }, query) => {
    const order = orders.own(world, user.uid, query.order_id)
    const product = breakOf(world, order.product_id)
    if (!canBeGiven(product)) return []
    // An empty word is contained in every name, so a request without a keyword filters nothing.
    const word = String(query.keyword ?? '').trim()
    // A non-zero is_xianbian keeps only keys with xianbian set; when it is missing or 0, all pass.
    const rows = keysOf(product, order)
      .map((key) => ({ ...cardKey(product, key), order_sn: order.order_sn }))
      .filter(({ secret_name, xianbian }) => secret_name.includes(word) && (xianbian || !Number(query.is_xianbian)))
    return paged(rows, query, 20)
  })
}

/** The order by which somebody has all these keys; none when one of them isn't there any more. */
function orderWith(world: World, product: Break, uid: number, keys: number[]): BreakOrder | undefined {
  // Only paid orders count as having keys.
  const own = orders.all(world).filter((order) => order.uid === uid && order.state === 'paid')
  const holders = keys.map((id) => {
    const key = product.keys.find(({ secret_id }) => secret_id === id)
    return key && own.find(({ group_order_id }) => group_order_id === holderOf(key))
  })
  // One missing key voids the whole set. Keys from several orders are allowed, and the first key's
  // order then stands for all. An empty list gives undefined as well.
  return holders.every(Boolean) ? holders[0] : undefined
}

const TYPES: Record<number, Break['product_type']> = {
  [KEY_GIFT.cardKeys]: CARD_KEY,
  [KEY_GIFT.luckyBoxes]: LUCKY_BOX,
}

answer(sendSecretGift, ({ world, user }, id, { opt_type, secret_id }) => {
  if (!TYPES[Number(opt_type)]) throw notMine('卡密不存在')
  const product = breakOf(world, id)
  // Repeated ids are merged, so ['5', 5, 6] becomes [5, 6] and the taker's order counts two
  // shares. Text that isn't a number becomes NaN, which matches no key and leads to the refusal
  // below.
  const keys = Array.isArray(secret_id) ? [...new Set(secret_id.map(Number))] : []
  const order = orderWith(world, product, user.uid, keys)
  if (!keys.length || !order) throw refuse(400, '卡密已送出，请重新选择')
  if (!canBeGiven(product)) throw refuse(400, '本期已拆卡，卡密无法赠送')
  const { product_id } = product
  return said(makeGift<KeyGift>(world, 'keys', user.uid, { product_id, keys, order_id: order.order_id }))
})

/**
 * The giver must still hold every key; a single one that went elsewhere makes the whole gift
 * invalid.
 */
const canBeTaken = (world: World, product: Break, { from, thing }: Gift<KeyGift>) =>
  canBeGiven(product) && Boolean(orderWith(world, product, from, thing.keys))

giftable<KeyGift>('keys', (world, gift, taker) => {
  const { thing } = gift
  const product = breakOf(world, thing.product_id)
  // Has to come before placeOrder, or the taker would be left with an order for keys that the
  // giver no longer has.
  if (!canBeTaken(world, product, gift)) throw refuse(400, '赠送已失效')
  // Starts out as paid with nothing to pay. isGift keeps these shares out of the counts that earn
  // invitation rewards.
  const order = placeOrder<BreakOrder>('break', world, taker, {
    product_id: product.product_id,
    choice: { num: thing.keys.length },
    isFree: true,
    isAnonymous: false,
    isGift: true,
    goods: 0,
    pay: 0,
    address: addressesOf(world, taker.uid)[0],
    state: 'paid',
    paid: world.now(),
  })
  // Needs the new order's number, so it follows placeOrder. Each handover is appended: a key
  // passed to a second taker lists the first taker's order and then the second's.
  for (const key of product.keys.filter(({ secret_id }) => thing.keys.includes(secret_id)))
    key.gifts = [...(key.gifts ?? []), order.group_order_id]
  // Kept beside the giver's order_id, because the two sides of the record list show different
  // orders.
  thing.taken = { order_id: order.order_id, time: world.now() }
  return { gift_info: { pay_type: order.payType, order_id: order.order_id, product_type: product.product_type } }
})

const person = (world: World, uid: number) => {
  // A uid without a user gives empty strings instead of failing.
  const { nickname = '', user_random_id = '' } = users(world)[uid] ?? {}
  return { nickname, user_random_id }
}

answer(giftSecretRecord, ({ world, user }, query) => {
  const kind = TYPES[Number(query.opt_type)]
  if (!kind) throw notMine('暂无记录')
  // Type 1 lists what the user gave; any other value lists what the user received.
  const isGiven = Number(query.type) === 1
  const all = (Object.values(gifts(world)) as Gift<KeyGift>[])
    .filter((gift) => gift.kind === 'keys' && (isGiven ? gift.from : gift.to) === user.uid)
    .filter(({ thing }) => breakOf(world, thing.product_id).product_type === kind)
    .reverse()
  // Only the requested page is turned into rows, while count covers all matching gifts.
  const list = paged(all, query).map((gift) => {
    const { product_id, keys, order_id, taken } = gift.thing
    const product = breakOf(world, product_id)
    return {
      image: product.image,
      store_name: product.name,
      num: keys.length,
      status: giftState(world, gift, canBeTaken(world, product, gift)),
      pay_type: 1,
      order_id: isGiven ? order_id : taken?.order_id,
      receive_time: taken ? moment(taken.time) : '',
      receive_user: gift.to ? person(world, gift.to) : undefined,
      from_user: person(world, gift.from),
    }
  })
  return { list, count: all.length }
})
