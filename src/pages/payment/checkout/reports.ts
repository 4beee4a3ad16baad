/*
 * Reports a purchase before it is paid: product actions go out through erpTrigger, a created order
 * through the functions of the device bridge. reportLeaving only picks an action name and hands
 * over to reportGoods, while reportOrder stays silent unless the reply really holds an order.
 */
import type { OrderPayResult } from '@/api/checkout'
import type { Envelope } from '@/api/endpoint'
import type { MallOrder } from '@/components/checkout/mallOrder'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { addOrderStorage, staticOrder, staticonEventCheckOut } from '@/services/deviceBridge'
import { uid } from '@/store/app'
import { isOn } from '@/utils/values'

type Goods = Omit<MallOrder, 'order_id'>

/** What the operator wants to know of a purchase that isn't paid yet. */
export function reportGoods(action: string, { product_id, is_manghe, erp_product_id }: Goods, origin = 'order_pay') {
  // A box is reported under its product id with a prefix, so product 12 becomes rkbox_12; other
  // goods keep their own ERP id, which may be undefined.
  const erp_id = isOn(is_manghe) ? `rkbox_${product_id}` : erp_product_id
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, { user: uid.value, action, is_mh: is_manghe, product_id, erp_id, origin })
}

const CANCELLED: Record<string, string> = {
  openBox: 'again_pay_cancel',
  mp: 'mp_pay_cancel',
  manghe_detail: 'mh_detail_pay_cancel',
  pelino: 'pk_pay_cancel',
}
/**
 * An origin without an entry, the empty default included, is reported as pay_cancel.
 */
export const reportLeaving = (goods: Goods, origin = '') => reportGoods(CANCELLED[origin] ?? 'pay_cancel', goods)

export function reportOrder({ status, data }: Envelope<OrderPayResult>, goods: Goods, amount: unknown) {
  const { order_id, paytype } = data?.result ?? {}
  if (Number(status) !== 200 || !order_id) return
  staticOrder(order_id, amount, paytype)
  addOrderStorage({ order_id, is_charge: 0, order_time: Date.now() })
  const { product_type, product_name, product_id, product_num } = goods
  // Missing fields become empty strings here; String(undefined) would send the word undefined.
  const [type, name, id] = [product_type, product_name, product_id].map((value) => String(value ?? ''))
  staticonEventCheckOut(type, name, id, product_num, paytype, amount)
}
