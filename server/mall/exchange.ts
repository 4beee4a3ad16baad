/*
 * Sells goods for points or for pieces instead of money. Each of the two purchase endpoints looks
 * the goods up, turns away those that its currency can't buy and hands over to `exchange`, which
 * checks the number, the limit and the stock, takes the cost and then moves the goods. The stock
 * it lowers is the one in the shared goods records, so the money checkout sees the same numbers.
 */
import { buyStoreItemNoVerify } from '../../src/api/checkout.ts'
import { arrivalNoticeApi } from '../../src/api/mall.ts'
import { exchangePiece } from '../../src/api/warehouse.ts'
import { control } from '../core/control.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { store } from '../core/holdings.ts'
import { balance, type Currency, spend } from '../core/money.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { findGoods, type Goods, goodsOf, variantOf } from './goods.ts'
import { warehouseProduct } from './views.ts'

/** Goods that points or pieces buy: they lie in the warehouse at once. */

interface Wish {
  num?: unknown
  /** The chosen variant; without it the first that is there. */
  product_attr_unique?: unknown
}

function exchange(world: World, user: User, goods: Goods, wish: Wish, currency: Currency): void {
  const num = Number(wish.num)
  if (!Number.isInteger(num) || num < 1) throw refuse(400, '兑换数量有误')
  if (goods.most && num > goods.most) throw refuse(400, `单次购买件数不能超过${goods.most}件！`)
  const { product_attr_unique: unique } = wish
  // Only a missing choice falls back to the first variant with enough in stock. A named one goes
  // through `variantOf`, which refuses an unknown variant instead of swapping it.
  const chosen =
    unique === undefined
      ? Object.entries(goods.variants).find(([, { stock }]) => stock >= num)
      : variantOf(goods, unique)
  if (!chosen || chosen[1].stock < num) throw refuse(400, '对不起，库存不够！')
  const [key, variant] = chosen
  // The variant's own price plays no part: two badges at 2 pieces each cost 4 pieces, whichever
  // variant is taken.
  const cost = num * (currency === 'pieces' ? goods.pieces : goods.points)
  if (currency === 'pieces' && balance(user, currency) < cost) throw refuse(400, '碎片不足') // the pet calls them gold
  // Paying comes before the stock and the warehouse change, so if it throws, neither has been
  // touched.
  spend(world, user, currency, cost, `兑换${goods.name}`)
  variant.stock -= num
  goods.sold += num
  store(world, user.uid, warehouseProduct(world, goods, key), num)
}

answer(buyStoreItemNoVerify, ({ world, user }, request) => {
  const goods = goodsOf(world, request.product_id)
  // `takesPoints` is true by default, even for goods priced in pieces, so those need a check of
  // their own.
  if (!goods.takesPoints || goods.pieces || goods.deposit) throw refuse(400, '该商品不支持积分兑换')
  exchange(world, user, goods, request, 'points')
  return said('兑换成功', { order_id: 0 })
})

answer(exchangePiece, ({ world, user }, request) => {
  const goods = goodsOf(world, request.product_id)
  if (!goods.pieces) throw refuse(400, '该商品不支持碎片兑换')
  exchange(world, user, goods, request, 'pieces')
  return said('兑换成功')
})

answer(arrivalNoticeApi, ({ world }, { product_id, unique }) => {
  // Called for its refusals alone: unknown goods or an unknown variant throw before the promise is
  // made.
  variantOf(goodsOf(world, product_id), unique)
  return said('到货后将第一时间通知您')
})

/** POST /control/stock { product_id, stock }: so many of each variant are left. */
control('stock', ({ world }, { product_id, stock }) => {
  const goods = findGoods(world, product_id)
  if (!goods) throw new Error('No such goods')
  for (const variant of Object.values(goods.variants)) variant.stock = Number(stock)
})
