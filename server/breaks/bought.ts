/*
 * Turns a buyer's break orders into purchase records and order details. `boughtBy` selects the
 * orders of one kind of product and pairs each with its break and a status worked out on the spot.
 * `recordList` merges orders that stand alike into one row, `productOrders` keeps them single, and
 * `orderInfo` builds the details of one order. Statuses aren't stored here, so they follow the
 * order and the break whenever either changes.
 */
import { PAID_WITH, PURCHASE_STATUS } from '../../src/api/codes.ts'
import { placeText } from '../core/addresses.ts'
import { moment, secondsTo, unix } from '../core/clock.ts'
import { count } from '../core/counters.ts'
import { entriesOf, entriesWith } from '../core/holdings.ts'
import { followers, merchantOf } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import { findOrder } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import type { GoodsOrder } from '../orders/records.ts'
import { type Break, type BreakOrder, CARD_KEY, type CardKey, LUCKY_BOX, STATUS } from './records.ts'
import { findBreak, orders } from './state.ts'
import { stockOf } from './stock.ts'
import { buyWay, keysOf, on, shownKeys } from './views.ts'

/** What a buyer has bought, as the purchase records and the order details show it. */

/** What was shipped stays a hit, even if a changed report names the key no longer. */
const hasHit = (world: World, keys: CardKey[]) =>
  keys.some(({ isHit, secret_id }) => isHit || entriesWith(world, secret_id).some(({ is_base }) => !is_base))

function recordStatus(world: World, product: Break, order: BreakOrder): number {
  // The order's own state goes first, because the break's status says nothing about an order that
  // dropped out: a refunded order stays unfilled even when its break is published.
  const { state } = order
  if (state === 'unpaid') return PURCHASE_STATUS.unpaid
  if (state === 'cancelled') return PURCHASE_STATUS.cancelled
  if (state === 'expired') return PURCHASE_STATUS.failed
  if (state === 'refunded') return PURCHASE_STATUS.unfilled
  if (product.status === STATUS.onSale) return PURCHASE_STATUS.filling
  // Any status besides on sale and published ends here, so whether there was a hit is not told
  // before the report is out.
  if (product.status !== STATUS.published) return PURCHASE_STATUS.filled
  return hasHit(world, keysOf(product, order)) ? PURCHASE_STATUS.hit : PURCHASE_STATUS.base
}

/** Once the box is open, its cards lie in the warehouses and are given from there. */
export const canBeGiven = ({ status }: Break) => status !== STATUS.published && status !== STATUS.failed

/** When somebody last looked at the failed purchases of a kind. */
export const reads = slice('failures_read', (): Record<string, number> => ({}))

interface Bought {
  product: Break
  order: BreakOrder
  status: number
}

export const boughtBy = (world: World, uid: number, kind: number): Bought[] =>
  orders
    .all(world)
    .filter((order) => order.uid === uid && findBreak(world, order.product_id)?.product_type === kind)
    .reverse()
    .map((order) => {
      // The filter above has dropped orders whose break can't be found, which is what makes the
      // `!` hold.
      const product = findBreak(world, order.product_id)!
      return { product, order, status: recordStatus(world, product, order) }
    })

const sharesOf = (together: BreakOrder[]) => sum(together.map(({ choice }) => choice.num))

function row(world: World, { product, order, status }: Bought, together = [order]) {
  const shop = merchantOf(world, product)
  const { total, left } = stockOf(world, product)
  // Gifts count in `buy_count` but not in the price per share. With 3 shares bought for 9,000 and
  // 1 given, the count is 4 and the price is 9,000 / 3 = 3,000. A record of gifts alone has 0
  // shares bought, so the divisor falls back to 1.
  const bought = together.filter(({ isGift }) => !isGift)
  // Adds one part of the price over all merged orders, whereas ids, payment type and times in the
  // row come from `order` alone.
  const all = (part: 'pay' | 'first' | 'reduction' | 'coupon') => yuan(sum(together.map((one) => one[part])))
  return {
    order_id: order.order_id,
    pay_order_id: order.group_order_id,
    product_id: product.product_id,
    mer_id: product.mer_id,
    product_name: product.name,
    banner_image: product.pictures,
    mer_logo: shop.logo,
    mer_name: shop.name,
    ...buyWay(product),
    buy_count: sharesOf(together),
    secret_price: yuan(sum(bought.map(({ goods }) => goods)) / (sharesOf(bought) || 1)),
    pay_price: all('pay'),
    status,
    remain_time: secondsTo(world, order.payUntil),
    order_count: together.length,
    pay_type: order.payType,
    surplus_card: left,
    total_card: total,
    read_time: unix(reads(world)[`${order.uid} ${product.product_type}`] ?? 0),
    create_time: unix(order.created),
    is_gift: on(order.isGift),
    first_reduce_amount: all('first'),
    full_reduction_amount: all('reduction'),
    coupon_price: all('coupon'),
    purchase_discount: '0.00',
  }
}

/**
 * This relies on the numeric order of the codes: `cancelled` and everything above it stands alone,
 * everything below is merged. Renumbering the statuses would change the grouping.
 */
const isAlone = (status: number) => status >= PURCHASE_STATUS.cancelled

/** One record for all orders of a product that stand alike; unpaid, cancelled and missed ones stand alone. */
export function recordList(world: World, uid: number, kind: number, status: number) {
  // Status 0 asks for all records.
  const all = boughtBy(world, uid, kind).filter((one) => !status || one.status === status)
  const seen = new Set<string>()
  return all.flatMap((one) => {
    if (isAlone(one.status)) return [row(world, one)]
    // Breaks are compared as objects here but by id in `seen`, so `findBreak` has to return the
    // same object for the same id.
    const alike = all.filter(({ product, status }) => product === one.product && status === one.status)
    const name = `${one.product.product_id} ${one.status}`
    // The first order of a group has already made the row for all of them. Three filled orders of
    // one break give a single row, at the place of the first, with an `order_count` of 3.
    if (seen.has(name)) return []
    seen.add(name)
    return [
      row(
        world,
        one,
        alike.map(({ order }) => order),
      ),
    ]
  })
}

/** The single orders of a product; `filter` 1 keeps those that won a hit card, 2 those with base cards only. */
export const productOrders = (world: World, uid: number, kind: number, product_id: number, filter: number) =>
  boughtBy(world, uid, kind)
    .filter(({ product, status }) => product.product_id === product_id && !isAlone(status))
    .filter(({ status }) => !filter || status === (filter === 1 ? PURCHASE_STATUS.hit : PURCHASE_STATUS.base))
    .map((one) => row(world, one))

/** The merchant's parcel by which a won card is on its way. */
function parcelOf(world: World, uid: number, { mer_id }: Break, keys: CardKey[]): number {
  const ids = keys.map(({ secret_id }) => secret_id)
  // An entry's `product_id` is matched with the keys' `secret_id`. Base cards are passed over, and
  // the first hit found decides, even if others went with another parcel.
  const card = entriesOf(world, uid, 'shipped').find(
    ({ product_id, is_base }) => !is_base && ids.includes(Number(product_id)),
  )
  // The cast takes for granted that a shipped card's order is one for goods. Without such a card,
  // `pickup` is undefined and the result becomes 0.
  const pickup = card && (findOrder(world, card.order) as GoodsOrder)
  // One pickup can hold cards of several merchants, each with an `order_id` of its own, so the
  // part of this break's merchant is looked up.
  return pickup?.shops.find((shop) => shop.mer_id === mer_id)?.order_id ?? 0
}

export function orderInfo(world: World, order: BreakOrder) {
  // The break must exist; unlike `boughtBy`, nothing here filters out an order without one.
  const product = findBreak(world, order.product_id)!
  const shop = merchantOf(world, product)
  const keys = keysOf(product, order)
  const { address, choice } = order
  // The same object is sent as `open_card_config` and as `fu_box_config`, so a change here reaches
  // both.
  const config = {
    open_card_status: product.status,
    is_prize: on(hasHit(world, keys)),
    pokemon_status: 0,
    open_card_end_down: product.status === STATUS.onSale ? secondsTo(world, product.ends) : 0,
    product_id: product.product_id,
    mer_id: product.mer_id,
    is_like: on(followers.has(world, order.uid, shop.mer_id)),
    open_card_close_time: moment(product.ends),
    update_time: moment(product.ends),
    give_status: 1,
    ...buyWay(product),
  }
  const image = product.image
  // A cancelled or expired order shows 0 as its `pay_price`, whatever `pay` holds, while a
  // refunded one keeps its amount. `orderProduct` is there only for payment with money, and its
  // price is for one piece: goods of 9,000 for 3 give 3,000.
  return {
    is_gift: on(order.isGift),
    is_show_send_menu: on(order.state === 'paid' && canBeGiven(product) && keys.length),
    logistics_order_id: parcelOf(world, order.uid, product, keys),
    ka_mi: shownKeys(product, order),
    open_card_config: config,
    fu_box_config: config,
    order_info: {
      order_id: order.order_id,
      real_name: address?.real_name ?? '',
      user_phone: address?.phone ?? '',
      user_address: address ? placeText(address) : '',
      merchant: { mer_id: shop.mer_id, mer_logo: shop.logo, mer_show_name: shop.name },
      orderProduct:
        order.payType === PAID_WITH.money
          ? [{ cart_info: { product: { image, store_name: product.name, price: yuan(order.goods / choice.num) } } }]
          : undefined,
      image,
      store_name: product.name,
      total_num: choice.num,
      num: choice.num,
      point: order.points,
      order_sn: order.order_sn,
      first_reduce_amount: yuan(order.first),
      coupon_price: yuan(order.coupon),
      full_reduction_amount: yuan(order.reduction),
      purchase_discount: '0.00',
      total_price: yuan(order.goods),
      pay_price: yuan(['cancelled', 'expired'].includes(order.state) ? 0 : order.pay),
      pay_type_name: order.channel === 'balance' ? '点券支付' : '在线支付',
      create_time: moment(order.created),
      pay_time: order.paid ? moment(order.paid) : '',
    },
  }
}

/** The "我的" tab counts paid purchases whose break has not been opened yet. */
const running = (kind: number) => (world: World, user: User) =>
  boughtBy(world, user.uid, kind).filter(({ order }) => order.state === 'paid').length
// `running` takes the kind now and returns the function that the counter calls later with a world
// and a user.
count('openCardCount', running(CARD_KEY))
count('fuBoxCount', running(LUCKY_BOX))
