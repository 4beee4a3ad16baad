import { ORDER_STATE, PRESELL_TYPE } from '../../src/api/codes.ts'
import { merchantOf } from '../core/merchants.ts'
import { sum } from '../core/money.ts'
import type { About, Order } from '../core/orders.ts'
import { ordersOf, payable } from '../core/orders.ts'
import type { World } from '../core/world.ts'

/**
 * Goods that were ordered, as their buyer and their merchant see them. One checkout holds an order for each merchant. An
 * area that sells or ships goods says once what happens to them, and hands its parcels over with each order:
 *
 *     interface PickupOrder extends GoodsOrder { … }
 *     sells<PickupOrder>('pickup', { shipped: (world, order) => ship(world, order.group_order_id), closed: … })
 *
 *     placeOrder<PickupOrder>('pickup', world, user, {
 *       shops: [parcel({ mer_id, items: [item(product, num)], pay: postage, postage })],
 *       …                                                                  // `checkOut` takes the same terms
 *     })
 *
 * From then on it is in the buyer's lists, unpaid or paid, and the merchant ships it.
 */
export interface Item {
  product_id: number
  product_type: number
  name: string
  image: string
  /** Names the chosen variant. */
  unique?: string
  /** How it reads, its picture, and more pictures where the goods are several cards. */
  sku?: string
  skuImage?: string
  pictures?: string[]
  /** In cents: what one costs, and what it cost before. */
  price: number
  before?: number
  num: number
  /** 0 none, 1 asked for, 2 in part, 3 in full. */
  refund: 0 | 1 | 2 | 3
  /** How many have been paid back. */
  refunded: number
  revoked?: true
  isBox?: true
}

export interface Presale {
  /** 1 all at once, 2 a deposit now and the rest later. */
  type: 1 | 2
  rest: number
  opens: number
  ends: number
  /** 1: the days count from the payment, else from the end of the presale. */
  counts: 1 | 2
  days: number
}

export interface Refund {
  kind: 'money' | 'goods'
  reason: string
  note: string
  pictures: string[]
  amount: number
  /** So many pieces of each row leave the order, if their full price comes back. */
  nums: number[]
  time: number
  /** The courier and the number of the parcel that comes back. */
  back?: { name: string; number: string }
}

/** One merchant's part of a checkout. Amounts are cents, `status` is the one that the app reads. */
export interface ShopOrder {
  order_id: number
  order_sn: string
  mer_id: number
  items: Item[]
  pay: number
  /** What it cost before the merchant has lowered it. */
  asked?: number
  postage: number
  coupon: number
  /** So many points have paid a part of it, or all: `pay` is without them. */
  points: { num: number; worth: number }
  /** What has been paid back of it. */
  returned: number
  status: number
  /** 0 goods, 2 presale, 4 group buying. */
  activity: 0 | 2 | 4
  presale?: Presale
  /** Fetched at the merchant's with this code. */
  code?: string
  /** The buyer's note, and the merchant's, which the buyer sees too when `isTold`. */
  mark: string
  remark: string
  isTold?: boolean
  /** Shipping is delayed to combine orders: 1 the buyer may urge it, 2 may refuse. */
  delay?: 0 | 1 | 2
  /** 1 by courier, 2 by the merchant's own person. */
  sent?: { by: 1 | 2; name: string; number: string; time: number; arrived?: number }
  refund?: Refund
  /** The buyer has put it out of his lists. */
  isDeleted?: true
}
export interface GoodsOrder extends Order {
  shops: ShopOrder[]
}

type Parcel = Pick<ShopOrder, 'mer_id' | 'items' | 'pay'> & Partial<ShopOrder>
export const parcel = (given: Parcel): ShopOrder => ({
  order_id: 0,
  order_sn: '',
  postage: 0,
  coupon: 0,
  points: { num: 0, worth: 0 },
  returned: 0,
  status: 0,
  activity: 0,
  mark: '',
  remark: '',
  ...given,
})

interface Goods {
  product_id: number
  product_type: number
  store_name: string
  image: string
}
export const item = (goods: Goods, num: number, price = 0): Item => ({
  product_id: goods.product_id,
  product_type: goods.product_type,
  name: goods.store_name,
  image: goods.image,
  price,
  num,
  refund: 0,
  refunded: 0,
})

interface Selling<O extends GoodsOrder> {
  placed?(world: World, order: O): void
  check?(world: World, order: O): void
  paid?(world: World, order: O): void
  /** Cancelled or run out, before it was paid. */
  closed?(world: World, order: O): void
  /** They have left for good. */
  shipped?(world: World, order: O, shop: ShopOrder): void
  /** One merchant's part is paid back, whether it was shipped or not: its status still tells. */
  returned?(world: World, order: O, shop: ShopOrder): void
  /** The goods are the buyer's own, out of the warehouse: only their postage was paid. */
  isPickup?: true
}
const sellers = new Map<string, Selling<GoodsOrder>>()
export const sellerOf = ({ kind }: Order) => sellers.get(kind)!

export function sells<O extends GoodsOrder>(kind: string, rules: Selling<O>): void {
  sellers.set(kind, rules as unknown as Selling<GoodsOrder>)
  payable<O>(kind, {
    placed(world, order) {
      number(world, order)
      rules.placed?.(world, order)
    },
    check: rules.check,
    paid(world, order) {
      for (const shop of order.shops)
        shop.status = shop.presale?.type === PRESELL_TYPE.deposit ? ORDER_STATE.restDue : ORDER_STATE.unsent
      rules.paid?.(world, order)
    },
    closed: rules.closed,
    about,
    isKept: true,
  })
}

/** The first merchant's order bears the number that the payment knows. */
export function number(world: World, order: GoodsOrder): void {
  for (const [index, shop] of order.shops.entries()) {
    shop.order_id = index ? world.id('order') : order.order_id
    shop.order_sn = index ? `${order.order_sn}-${index + 1}` : order.order_sn
  }
}

export const countOf = ({ items }: ShopOrder) => sum(items.map(({ num }) => num))

function about(world: World, order: GoodsOrder): About {
  const { shops } = order
  const [first] = shops
  const [goods] = first!.items
  const num = sum(shops.map(countOf))
  const title = num > 1 ? `${goods!.name} 等${num}件` : goods!.name
  return {
    shop: merchantOf(world, first!).name,
    title,
    num,
    product_id: goods!.product_id,
    isPickup: sellerOf(order).isPickup,
  }
}

export interface Bought {
  order: GoodsOrder
  shop: ShopOrder
}
/** Every merchant's order, the newest first. */
export const allBought = (world: World): Bought[] =>
  [...sellers.keys()]
    .flatMap((kind) => ordersOf<GoodsOrder>(kind).all(world))
    .sort((a, b) => b.created - a.created || b.group_order_id - a.group_order_id)
    .flatMap((order) => order.shops.map((shop) => ({ order, shop })))
