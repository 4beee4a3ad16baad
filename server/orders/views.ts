import type { CartGoods } from '../../src/api/checkout.ts'
import { ORDER_PAID_BY, ORDER_STATE } from '../../src/api/codes.ts'
import type { GroupOrderRecord, OrderProductRow, OrderRecord } from '../../src/api/orders.ts'
import { placeText } from '../core/addresses.ts'
import { moment } from '../core/clock.ts'
import { picture } from '../core/lists.ts'
import { merchantOf } from '../core/merchants.ts'
import { sum, yuan } from '../core/money.ts'
import type { Order } from '../core/orders.ts'
import type { World } from '../core/world.ts'
import { type Bought, countOf, type GoodsOrder, type Item, type ShopOrder, sellerOf } from './records.ts'

/** Orders as the app reads them. */

/** By their place in the app's list of pay channels. */
const PAY_TYPES: Record<string, [number: number, name: string]> = {
  balance: [ORDER_PAID_BY.balance, '点券支付'],
  alipayApp: [4, '支付宝'],
  storeItem: [ORDER_PAID_BY.pickup, '仓库提取'],
  KjWxWap: [8, '微信支付'],
  KjAliWap: [9, '支付宝'],
  jifen: [0, '积分支付'],
  offline: [3, '线下支付'],
}
export const payTypeOf = (order: Order) =>
  PAY_TYPES[sellerOf(order).isPickup ? 'storeItem' : order.channel] ?? ([3, '在线支付'] as const)

export const goodsTotal = ({ items }: ShopOrder) => sum(items.map(({ price, num }) => price * num))

/** 0 the final payment isn't open yet, 1 it can be made, 2 it is over. */
export function finalStage(world: World, { status, presale }: ShopOrder): 0 | 1 | 2 {
  if (status === ORDER_STATE.restMissed || !presale || presale.ends <= world.now()) return 2
  return presale.opens <= world.now() ? 1 : 0
}

const receiver = (order: Order) => ({
  real_name: order.address?.real_name ?? '',
  user_phone: order.address?.phone ?? '',
  user_address: order.address ? placeText(order.address) : '',
})

function goodsOf({ presale }: ShopOrder, item: Item): CartGoods {
  return {
    product: {
      product_id: item.product_id,
      product_type: item.product_type,
      store_name: item.name,
      image: item.image,
      fit_image_new: item.pictures ?? [],
      price: yuan(item.price),
      is_hide_price: 0,
      is_manghe: item.isBox ? 1 : 0,
    },
    productAttr: {
      product_id: item.product_id,
      image: item.skuImage ?? '',
      sku: item.sku ?? '',
      price: yuan(item.price),
      ot_price: yuan(item.before ?? item.price),
    },
    ...(presale && {
      productPresell: {
        store_name: item.name,
        presell_type: presale.type,
        delivery_type: presale.counts,
        delivery_day: presale.days,
        final_start_time: moment(presale.opens),
        final_end_time: moment(presale.ends),
      },
      productPresellAttr: { presell_price: yuan(item.price) },
    }),
  }
}

const rowOf = (shop: ShopOrder, item: Item): OrderProductRow => ({
  product_id: item.product_id,
  product_sku: item.unique ?? '',
  product_num: item.num,
  refund_num: item.refund === 1 ? 0 : item.num - item.refunded,
  // Money that came back for a part marks all rows: the goods stay.
  is_refund: item.refund || (shop.returned && !item.revoked ? 2 : 0),
  is_revoke: item.revoked ? 1 : 0,
  cart_info: goodsOf(shop, item),
})

const presaleOf = (world: World, shop: ShopOrder) =>
  shop.presale && {
    presellOrder: {
      activeStatus: finalStage(world, shop),
      final_start_time: moment(shop.presale.opens),
      pay_price: yuan(shop.presale.rest),
    },
  }

export const CONFIRM_DAYS = 10
const DAY = 86_400_000
function confirmIn(world: World, { status, sent }: ShopOrder): string {
  const left = (sent?.time ?? 0) + CONFIRM_DAYS * DAY - world.now()
  return status === ORDER_STATE.sent && sent ? `还剩${Math.max(1, Math.ceil(left / DAY))}天自动确认` : ''
}

export function recordOf(world: World, { order, shop }: Bought): OrderRecord {
  const { name, logo, wechat } = merchantOf(world, shop)
  const [pay_type, pay_type_name] = payTypeOf(order)
  return {
    order_id: shop.order_id,
    order_sn: shop.order_sn,
    group_order_id: order.group_order_id,
    mer_id: shop.mer_id,
    merchant: { mer_show_name: name, mer_logo: logo, contact_code: picture('code', wechat) },
    status: shop.status,
    order_type: shop.code ? 1 : 0,
    activity_type: shop.activity,
    is_manghe: 0,
    paid: order.paid ? 1 : 0,
    pay_type,
    pay_type_name,
    pay_price: yuan(shop.pay),
    pay_postage: yuan(shop.postage),
    total_price: yuan(goodsTotal(shop)),
    presell_price: yuan(shop.pay),
    coupon_id: shop.coupon ? (order.coupons[0] ?? 1) : 0,
    coupon_price: yuan(shop.coupon),
    purchase_discount: 0,
    point_price: yuan(shop.points.worth),
    total_num: countOf(shop),
    create_time: moment(order.created),
    pay_time: order.paid ? moment(order.paid) : '',
    mark: shop.mark,
    remark: shop.isTold ? shop.remark : '',
    is_abnormal: shop.isTold && shop.remark ? 1 : 0,
    ...receiver(order),
    delivery_type: shop.sent?.by ?? 0,
    delivery_name: shop.sent?.name ?? '',
    delivery_id: shop.sent?.number ?? '',
    delay_deliver: shop.delay === undefined ? 0 : 1,
    user_status: shop.delay ?? 0,
    count_down_desc: confirmIn(world, shop),
    ...(shop.code && { verify_code: shop.code, take: PLACE }),
    ...presaleOf(world, shop),
    orderProduct: shop.items.map((item) => rowOf(shop, item)),
  }
}

const PLACE: OrderRecord['take'] = {
  mer_take_name: '极昼卡社 · 城西体验店',
  mer_take_phone: '0571-88000000',
  mer_take_address: '浙江省杭州市西湖区文三路 478 号 B1 层 12 铺',
  mer_take_location: ['30.2741', '120.1230'],
  mer_take_day: [3, 5, 6, 7],
  mer_take_time: ['10:00', '21:30'],
}

export function checkoutOf(world: World, order: GoodsOrder): GroupOrderRecord {
  const { shops } = order
  return {
    group_order_id: order.group_order_id,
    group_order_sn: order.order_sn,
    pay_price: yuan(order.pay),
    total_price: yuan(sum(shops.map(goodsTotal))),
    pay_postage: yuan(sum(shops.map(({ postage }) => postage))),
    coupon_price: yuan(sum(shops.map(({ coupon }) => coupon))),
    cancel_time: moment(order.payUntil),
    create_time: moment(order.created),
    add_time_y: '',
    ...receiver(order),
    orderList: shops.map((shop) => ({
      order_id: shop.order_id,
      mer_id: shop.mer_id,
      activity_type: shop.activity,
      pay_price: yuan(shop.pay),
      ...presaleOf(world, shop),
      orderProduct: shop.items.map((item) => rowOf(shop, item)),
    })),
  }
}
