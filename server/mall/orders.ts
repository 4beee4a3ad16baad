/*
 * Turns the chosen carts into an order with one parcel for each merchant. The endpoint picks the
 * kind, 'box' if every line is a box and 'goods' otherwise, and gives `checkOut` a callback that
 * checks the lines, prices each merchant's part, spreads the points and returns the order's
 * contents. The handlers registered under the same two kinds share `holding`, which takes and
 * gives back stock and points. They differ later on: goods can be returned shop by shop, while
 * boxes are opened once paid.
 */
import { type OrderCreateRequest, orderCreateNoVerify } from '../../src/api/checkout.ts'
import { ORDER_STATE, PRESELL_TYPE, PRODUCT_TYPE } from '../../src/api/codes.ts'
import { addressOf } from '../core/addresses.ts'
import { checkOut } from '../core/checkout.ts'
import { configuration } from '../core/config.ts'
import { bindCoupons, couponOf, holdings } from '../core/coupons.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { balance, cents, earn, spend, sum } from '../core/money.ts'
import type { Order } from '../core/orders.ts'
import { type User, users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { type GoodsOrder, type Item, parcel, type ShopOrder, sells } from '../orders/records.ts'
import { openBoxes } from './boxes.ts'
import { cartsIn, linesOf, presaleOf } from './carts.ts'
import { goodsOf, variantOf } from './goods.ts'
import { byMerchant, isReached, type Line, partOf, priceOf, worthOf } from './pricing.ts'

/** Goods that money buys: the merchants' orders take over from here. */

interface Chosen {
  product_id: number
  unique: string
  num: number
}
interface MallOrder extends GoodsOrder {
  /** Out of the stock while the order lives. */
  chosen: Chosen[]
}

/**
 * A `sign` of 1 takes from the stock and -1 puts back: with 6 in stock and a `num` of 2, placing
 * leaves 4 and closing makes it 6 again.
 */
function takeStock(world: World, { chosen }: Pick<MallOrder, 'chosen'>, sign: 1 | -1): void {
  for (const { product_id, unique, num } of chosen) variantOf(goodsOf(world, product_id), unique)[1].stock -= sign * num
}
const buyerOf = (world: World, { uid }: Order) => users(world)[uid]
const pointsOf = ({ shops }: MallOrder) => sum(shops.map(({ points }) => points.num))

/** What an order takes when it is placed goes back when it is closed. */
const holding = {
  placed(world: World, order: MallOrder) {
    takeStock(world, order, 1)
    spend(world, buyerOf(world, order)!, 'points', pointsOf(order), '订单抵扣')
  },
  closed(world: World, order: MallOrder) {
    takeStock(world, order, -1)
    const buyer = buyerOf(world, order)
    // The account may no longer be found at this point; the stock has gone back all the same.
    if (buyer) earn(world, buyer, 'points', pointsOf(order), '抵扣退回')
  },
}

/** What never left the shop is on sale again, and its coupon is the buyer's. */
function freeUnsent(world: World, { chosen, coupons }: MallOrder, { mer_id }: ShopOrder): void {
  // An order can span several merchants, so only this shop's variants go back; the rest still
  // belong to parcels that live on.
  takeStock(world, { chosen: chosen.filter((one) => goodsOf(world, one.product_id).mer_id === mer_id) }, -1)
  // Each merchant's part uses one coupon at most, so the merchant is enough to find the one to
  // free.
  const ofShop = coupons.filter((id) => couponOf(world, holdings(world)[id]!).mer_id === mer_id)
  bindCoupons(world, ofShop, 0)
}

sells<MallOrder>('goods', {
  ...holding,
  returned(world, order, shop) {
    // Once the parcel has left, stock and coupon stay as they are. The points that this shop's
    // part took are returned in both cases.
    if (shop.status === ORDER_STATE.unsent) freeUnsent(world, order, shop)
    const buyer = buyerOf(world, order)
    if (buyer) earn(world, buyer, 'points', shop.points.num, '抵扣退回')
  },
})

/** Among the buyer's orders until they are paid; then their contents lie in the warehouse, and nothing is sent. */
sells<MallOrder>('box', {
  ...holding,
  paid(world, { uid, chosen, shops }) {
    openBoxes(world, uid, sum(chosen.map(({ num }) => num)))
    for (const shop of shops) Object.assign(shop, { status: ORDER_STATE.done, isDeleted: true })
  },
})

/**
 * Carries the variant's full price even for a presale, where the shop's `pay` starts from the
 * deposit instead.
 */
const itemOf = (line: Line): Item => ({
  product_id: line.goods.product_id,
  product_type: line.goods.product_type,
  name: line.goods.name,
  image: line.goods.pictures[0]!,
  isBox: line.goods.isBox,
  unique: line.variant.unique,
  sku: line.key,
  skuImage: line.variant.image,
  price: line.variant.price,
  num: line.num,
  refund: 0,
  refunded: 0,
})

/** The coupon that the buyer names for a merchant; 0 is none. */
function named(coupon: OrderCreateRequest['coupon'], mer_id: number): number {
  // The request keys coupons by merchant. An entry names either one for the whole shop or an
  // object of product coupons, of which the first value counts.
  const { store: general, product } = (coupon as Record<string, { store?: unknown; product?: object }>)?.[mer_id] ?? {}
  // Anything missing or unreadable becomes 0, not undefined: `partOf` takes undefined as leave to
  // pick the best coupon, but 0 as a wish for none.
  return Number(general || Object.values(product ?? {})[0]) || 0
}

/** What points pay of the parts, the first one first. */
function deduct(world: World, user: User, request: OrderCreateRequest, lines: Line[], prices: number[]) {
  const hundredths = cents(request.point)
  const { qudou_buy_rate, div_power_list } = configuration(world)
  const rate = Number(qudou_buy_rate)
  const [power] = div_power_list
  const total = sum(prices)
  const takesPoints = Number(power?.point_buy_220324_switch) === 1 && lines[0]!.goods.takesPoints
  const isWhole = Number(power?.point_buy_zuhe_switch) !== 1
  // At a rate of 100, 25000 hundredths (250 points) are worth 250 cents; a fraction of a cent is
  // dropped.
  let left = worthOf(hundredths, rate)
  // Points may not exceed the total, and unless the second switch is on they must match it
  // exactly. The result counts only if points were asked for, so an order without any passes.
  const isWrong = !takesPoints || left > total || (isWhole && left !== total)
  if (hundredths && isWrong) throw refuse(400, '趣豆抵扣数有误，请重新确认')
  if (Math.ceil(hundredths / 100) > balance(user, 'points')) throw refuse(400, '您的趣豆不足以抵扣')
  // `left` runs down from part to part, so their order matters: prices of 1000 and 500 with 1200
  // to give get 1000 and 200. The points for each share are rounded up, so 1 cent at a rate of 150
  // costs 2 points. Each shop keeps its own share, which a later return gives back.
  return prices.map((price): ShopOrder['points'] => {
    const worth = Math.min(price, left)
    left -= worth
    return { num: Math.ceil((worth * rate) / 100), worth }
  })
}

answer(orderCreateNoVerify, (call, request) => {
  const { world, user } = call
  const carts = cartsIn(world, user, request.cart_id)
  const lines = linesOf(world, carts)
  const isBox = lines.every(({ goods }) => goods.isBox)

  return checkOut<MallOrder>(isBox ? 'box' : 'goods', call, request, ids(carts), () => {
    const address = isBox ? undefined : addressOf(world, user, request.address_id)
    // Stock is only compared here; it goes down in `placed`. Boxes skip the province check because
    // they have no address.
    for (const line of lines) {
      if (line.num > line.variant.stock) throw refuse(400, '库存不足')
      if (!isBox && !isReached(line, address)) throw refuse(400, '收货地址不在配送区域')
    }
    const fetched = (request.take ?? []).map(Number)
    const parts = byMerchant(lines).map(([mer_id, own]) =>
      partOf(world, user, mer_id, own, named(request.coupon, mer_id)),
    )
    // `org` leaves the postage out: goods for 5000 with 800 postage cost 5800 sent and 5000
    // fetched. Points are spread over these prices, so they can pay for postage too.
    const prices = parts.map(({ mer_id, pay, org }) => (fetched.includes(mer_id) ? org : pay))
    const points = deduct(world, user, request, lines, prices)

    // `parts`, `prices` and `points` share one order, so the index joins them. Sorting or
    // filtering one alone would charge a merchant for another's goods.
    const shops = parts.map(({ mer_id, lines: own, postage, coupon }, index): ShopOrder => {
      const isFetched = fetched.includes(mer_id)
      const { deposit } = own[0]!.goods
      return parcel({
        mer_id,
        items: own.map(itemOf),
        pay: prices[index]! - points[index]!.worth,
        points: points[index]!,
        postage: isFetched ? 0 : postage,
        coupon,
        mark: String(request.mark?.[mer_id] ?? '').slice(0, 200),
        ...(isFetched && { code: String(100_000_000 + Math.floor(world.random() * 900_000_000)) }),
        ...(deposit !== undefined && {
          activity: PRODUCT_TYPE.presale,
          presale: { type: PRESELL_TYPE.deposit, counts: 1, ...presaleOf(world), rest: restOf(own) },
        }),
      })
    })
    // `goods` is the sum before coupons, postage and points, while `pay` is what remains after
    // them. Parts without a coupon add nothing to `coupons`.
    return {
      shops,
      chosen: carts.map(({ product_id, unique, num }) => ({ product_id, unique, num })),
      goods: sum(parts.map(({ goods }) => goods)),
      coupon: sum(parts.map(({ coupon }) => coupon)),
      pay: sum(shops.map(({ pay }) => pay)),
      coupons: parts.flatMap(({ holding: one }) => one?.coupon_user_id ?? []),
      address,
    }
  })
})

const ids = (carts: { cart_id: number }[]) => carts.map(({ cart_id }) => cart_id)
/**
 * What a presale still owes after the deposit: two at 138000 cents with 20000 down leave 236000.
 * Lines without a deposit add 0.
 */
const restOf = (lines: Line[]) => sum(lines.map((line) => (line.variant.price - priceOf(line)) * line.num))
