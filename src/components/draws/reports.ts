/*
 * Passes the steps of one draw purchase on to analytics and the device bridge. `ordered` reads the
 * reply to the order request and `paid` the server's later check of that order, while `act` serves
 * steps that carry no order data. Neither `ordered` nor `paid` awaits what it calls, so a purchase
 * isn't held up here.
 */
import type { GroupOrderCheck, OrderPayResult } from '@/api/checkout'
import type { Envelope } from '@/api/endpoint'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import {
  addOrderStorage,
  staticOrder,
  staticonEventCheckOut,
  staticonEventPurchase,
  staticPay,
} from '@/services/deviceBridge'
import { uid } from '@/store/app'
import type { Purchase } from './kinds'

type Action = 'confirm_pay' | 'buy' | 'pay' | 'pay_fail'

/** What the operator's statistics hear of a purchase. */
export function purchaseReports({ product: { product_id, product_type, store_name } }: Purchase) {
  const goods = [String(product_type), String(store_name), String(product_id)] as const
  const act = (action: Action) =>
    erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
      user: uid.value,
      action,
      is_mh: 1,
      product_id,
      erp_id: `rkbox_${product_id}`,
      origin: 'order_pay',
    })

  return {
    act,
    ordered({ data }: Envelope<OrderPayResult>, count: number, amount: unknown) {
      const { order_id = '', paytype } = data.result ?? {}
      staticOrder(order_id, amount, paytype)
      addOrderStorage({ order_id, is_charge: 0, order_time: Date.now() })
      staticonEventCheckOut(...goods, count, paytype, amount)
      // A reply without an order id or channel still reaches the calls above, but doesn't count as
      // a 'buy'.
      if (order_id && paytype) act('buy')
    },
    // `type` is undefined for an order found again after a reload, since only its id and note were
    // kept.
    paid({ order_id, pay_price: price, group_order_sn, total_num }: GroupOrderCheck, type?: string) {
      staticPay(order_id, price, type)
      act('pay')
      staticonEventPurchase(...goods, total_num, type, price)
      erpTrigger(ERP_ACTION.USER_RECHARGE, { user: uid.value, price, type, order: group_order_sn })
    },
  }
}
