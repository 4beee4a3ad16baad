import { ORDER_STATE } from '../../src/api/codes.ts'
import {
  applyRefund,
  refundable,
  refundDetail,
  refundedOrders,
  refundReasons,
  returnParcel,
  sendBack,
} from '../../src/api/orders.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import type { Entry } from '../core/holdings.ts'
import { paged } from '../core/lists.ts'
import { merchantOf } from '../core/merchants.ts'
import { cents, sum, yuan } from '../core/money.ts'
import { cancelOrder, findOrder, payBack } from '../core/orders.ts'
import type { World } from '../core/world.ts'
import { notify } from '../service/messages.ts'
import { payRestBack } from './presale.ts'
import { type Bought, type GoodsOrder, type Item, type ShopOrder, sellerOf } from './records.ts'
import { own, paidBy } from './state.ts'
import { COURIERS } from './tracking.ts'
import { goodsTotal, recordOf } from './views.ts'

/** Refunds: the buyer asks, the merchant pays back or refuses. */

const REASONS = ['不想要了 / 拍错了', '商品与描述不符', '卡片有折角或划痕', '少件 / 漏发', '一直未发货', '其他原因']
const OPEN = [0, 1, 2, 3]

const leftOf = ({ items }: ShopOrder) => items.map(({ num, refunded }) => num - refunded)

/** The full price of so many pieces of each row. The last ones bring back all that is left, before it is shipped the postage too. */
function most(shop: ShopOrder, nums = leftOf(shop)): number {
  const { items, pay, postage, returned, status } = shop
  const goods = Math.max(0, pay - postage)
  const left = Math.max(0, (status ? goods : pay) - returned)
  if (leftOf(shop).every((num, at) => num === nums[at])) return left
  // What the goods have really cost: a coupon or a changed price is spread over them.
  const chosen = sum(items.map(({ price }, at) => price * (nums[at] ?? 0)))
  return goods ? Math.min(left, Math.floor((goods * chosen) / goodsTotal(shop))) : 0
}

function open(world: World, user: Parameters<typeof own>[1], id: unknown): Bought {
  const found = own(world, user, id)
  const { shop, order } = found
  if (shop.refund) throw refuse(400, '该订单正在退款中')
  if (!OPEN.includes(shop.status) || !shop.items.some(({ num, refunded }) => num > refunded)) {
    throw refuse(400, '该订单当前不能申请售后')
  }
  // The buyer's own goods come back into the warehouse only while they are still there.
  if (!(most(shop) || shop.points.num) || (sellerOf(order).isPickup && shop.status)) {
    throw refuse(400, '该订单没有可退的金额')
  }
  return found
}

/** Several of one kind; a pickup, and what points have paid, goes back as a whole. */
const isByPiece = ({ order, shop }: Bought) => shop.items.length === 1 && !shop.points.num && !sellerOf(order).isPickup
/** Where points have paid all, there is no money to come back. */
const isAmount = (amount: number, highest: number) => (highest ? amount > 0 && amount <= highest : amount === 0)

answer(refundReasons, () => REASONS)
answer(refundable, ({ world, user }, id) => {
  const found = open(world, user, id)
  const { shop } = found
  const [{ num, refunded }] = shop.items as [Item]
  const isCounted = isByPiece(found)
  return {
    order_id: shop.order_id,
    mer_id: shop.mer_id,
    product: recordOf(world, found).orderProduct.filter(({ refund_num }) => refund_num > 0),
    order_status: shop.activity,
    type: isCounted ? 1 : 0,
    ...(isCounted && { prices: Array.from({ length: num - refunded }, (_, at) => yuan(most(shop, [at + 1]))) }),
    status: shop.status,
    refund_price: yuan(most(shop)),
    total_point: shop.points.num,
  }
})

answer(applyRefund, ({ world, user }, id, request) => {
  const { shop, order } = open(world, user, id)
  const [only] = shop.items
  const isPart = isByPiece({ order, shop }) && request.num !== undefined
  const nums = isPart ? [Number(request.num)] : leftOf(shop)
  if (isPart && !(Number.isInteger(nums[0]) && nums[0]! >= 1 && nums[0]! <= only!.num - only!.refunded)) {
    throw refuse(400, '退款件数有误')
  }
  const amount = cents(request.refund_price)
  const highest = most(shop, nums)
  if (!isAmount(amount, highest)) throw refuse(400, `退款金额应在 0.01 至 ${yuan(highest)} 元之间`)
  if (!request.refund_message) throw refuse(400, '请选择退款原因')
  shop.refund = {
    kind: Number(request.refund_type) === 2 ? 'goods' : 'money',
    reason: String(request.refund_message).slice(0, 60),
    note: String(request.mark ?? '').slice(0, 100),
    pictures: (request.pics ?? []).slice(0, 3).map(String),
    amount,
    nums,
    time: world.now(),
  }
  for (const [at, item] of shop.items.entries()) if (nums[at]) item.refund = 1
})

const stateOf = ({ items }: ShopOrder): Item['refund'] => {
  if (items.every(({ num, refunded }) => refunded >= num)) return 3
  return items.some(({ refunded }) => refunded) ? 2 : 0
}

/**
 * The merchant agrees, and the money goes back. Goods leave the order for their full price or when they were sent back;
 * less is money back for a part, and they stay the buyer's.
 */
export function agree(world: World, { order, shop }: Bought, amount: number): void {
  const { refund } = shop
  if (!refund) throw refuse(400, '买家没有申请退款')
  if (!isAmount(amount, refund.amount)) throw refuse(400, `退款金额不能超过 ${yuan(refund.amount)} 元`)
  const isGone = refund.kind === 'goods' || amount >= most(shop, refund.nums)
  shop.returned += amount
  payBack(world, order, amount - payRestBack(world, shop, amount))
  settleItems(shop, (item, at) => {
    if (isGone) item.refunded += refund.nums[at] ?? 0
  })
  if (stateOf(shop) === 3) {
    sellerOf(order).returned?.(world, order, shop)
    shop.status = ORDER_STATE.refunded
  }
  const points = stateOf(shop) === 3 && shop.points.num
  const back = [amount && `￥${yuan(amount)}`, points && `${points} 趣豆`].filter(Boolean).join('、')
  tell(world, { order, shop }, '退款成功', `${back} 已原路退回${isGone ? '' : '，商品仍为您保留'}`)
}

/**
 * A thing out of the warehouse that turns out not to be the buyer's leaves the pickup that it waits in. Where nothing is left
 * to ship the postage comes back; an order that isn't paid yet is closed, and its other goods lie in the warehouse again.
 */
export function leavePickup(world: World, { state, order: id, product_id, product }: Entry): void {
  if (state !== 'ordered') return
  const order = findOrder(world, id) as GoodsOrder
  if (order.state === 'unpaid') {
    cancelOrder(world, order)
    return
  }
  const shop = order.shops.find(({ mer_id }) => mer_id === Number(product.mer_id))!
  const left = shop.items.filter((one) => one.product_id !== Number(product_id))
  if (left.length) shop.items = left
  else revoke(world, { order, shop })
}

function revoke(world: World, { order, shop }: Bought): void {
  const amount = shop.pay - shop.returned
  shop.returned = shop.pay
  payBack(world, order, amount)
  settleItems(shop, (item) => {
    item.revoked = true
  })
  shop.status = ORDER_STATE.revoked
  tell(world, { order, shop }, '订单已取消', `商品已不在仓库中${amount ? `，￥${yuan(amount)} 已原路退回` : ''}`)
}

export function refuseIt(world: World, one: Bought, message: string): void {
  if (!one.shop.refund) throw refuse(400, '买家没有申请退款')
  settleItems(one.shop, () => {})
  tell(world, one, '商家拒绝了您的退款申请', message)
}

function settleItems(shop: ShopOrder, change: (item: Item, at: number) => void): void {
  shop.refund = undefined
  for (const [at, item] of shop.items.entries()) {
    change(item, at)
    item.refund = stateOf({ ...shop, items: [item] })
  }
}

function tell(world: World, { order, shop }: Bought, title: string, text: string) {
  const link = `/pages/order_details/index?order_id=${shop.order_id}`
  notify(world, order.uid, 'system', title, `订单 ${shop.order_sn}：${text}`, link)
}

const returned = ({ shop }: Bought) => shop.refund !== undefined || shop.returned > 0
const words = (shop: ShopOrder) => {
  const { refund } = shop
  if (!refund) return [ORDER_STATE.refunded, ORDER_STATE.revoked].includes(shop.status) ? '已退款' : '部分退款'
  if (refund.kind === 'money') return '等待商家处理'
  return refund.back ? '退货已寄出，等待商家收货' : '请寄回商品并填写物流单号'
}
answer(refundedOrders, ({ world, user }, paging) => {
  const all = paidBy(world, user).filter(returned)
  const list = paged(all, paging, 20).map(({ shop }) => ({
    order_id: shop.order_id,
    _status: {
      _type: shop.refund ? (-1 as const) : (-2 as const),
      _title: words(shop),
      _sends: shop.refund?.kind === 'goods' ? 1 : 0,
    },
    cartInfo: shop.items
      .filter(({ refund }) => refund || !stateOf(shop))
      .map(({ num, image, name, price, sku }) => ({
        cart_num: num,
        productInfo: {
          image,
          store_name: name,
          price: yuan(price),
          ...(sku && { attrInfo: { suk: sku, price: yuan(price) } }),
        },
      })),
    pay_price: yuan(shop.pay),
  }))
  return { list, count: all.length }
})

function sendable(world: World, user: Parameters<typeof own>[1], id: unknown): Bought {
  const found = own(world, user, id)
  if (found.shop.refund?.kind !== 'goods') throw refuse(400, '该订单没有进行中的退货')
  return found
}
answer(returnParcel, ({ world, user }, id) => {
  const { shop } = sendable(world, user, id)
  const { name, number } = shop.refund!.back ?? { name: '', number: '' }
  const receiver = `${merchantOf(world, shop).name} 售后部 0571-88000000\n浙江省金华市义乌市稠江街道物流园 6 号库`
  return { delivery_name: name, delivery_id: number, receiver, couriers: COURIERS }
})
answer(sendBack, ({ world, user }, id, { delivery_name, delivery_id }) => {
  const { shop } = sendable(world, user, id)
  const number = String(delivery_id).trim()
  if (!COURIERS.includes(delivery_name) || !/^[\w-]{6,30}$/.test(number)) throw refuse(400, '请填写正确的快递单号')
  shop.refund!.back = { name: delivery_name, number }
})

/** The card of a refund in the service chat; it bears the number of its order. */
answer(refundDetail, ({ world, user }, id) => {
  const found = own(world, user, id)
  const { shop } = found
  const rows = recordOf(world, found).orderProduct.filter(({ is_refund }) => is_refund)
  return {
    refund_order_id: shop.order_id,
    refund_order_sn: shop.order_sn,
    status_time: moment(shop.refund?.time ?? found.order.created),
    refund_num: sum(rows.map(({ product_num }) => product_num)),
    refundProduct: rows.map(({ cart_info }) => ({ product: { cart_info } })),
  }
})
