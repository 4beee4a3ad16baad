/*
 * Leads from chosen goods to a priced order preview. Every choice passes through `choose`, which
 * checks goods, variant and number before a cart is written. For the preview, carts become lines,
 * lines are grouped by merchant, and each group is priced by itself in pricing.ts before being put
 * into the shape the checkout page reads. Amounts stay numbers until `yuan` turns them into what
 * is shown.
 */
import {
  type CartCreateRequest,
  changeCartNum,
  checkOrder,
  type OrderCheckGroup,
  type OrderCheckLine,
  postCartAddNoVerify,
} from '../../src/api/checkout.ts'
import { PRESELL_TYPE, PRODUCT_TYPE } from '../../src/api/codes.ts'
import { orderAgain } from '../../src/api/orders.ts'
import { type Address, addresses } from '../core/addresses.ts'
import { type Cart, cartsOf } from '../core/carts.ts'
import { moment } from '../core/clock.ts'
import { holdingRecord } from '../core/coupons.ts'
import { answer, notMine, refuse } from '../core/endpoints.ts'
import { merchantOf, STAFFED_SHOP } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import { orderOfCart } from '../core/orders.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { boxRates } from './boxes.ts'
import { type Goods, goodsOf, variantOf } from './goods.ts'
import { byMerchant, couponsOf, isReached, type Line, type Part, partOf, priceOf } from './pricing.ts'

/** From the choice of goods to their price. */

export interface MallCart extends Cart {
  num: number
  /**
   * Names the chosen variant of the goods; together with the product id it is enough to find price
   * and stock again.
   */
  unique: string
}
export const carts = cartsOf<MallCart>('mall')

/**
 * Accepts whole numbers from 1 up, also as text. Stock is checked before the limit for one
 * purchase: with 5 in stock and a limit of 3, asking for 4 fails on the limit, asking for 6 on the
 * stock. Without a limit, or with 0, stock alone decides.
 */
function count(value: unknown, { most }: Goods, stock: number): number {
  const num = Number(value)
  if (!Number.isInteger(num) || num < 1) throw refuse(400, '购买数量有误')
  if (num > stock) throw refuse(400, '库存不足')
  if (most && num > most) throw refuse(400, `单次购买件数不能超过${most}件！`)
  return num
}

/**
 * Returns the id and `unique` of what was found, not those of the request, so a cart holds only
 * values that have been looked up. Goods sold for pieces are refused.
 */
function choose(world: World, request: Partial<CartCreateRequest>) {
  const goods = goodsOf(world, request.product_id)
  const [, variant] = variantOf(goods, request.product_attr_unique)
  if (goods.pieces) throw refuse(400, '该商品仅支持碎片兑换')
  return { product_id: goods.product_id, unique: variant.unique, num: count(request.cart_num, goods, variant.stock) }
}

answer(postCartAddNoVerify, ({ world, user }, request) => {
  if (request.store_id) throw notMine('仓库中没有该商品') // out of the warehouse, see warehouse/pickups.ts
  const { cart_id, product_key } = carts.put(world, user, choose(world, request))
  return { cart_id, product_key }
})

answer(orderAgain, ({ world, user }, { data }) => {
  // Two passes on purpose: `choose` throws on the first row that can't be bought, before any cart
  // has been written.
  const chosen = data.map((row) => choose(world, row)) // all of them, or none
  return { cart_id: chosen.map((one) => carts.put(world, user, one).cart_id) }
})

answer(changeCartNum, ({ world, user }, id, { cart_num }) => {
  const cart = carts.own(world, user, id)
  // Lines read the number from the cart itself, so it must stay as it was once an order has been
  // made from it.
  if (orderOfCart(world, cart.cart_id)) throw refuse(400, '订单已提交，数量无法更改')
  // Runs the full check again, as stock may have changed since. The cart calls its variant
  // `unique`, the request `product_attr_unique`, hence the renaming; only the number is taken
  // over.
  cart.num = choose(world, { ...cart, product_attr_unique: cart.unique, cart_num: Number(cart_num) }).num
})

/**
 * Takes one id or a list of them, and each is looked up as a cart of this user.
 */
export const cartsIn = (world: World, user: User, ids: unknown): MallCart[] =>
  [ids].flat().map((id) => carts.own(world, user, id))

/**
 * A cart stores no price: goods and variant are looked up on each call, so a line shows them as
 * they are now.
 */
export const linesOf = (world: World, chosen: MallCart[]): Line[] =>
  chosen.map(({ product_id, unique, num }) => {
    const goods = goodsOf(world, product_id)
    const [key, variant] = variantOf(goods, unique)
    return { goods, key, variant, num }
  })

const DAY = 86_400_000
/** The rest of a presale can be paid for a week, five days from now. */
export const presaleOf = (world: World) => ({ opens: world.now() + 5 * DAY, ends: world.now() + 12 * DAY, days: 15 })

/**
 * Goods with a deposit get the presale parts as well. The rest is the variant's price less the
 * deposit: 50000 and 10000 cents leave 40000 to pay later. `undelivered` is 1 where the address,
 * or the lack of one, keeps the line from being reached.
 */
function lineRecord(world: World, line: Line, address?: Address): OrderCheckLine {
  const { goods, key, variant, num } = line
  const { opens, days } = presaleOf(world)
  return {
    cart_num: num,
    product_id: goods.product_id,
    product_type: goods.product_type,
    undelivered: isReached(line, address) ? 0 : 1,
    product: {
      product_id: goods.product_id,
      product_type: goods.product_type,
      store_name: goods.name,
      image: goods.pictures[0]!,
      is_hide_price: 0,
      is_point_buy: goods.takesPoints ? 1 : 0,
      is_manghe: goods.isBox ? 1 : 0,
      erp_product_id: goods.product_id,
      ...(goods.isBox && { manghe_rate: { level: boxRates } }),
    },
    productAttr: { image: variant.image, sku: key, price: yuan(variant.price) },
    ...(goods.deposit !== undefined && {
      productPresell: {
        store_name: goods.name,
        presell_type: PRESELL_TYPE.deposit,
        delivery_type: 1,
        delivery_day: days,
        final_start_time: moment(opens),
      },
      productPresellAttr: {
        image: variant.image,
        presell_price: yuan(variant.price),
        down_price: yuan(goods.deposit),
        final_price: yuan(variant.price - goods.deposit),
      },
    }),
  }
}

function groupRecord(world: World, user: User, part: Part, address?: Address): OrderCheckGroup {
  const { mer_id, lines, goods, holding } = part
  const { name, logo } = merchantOf(world, part)
  // The coupon in use is recognised as the same object that `partOf` put into `holding`, so a copy
  // would leave none checked.
  const coupon = couponsOf(world, user, mer_id, lines).map((one) => ({
    ...holdingRecord(world, one, goods),
    checked: one === holding,
  }))
  const applied = coupon.find(({ checked }) => checked)
  // A coupon of type 1 is also listed under the product of the group's first line: coupon 9 on
  // product 41 gives `{ 41: 9 }`. Otherwise an empty list is sent.
  const isListed = Number(applied?.coupon.type) === 1
  // Collecting in person is offered by `STAFFED_SHOP` alone, and not once a line has a deposit. A
  // single blind box in the group turns `openReceipt` off.
  return {
    mer_id,
    mer_name: name,
    mer_show_name: name,
    mer_logo: logo,
    coupon,
    order: {
      total_price: yuan(goods),
      pay_price: yuan(part.pay),
      org_price: yuan(part.org),
      postage_price: yuan(part.postage),
      coupon_price: yuan(part.coupon),
      purchase_discount: 0,
      use_store_coupon: applied?.coupon_user_id ?? 0,
      use_coupon_product: isListed ? { [lines[0]!.goods.product_id]: applied!.coupon_user_id } : [],
      total_num: sum(lines.map(({ num }) => num)),
    },
    take: {
      mer_take_status: mer_id === STAFFED_SHOP && !lines.some((line) => line.goods.deposit) ? 1 : 0,
      mer_take_name: `${name} · 城西体验店`,
      mer_take_address: '浙江省杭州市西湖区文三路 478 号 B1 层 12 铺',
      mer_take_location: ['30.2741', '120.1230'],
    },
    openReceipt: lines.some((line) => line.goods.isBox) ? 0 : 1,
    list: lines.map((line) => lineRecord(world, line, address)),
  }
}

// Only calculates: no order is stored and the carts stay as they are.
answer(checkOrder, ({ world, user }, { cart_id, address_id, pay_type }) => {
  if (pay_type === 'storeItem') throw notMine('仓库中没有该商品') // see warehouse/pickups.ts
  const lines = linesOf(world, cartsIn(world, user, cart_id))
  const address = addresses(world)[Number(address_id)]
  // The addresses of all users are in one record, so somebody else's id is treated as no address
  // at all.
  const mine = address?.uid === user.uid ? address : undefined
  const parts = byMerchant(lines).map(([mer_id, own]) => partOf(world, user, mer_id, own))
  // `order_price` adds up what each merchant's part comes to, while `total_price` is just price
  // times number over all lines: 2 at 3000 and 1 at 1500 cents make 7500. One line out of reach,
  // or no address, makes the whole preview 'noDeliver'.
  return {
    order: parts.map((part) => groupRecord(world, user, part, mine)),
    order_type: lines.some(({ goods }) => goods.deposit) ? PRODUCT_TYPE.presale : PRODUCT_TYPE.goods,
    order_price: yuan(sum(parts.map(({ pay }) => pay))),
    total_price: yuan(sum(lines.map((line) => priceOf(line) * line.num))),
    postage_price: yuan(sum(parts.map(({ postage }) => postage))),
    status: mine && lines.every((line) => isReached(line, mine)) ? 'finish' : 'noDeliver',
  }
})
