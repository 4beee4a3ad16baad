/*
 * Takes goods from the warehouse to the buyer in three requests: one puts them in a cart, one
 * previews the order and one places it. Preview and order both split the carts with `shopsOf`, so
 * they count merchants, and with them the postage, in the same way. The order lists the warehouse
 * entries it draws on, and the handlers registered under 'pickup' reserve them when it is placed,
 * then release them when it is closed or ship them when it is sent.
 */
import { checkOrder, postCartAddNoVerify } from '../../src/api/checkout.ts'
import { newtihuo } from '../../src/api/warehouse.ts'
import { addressOf } from '../core/addresses.ts'
import { checkOut } from '../core/checkout.ts'
import { answer, notMine, refuse } from '../core/endpoints.ts'
import { type Entry, entriesOf, type Part, release, reserve, ship } from '../core/holdings.ts'
import { merchantOf } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { type GoodsOrder, item, parcel, sells } from '../orders/records.ts'
import { carts, cartsIn, type MallCart } from './carts.ts'
import { findGoods } from './goods.ts'

/** Goods out of the buyer's own warehouse, through the checkout: only the postage is paid, once for each merchant. */

interface PickupOrder extends GoodsOrder {
  parts: Part[]
}
const POSTAGE = 800

sells<PickupOrder>('pickup', {
  isPickup: true,
  // The reservation is filed under `group_order_id`, which is all that `closed` and `shipped` pass
  // on to find it again.
  placed: (world, { uid, parts, group_order_id }) => void reserve(world, uid, parts, group_order_id),
  closed: (world, { group_order_id }) => release(world, group_order_id),
  shipped: (world, { group_order_id }) => ship(world, group_order_id),
})

/**
 * Ids are compared as text, so a number and a string with the same digits match.
 */
const held = (world: World, { uid }: User, product_id: unknown) =>
  entriesOf(world, uid).filter((entry) => String(entry.product_id) === String(product_id))

answer(postCartAddNoVerify, ({ world, user }, { product_id, cart_num }) => {
  const [first] = held(world, user, product_id)
  // An id that the mall lists is refused here too, even if the warehouse holds an entry with it.
  if (!first || findGoods(world, product_id)) throw notMine('该商品暂未开售，敬请期待')
  if (!Number(first.product.is_show) || first.product.is_prop) throw refuse(610, '该商品暂不支持提货')
  // The number isn't held against the warehouse yet; `entriesFor` does that at the preview and
  // again at the order.
  const cart = carts.put(world, user, { product_id: Number(product_id), unique: '', num: Number(cart_num) })
  return { cart_id: cart.cart_id, product_key: cart.product_key }
})

/** The entries that a cart takes, each as far as it goes. */
function entriesFor(world: World, user: User, { product_id, num }: MallCart): { entry: Entry; num: number }[] {
  // Entries are used up in turn: a cart of 4 over entries of 2 and 3 takes 2 and 2, and later
  // entries give nothing.
  let left = num
  const taken = held(world, user, product_id).flatMap((entry) => {
    const part = Math.min(left, entry.num)
    left -= part
    return part > 0 ? [{ entry, num: part }] : []
  })
  // The second test catches a cart of 0, for which nothing is left over and yet nothing was taken.
  if (left > 0 || !taken.length) throw refuse(400, '仓库中的数量不足')
  return taken
}

function shopsOf(world: World, user: User, chosen: MallCart[]) {
  const all = chosen.flatMap((cart) => entriesFor(world, user, cart))
  // The set keeps each merchant once, in order of first appearance: entries of merchants 1, 2 and
  // 1 make two shops, so the postage is 1600 cents.
  const shops = [...new Set(all.map(({ entry }) => Number(entry.product.mer_id)))]
  return shops.map((mer_id) => ({ mer_id, taken: all.filter(({ entry }) => Number(entry.product.mer_id) === mer_id) }))
}

answer(checkOrder, ({ world, user }, { cart_id, address_id, pay_type }) => {
  if (pay_type !== 'storeItem') throw notMine('购物信息已失效，请重新选择')
  const shops = shopsOf(world, user, cartsIn(world, user, cart_id))
  // A missing or zero `address_id` doesn't stop the preview; it only turns the status into
  // 'noDeliver'.
  return {
    order: shops.map(({ mer_id, taken }) => {
      const { name, logo } = merchantOf(world, { mer_id })
      // The goods are the buyer's already, so their amounts are zero and the postage is the whole
      // price.
      const postage = yuan(POSTAGE)
      const amounts = { total_price: '0.00', coupon_price: '0.00', use_store_coupon: 0, use_coupon_product: [] }
      return {
        mer_id,
        mer_name: name,
        mer_show_name: name,
        mer_logo: logo,
        coupon: [],
        order: { ...amounts, pay_price: postage, postage_price: postage, total_num: sum(taken.map(({ num }) => num)) },
        list: taken.map(({ entry: { product, product_id }, num }) => ({
          cart_num: num,
          product_id,
          product_type: 0,
          product: { product_id, product_type: 0, store_name: product.store_name, image: product.image },
          productAttr: { price: '0.00', sku: '' },
        })),
      }
    }),
    order_type: 0,
    order_price: yuan(POSTAGE * shops.length),
    total_price: '0.00',
    postage_price: yuan(POSTAGE * shops.length),
    status: Number(address_id) ? 'finish' : 'noDeliver',
  }
})

answer(newtihuo, (call, request) => {
  const { world, user } = call
  const chosen = cartsIn(world, user, request.cart_id)
  const ids = chosen.map(({ cart_id }) => cart_id)
  // Payment is from the balance, whatever the request says. The callback works the entries out
  // afresh, so goods that have left the warehouse since the preview lead to a refusal.
  return checkOut<PickupOrder>('pickup', call, { pay_type: 'balance' }, ids, () => {
    const shops = shopsOf(world, user, chosen)
    const pay = POSTAGE * shops.length
    const marks = request.mark as Record<string, string>
    // The parcels' items and `parts` come from the same taken entries, so what the order shows and
    // what gets reserved agree in number.
    return {
      shops: shops.map(({ mer_id, taken }) =>
        parcel({
          mer_id,
          items: taken.map(({ entry, num }) =>
            item({ ...entry.product, product_id: Number(entry.product_id), product_type: 0 }, num),
          ),
          pay: POSTAGE,
          postage: POSTAGE,
          mark: String(marks?.[mer_id] ?? '').slice(0, 200),
        }),
      ),
      parts: shops.flatMap(({ taken }) => taken.map(({ entry: { id }, num }) => ({ id, num }))),
      address: addressOf(world, user, request.address_id),
      ...{ goods: 0, first: 0, reduction: 0, coupon: 0, pay },
    }
  })
})
