/*
 * Brings goods out of the warehouse and home, for the price of the postage. postCartAddNoVerify
 * checks a choice and makes a cart; checkOrder previews the parcels and their postage; newtihuo
 * and pickupMerchantGoods turn the carts into an order through checkOut. Preview and order share
 * linesOf and parcels, so both reckon alike. The hooks given to sells keep the holdings in step
 * with the order: reserved when it is placed, released when it is closed, shipped parcel by
 * parcel.
 */
import { checkOrder, postCartAddNoVerify } from '../../src/api/checkout.ts'
import { ORDER_STATE, REFUSED } from '../../src/api/codes.ts'
import { newtihuo, pickupMerchantGoods } from '../../src/api/warehouse.ts'
import { type Address, addresses, addressOf, labelOf } from '../core/addresses.ts'
import { type Cart, cartsOf } from '../core/carts.ts'
import { checkOut } from '../core/checkout.ts'
import { answer, notMine, refuse } from '../core/endpoints.ts'
import { type Entry, entriesOf, release, reserve, ship, taken } from '../core/holdings.ts'
import { isOfficial, merchantOf } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import { orderOfCart, ordersOf } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { countOf, type GoodsOrder, type Item, item, parcel, type ShopOrder, sells } from '../orders/records.ts'
import { skuOf } from './goods.ts'

/** Out of the warehouse and home: only the postage is paid. Until then the goods wait in the order. */

interface PickupCart extends Cart {
  /** The entry that was chosen; others of the same goods help out. */
  store_id: number
  /**
   * The variant's own code, kept here because linesOf looks the variant up again when the order is
   * made.
   */
  unique: string
  num: number
}
/**
 * Besides its parcels, a pickup order remembers how many pieces it takes from which entry, so that
 * exactly these can be reserved.
 */
interface PickupOrder extends GoodsOrder {
  parts: { id: number; num: number }[]
}
const carts = cartsOf<PickupCart>('pickup')
/** The mall's page of goods makes a cart of its own, also for those that the buyer has already. */
const mallCarts = cartsOf<PickupCart>('mall')

/**
 * Finds a cart of either kind. A cart that doesn't exist and one that belongs to somebody else get
 * the same answer.
 */
function cartOf(world: World, { uid }: User, id: unknown): PickupCart {
  const found = [...carts.all(world), ...mallCarts.all(world)].find(({ cart_id }) => cart_id === Number(id))
  if (found?.uid !== uid) throw notMine('购物信息已失效，请重新选择')
  return found
}

sells<PickupOrder>('pickup', {
  isPickup: true,
  // Reserved under the order's id, which the other hooks use to find the goods again without the
  // parts.
  placed: (world, { uid, parts, group_order_id }) => void reserve(world, uid, parts, group_order_id),
  closed: (world, { group_order_id }) => release(world, group_order_id),
  // Names the merchant too: an order may hold several parcels, and the others stay reserved when
  // one leaves.
  shipped: (world, { group_order_id }, { mer_id }) => ship(world, group_order_id, mer_id),
  returned: (world, { group_order_id }, { mer_id }) => release(world, group_order_id, mer_id),
})

const held = (world: World, { uid }: User, product_id: unknown) =>
  entriesOf(world, uid).filter((entry) => String(entry.product_id) === String(product_id))

/** Statuses that the app knows: this row can't be picked up, the others can. */

answer(postCartAddNoVerify, ({ world, user }, { product_id, store_id, cart_num, product_attr_unique }) => {
  const entries = held(world, user, product_id)
  const [first] = entries
  // With a store_id the goods were chosen from the warehouse and have left it since; without one
  // the buyer doesn't have them and they are not for sale.
  if (!first) throw store_id ? refuse(REFUSED.notPickable, '该商品已不在仓库中') : notMine('该商品暂未开售，敬请期待')
  const { product, take_num_limit } = first
  const num = Number(cart_num)
  if (!Number(product.is_show) || product.is_prop) throw refuse(REFUSED.notPickable, '该商品暂不支持提货')
  // The limit is what the user has of the product in all, not in the chosen entry: with entries of
  // 2 and 3 pieces, 5 can be picked up at once. A missing or unreadable count becomes NaN and
  // fails isInteger.
  if (!Number.isInteger(num) || num < 1 || num > sum(entries.map((entry) => entry.num))) {
    throw refuse(REFUSED.notPickable, '提货数量超过仓库中的数量')
  }
  // A limit of 0, or none, means that any number may go at once.
  if (take_num_limit && num > take_num_limit) throw refuse(REFUSED.notPickable, `该商品单次最多提货${take_num_limit}件`)
  const unique = String(product_attr_unique)
  if (variantOf(first, unique).stock < num) throw refuse(REFUSED.notPickable, '商品库存不足，请联系客服')
  const { cart_id, product_key } = carts.put(world, user, {
    product_id: Number(product_id),
    store_id: Number(store_id),
    unique,
    num,
  })
  return { cart_id, product_key }
})

/**
 * Goods with attributes need a matching unique and are refused without one. Goods without them
 * take their first variant, whatever unique was sent.
 */
function variantOf({ product, num }: Entry, unique: string) {
  const all = Object.entries(skuOf(product, num)).map(([key, variant]) => ({ key, ...variant }))
  const chosen = product.attr.length ? all.find((variant) => variant.unique === unique) : all[0]
  if (!chosen) throw refuse(REFUSED.notPickable, '请选择商品规格')
  // Without variants to choose from, stock is no limit of its own: the count has already been held
  // against the warehouse, and infinity lets the caller's comparison pass.
  return product.attr.length ? chosen : { ...chosen, stock: Number.POSITIVE_INFINITY }
}

/**
 * One cart made ready for an order: the item to show, the entries that it draws on, and the
 * merchant whose parcel it joins.
 */
interface Line {
  goods: Item
  parts: { id: number; num: number }[]
  mer_id: number
}

/** What the carts take, each from its own entry first. */
function linesOf(world: World, user: User, ids: unknown): Line[] {
  // Accepts a single id as well as a list. Each cart is looked up through cartOf, so one that
  // isn't the user's stops the whole request.
  return [ids].flat().map((id) => {
    const { product_id, store_id, num, unique } = cartOf(world, user, id)
    // The chosen entry compares as 1 against 0 and moves to the front; the others keep their
    // order. This matters below, where product and variant are read from entries[0] and taken
    // receives the entries in this order.
    const entries = held(world, user, product_id).sort((a, b) => Number(b.id === store_id) - Number(a.id === store_id))
    if (!entries.length) throw refuse(400, '该商品已不在仓库中，请重新选择')
    const { product } = entries[0]!
    const { store_name, image, product_type } = product
    const variant = variantOf(entries[0]!, unique)
    return {
      goods: {
        ...item({ product_id, product_type, store_name, image }, num),
        unique: variant.unique,
        sku: variant.key,
        skuImage: variant.image,
      },
      parts: taken(entries, num),
      mer_id: Number(product.mer_id),
    }
  })
}

/**
 * Each merchant sends a parcel of its own. Far provinces cost more, and three pieces or more cost nothing near by; nor does
 * what can still join a parcel of the same buyer.
 */
const FAR = /西藏|新疆|青海|内蒙古/
/**
 * Counted for each merchant apart: 2 pieces from one and 1 from another don't add up to 3.
 */
const FREE_FROM = 3
function parcels(world: World, lines: Line[], address?: Address): ShopOrder[] {
  // Without an address the destination counts as near, so a preview shows the lower postage until
  // one is chosen.
  const isFar = FAR.test(address?.province ?? '')
  return [...new Set(lines.map(({ mer_id }) => mer_id))].map((mer_id) => {
    const items = lines.filter((line) => line.mer_id === mer_id).map(({ goods }) => goods)
    // Near by, 2 pieces cost 1000 and 3 cost nothing; far away, 3 still cost 2000. A waiting
    // parcel makes either free.
    const isFree = (!isFar && sum(items.map(({ num }) => num)) >= FREE_FROM) || isWaiting(world, mer_id, address)
    const postage = isFree ? 0 : isFar ? 2000 : 1000
    return parcel({ mer_id, items, pay: postage, postage })
  })
}

/** A parcel whose postage is paid waits there to be sent to the same address. */
const isWaiting = (world: World, mer_id: number, to?: Address) =>
  ordersOf<PickupOrder>('pickup')
    .all(world)
    .filter(({ uid, state, address }) => state === 'paid' && to?.uid === uid && labelOf(address!) === labelOf(to))
    .some(({ shops }) => shops.some((shop) => shop.mer_id === mer_id && shop.status === ORDER_STATE.unsent))

answer(checkOrder, ({ world, user }, { cart_id, address_id, pay_type }) => {
  if (pay_type !== 'storeItem') throw notMine('购物信息已失效，请重新选择')
  // Once the carts have become an order, its own parcels are shown. Reckoning them anew could fail
  // or differ, since their goods are reserved by then. The first cart is enough to find the order,
  // as checkOut gets all the ids together.
  const ordered = orderOfCart(world, cartOf(world, user, [cart_id].flat()[0]).cart_id) as PickupOrder | undefined
  const known = addresses(world)[Number(address_id)]
  // Somebody else's address counts as none: the preview still comes, but with the status
  // "noDeliver".
  const address = known?.uid === user.uid ? known : undefined
  const shops = ordered?.shops ?? parcels(world, linesOf(world, user, cart_id), address)
  // yuan turns the sum into text, so it has to come after the adding.
  const postage = yuan(sum(shops.map((shop) => shop.postage)))
  return {
    order: shops.map((shop) => {
      const { mer_id, items } = shop
      const { name, logo } = merchantOf(world, shop)
      const amounts = { total_price: '0.00', coupon_price: '0.00', use_store_coupon: 0, use_coupon_product: [] }
      const [pay_price, total_num] = [yuan(shop.postage), countOf(shop)]
      return {
        mer_id,
        mer_name: name,
        mer_show_name: name,
        mer_logo: logo,
        coupon: [],
        order: { ...amounts, pay_price, postage_price: pay_price, total_num },
        list: items.map(({ product_id, product_type, name: store_name, image, num, sku = '' }) => ({
          cart_num: num,
          product_id,
          product_type,
          product: { product_id, product_type, store_name, image },
          productAttr: { price: '0.00', sku },
        })),
      }
    }),
    order_type: 0,
    order_price: postage,
    total_price: '0.00',
    postage_price: postage,
    status: address ? 'finish' : 'noDeliver',
  }
})

const PAY_TIME = 15 * 60_000

// One handler for both endpoints, which differ in whose goods they take: isOurs is true for
// official merchants and false for the others.
for (const [endpoint, isOurs] of [
  [newtihuo, true],
  [pickupMerchantGoods, false],
] as const) {
  answer(endpoint, (call, request) => {
    const { world, user } = call
    // Checks each cart's owner before anything is ordered, and turns the ids into the numbers that
    // the carts carry.
    const ids = [request.cart_id].flat().map((id) => cartOf(world, user, id).cart_id)
    // Other checkouts than the warehouse's own know no postage: the balance pays it.
    const isOwn = 'true_pay_type' in request
    const pay_type = isOwn ? request.true_pay_type : 'balance'
    return checkOut<PickupOrder>('pickup', call, { pay_type, real_name_price: request.real_name_price }, ids, () => {
      // Lines and postage are worked out afresh here instead of being taken from the preview,
      // because goods, address or a waiting parcel may have changed since.
      const lines = linesOf(world, user, ids)
      // A single line of the wrong kind refuses the whole pickup. Requests without true_pay_type
      // skip this, so they may mix both kinds.
      if (isOwn && lines.some((line) => isOfficial(line) !== isOurs)) throw refuse(400, '请分别提取官方与卡社的商品')
      const address = addressOf(world, user, request.address_id)
      const shops = parcels(world, lines, address)
      // Notes are keyed by mer_id, one for each parcel; a missing note becomes an empty string,
      // and a long one is cut to 200 characters.
      const marks = request.mark as Record<string, string>
      return {
        shops: shops.map((shop) => ({ ...shop, mark: String(marks?.[shop.mer_id] ?? '').slice(0, 200) })),
        parts: lines.flatMap(({ parts }) => parts),
        address,
        payUntil: world.now() + PAY_TIME,
        goods: 0,
        pay: sum(shops.map(({ postage }) => postage)),
      }
    })
  })
}
