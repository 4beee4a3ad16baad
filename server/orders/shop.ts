/*
 * Answers the requests of a shop's staff: finding and counting orders, changing a price, shipping,
 * settling refunds and handing goods out by code. one and fetched look an order up among those of
 * the user's own shops, so each change starts with that check. stateOf turns the status of the
 * order and of the shop's part into one state, on which titles, types, filters and counts rest.
 * Shipping, handing out and refunds are left to functions of state.ts and refunds.ts, which throw
 * when the status doesn't allow the step.
 */
import { ORDER_STATE } from '../../src/api/codes.ts'
import {
  changeOrderPrice,
  confirmOffline,
  getCouriers,
  handOver,
  noteOrder,
  orderOfCode,
  refundShopOrder,
  refuseRefund,
  type ShopOrderRecord,
  type ShopOrderState,
  shipOrder,
  shopOrder,
  shopOrderCounts,
  shopOrders,
} from '../../src/api/shopOrders.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { merchantsRunBy } from '../core/merchants.ts'
import { cents, sum, yuan } from '../core/money.ts'
import { markPaid, newPage } from '../core/orders.ts'
import { type User, users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import type { Bought, ShopOrder } from './records.ts'
import { agree, refuseIt } from './refunds.ts'
import { bought, dispatch, handOut, shopsOrders } from './state.ts'
import { salesOf } from './statistics.ts'
import { COURIERS } from './tracking.ts'
import { goodsTotal, payTypeOf, recordOf } from './views.ts'

/** The merchant's side: the staff of a shop see its orders alone. */

function one(world: World, user: User, id: unknown): Bought {
  // Either will do, the id as a number or the serial number as text.
  const isIt = ({ shop }: Bought) => shop.order_id === Number(id) || shop.order_sn === String(id)
  const found = shopsOrders(world, user).find(isIt)
  if (!found) throw refuse(400, '订单不存在')
  return found
}

const CLOSED = ['cancelled', 'expired']
/**
 * The order of the tests matters. An unpaid order that has expired must come out closed, not
 * unpaid, and one with an open refund must leave the unsent ones whatever its status.
 */
function stateOf({ order, shop }: Bought): ShopOrderState | 'closed' {
  if (CLOSED.includes(order.state)) return 'closed'
  if (!order.paid) return 'unpaid'
  if (shop.refund) return 'refund'
  const { unsent, sent, received, done, joining, restDue, revoking } = ORDER_STATE
  if ([unsent, joining, restDue, revoking].includes(shop.status)) return 'unsent'
  if (shop.status === sent) return 'sent'
  return [received, done].includes(shop.status) ? 'done' : 'closed'
}
const TITLES = {
  unpaid: '待付款',
  refund: '退款申请中',
  unsent: '待发货',
  sent: '已发货',
  done: '已完成',
  closed: '交易关闭',
}
const SPECIAL: Record<number, string> = {
  [ORDER_STATE.received]: '已收货',
  [ORDER_STATE.joining]: '拼团中',
  [ORDER_STATE.restDue]: '待付尾款',
  [ORDER_STATE.revoking]: '撤销审核中',
}

/**
 * A code goes first, since goods to be fetched would otherwise read as waiting for shipment. The
 * finer words of SPECIAL count only for unsent and done, so a part under refund keeps its refund
 * title.
 */
function titleOf(one: Bought): string {
  const state = stateOf(one)
  if (state === 'unsent' && one.shop.code) return '待核销'
  return (['unsent', 'done'].includes(state) && SPECIAL[one.shop.status]) || TITLES[state]
}
/**
 * 1 is kept for what dispatch would accept: paid, unsent, without a refund or a code. An order
 * still waiting for its group or its rest payment gets 0.
 */
function typesOf(one: Bought): ShopOrderRecord['types'] {
  const state = stateOf(one)
  if (state === 'refund') return -1
  return state === 'unsent' && one.shop.status === ORDER_STATE.unsent && !one.shop.code ? 1 : 0
}

function recordFor(world: World, one: Bought): ShopOrderRecord {
  const { order, shop } = one
  const { orderProduct, verify_code: _, take: __, merchant: ___, ...record } = recordOf(world, one)
  const { nickname = '已注销用户', avatar = '' } = users(world)[order.uid] ?? {}
  const { refund, sent } = shop
  // Before anything is sent, a part without a code already counts as express. It is urged only at
  // a delay of exactly 0; dispatch clears the delay, and with it the mark.
  return {
    order_id: record.order_id,
    order_sn: record.order_sn,
    title: titleOf(one),
    types: typesOf(one),
    create_time: record.create_time,
    remark: shop.remark,
    is_told: shop.isTold ? 1 : 0,
    user: { nickname, avatar },
    real_name: record.real_name,
    user_phone: record.user_phone,
    user_address: record.user_address,
    orderProduct: shop.items.map(({ product_id, image, name, sku = '', price, before, num }) => ({
      product_num: num,
      cart_info: {
        product: { product_id, image, store_name: name, suk: sku, price: yuan(price) },
        productAttr: { ot_price: yuan(before ?? price) },
      },
    })),
    total_num: record.total_num,
    total_price: yuan(goodsTotal(shop)),
    coupon_price: record.coupon_price,
    pay_postage: record.pay_postage,
    pay_price: record.pay_price,
    paid: record.paid,
    pay_type: order.channel,
    pay_type_name: order.channel ? payTypeOf(order)[1] : '',
    mark: shop.mark,
    delivery_type: shop.code ? 'fictitious' : sent?.by === 2 ? 'send' : 'express',
    _status: sent ? 2 : 1,
    delivery_name: sent?.name ?? '',
    delivery_id: sent?.number ?? '',
    is_urged: shop.delay === 0 ? 1 : 0,
    ...(refund && {
      refund: {
        refund_type: refund.kind === 'goods' ? 2 : 1,
        refund_price: yuan(refund.amount),
        total_point: shop.points.num,
        refund_message: refund.reason,
        mark: refund.note,
        pics: refund.pictures,
        create_time: moment(refund.time),
        parcel: refund.back ? `${refund.back.name} ${refund.back.number}` : '',
      },
    }),
  }
}

/** The buyer may look at his own, by a link in the service chat; the shop's notes are not for him. */
answer(shopOrder, ({ world, user }, id) => {
  const isBuyers = ({ order, shop }: Bought) => order.uid === user.uid && shop.order_id === Number(id)
  // Searches all orders, not those of paidBy, so the buyer also finds one that is unpaid.
  const own = bought(world).find(isBuyers)
  // Staff who have bought in their own shop get the full record. For someone who is neither buyer
  // nor staff, one throws.
  if (!own || merchantsRunBy(world, user).some(({ mer_id }) => mer_id === own.shop.mer_id)) {
    return recordFor(world, one(world, user, id))
  }
  return { ...recordFor(world, own), remark: '', goname: 'looks' as const }
})

answer(shopOrders, ({ world, user }, { status, keyword, ...paging }) => {
  const word = String(keyword ?? '').trim()
  const all = shopsOrders(world, user).filter((one) => {
    const { order, shop } = one
    const texts = [shop.order_sn, order.address?.real_name, order.address?.phone, ...shop.items.map(({ name }) => name)]
    // An empty status or word lets everything through. An order may lack an address, hence the
    // optional access.
    return (!status || stateOf(one) === status) && (!word || texts.some((text) => text?.includes(word)))
  })
  return { list: paged(all, paging, 20).map((one) => recordFor(world, one)), count: all.length }
})

answer(shopOrderCounts, ({ world, user }) => {
  const all = shopsOrders(world, user)
  const count = (state: ShopOrderState) => all.filter((one) => stateOf(one) === state).length
  // salesOf goes by the calendar day, so this same time yesterday stands for the whole of that
  // day.
  const day = (back: number) => salesOf(all, world.now() - back * 86_400_000)
  // shopsOrders has already refused a user without a shop, so there is a first one to name.
  return {
    mer_name: merchantsRunBy(world, user)[0]!.name,
    unpaid: count('unpaid'),
    unsent: count('unsent'),
    sent: count('sent'),
    done: count('done'),
    refund: count('refund'),
    today: day(0),
    yesterday: day(1),
  }
})

/** Only downwards, so that nobody pays more than they have seen; a payment page that is open shows the old price and ends. */
answer(changeOrderPrice, ({ world, user }, id, { pay_price }) => {
  const { order, shop } = one(world, user, id)
  if (order.state !== 'unpaid') throw refuse(400, '只能修改待付款订单的价格')
  const pay = cents(pay_price)
  if (pay < 1 || pay > fullPrice(shop)) throw refuse(400, `价格应在 0.01 至 ${yuan(fullPrice(shop))} 元之间`)
  // Keeps the first price, and must come before pay changes. With 5000 asked and 4000 set, 4500 is
  // still allowed, 5001 is not.
  shop.asked ??= shop.pay
  shop.pay = pay
  order.pay = sum(order.shops.map((part) => part.pay))
  order.page = newPage()
})
const fullPrice = ({ asked, pay }: ShopOrder) => asked ?? pay

answer(noteOrder, ({ world, user }, id, { remark, is_told }) => {
  const { shop } = one(world, user, id)
  shop.remark = String(remark ?? '')
    .trim()
    .slice(0, 200)
  // Number comes first because Boolean('0') would be true.
  shop.isTold = Boolean(Number(is_told))
})

answer(confirmOffline, ({ world, user }, id) => {
  const { order } = one(world, user, id)
  if (order.channel !== 'offline') throw refuse(400, '该订单不是线下支付')
  markPaid(world, order)
})

// agree throws without an open request or above the amount asked for. A money refund below the
// full price leaves the goods with the buyer.
answer(refundShopOrder, ({ world, user }, id, { refund_price }) =>
  agree(world, one(world, user, id), cents(refund_price)),
)
answer(refuseRefund, ({ world, user }, id, { message }) => {
  // Trimmed before the test, so blanks alone are no reason; the buyer gets at most 100 characters
  // of it.
  const text = String(message ?? '').trim()
  if (!text) throw refuse(400, '请填写拒绝原因')
  refuseIt(world, one(world, user, id), text.slice(0, 100))
})

answer(getCouriers, () => COURIERS.map((label) => ({ label })))
answer(shipOrder, ({ world, user }, sn, { delivery_type, delivery_name, delivery_id }) => {
  const isSent = delivery_type === 'send'
  const [name, number] = [String(delivery_name).trim(), String(delivery_id).trim()]
  // A shop's own deliverer needs a name and a phone number of 11 digits starting with 1. A courier
  // must be one of COURIERS, with a parcel number of 6 to 30 letters, digits, underscores or
  // hyphens.
  if (isSent ? !name || !/^1\d{10}$/.test(number) : !COURIERS.includes(name) || !/^[\w-]{6,30}$/.test(number)) {
    throw refuse(400, isSent ? '请填写送货人和正确的电话' : '请填写正确的快递单号')
  }
  dispatch(world, one(world, user, sn), { by: isSent ? 2 : 1, name, number })
})

function fetched(world: World, user: User, code: unknown): Bought {
  // A part without a code never matches, as undefined doesn't equal a text. An unpaid order gets
  // the same answer as an unknown code.
  const found = shopsOrders(world, user).find(({ shop }) => shop.code === String(code))
  if (!found?.order.paid) throw refuse(400, '核销码不存在')
  return found
}
answer(orderOfCode, ({ world, user }, code) => recordFor(world, fetched(world, user, code)))
// The code stays on the order, so it can still be looked up afterwards; handOut refuses it the
// second time.
answer(handOver, ({ world, user }, code) => handOut(fetched(world, user, code).shop))
