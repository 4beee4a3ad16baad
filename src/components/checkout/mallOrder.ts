import { activityList } from '@/api/activities'
import { type GroupOrderCheck, groupOrderCheck, presellOrderPay } from '@/api/checkout'
import type { Id, Switch } from '@/api/endpoint'
import { whileLoading } from '@/platform/dialogs'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { staticonEventPurchase, staticPay } from '@/services/deviceBridge'
import { openWarehouse } from '@/services/openers'
import { uid } from '@/store/app'
import { isOn, sameId } from '@/utils/values'
import { GROUP_CHECK } from './asking'
import type { CheckoutSettings, PaidOrder } from './settings'

export interface MallOrder {
  order_id: Id
  product_type?: number | string
  product_name?: string
  product_id?: Id
  product_num?: number
  is_manghe?: Switch
  erp_product_id?: string
}

const ORDERS = 'pages/users/order_list/index'
const UNPAID = 0
const TO_BE_SENT = 1
const PAID_AT_ONCE = ['', 'balance', 'storeItem']
const RESULT = 'pages/order_pay_status/index'

/** The tab of the buyer's orders where one that was paid by this channel is looked for, when its reply was lost. */
export const tabAfter = (channel: string) => ({ status: PAID_AT_ONCE.includes(channel) ? TO_BE_SENT : UNPAID })

/**
 * For pages with unpaid orders of the mall: `useCheckout(mallOrder(() => chosen.value))`. An order's own page pays the rest
 * of a presale.
 */
export function mallOrder(
  chosen: () => MallOrder | undefined,
  isPresale = false,
  origin: 'order_list' | 'order_pay' = 'order_list',
): CheckoutSettings<MallOrder> {
  // From the list of orders that follows a checkout, back leads on to "我的".
  const fromPage = origin === 'order_pay' ? { fromPage: origin } : {}
  const checks = new Map<Id, GroupOrderCheck>()

  const isBlindBox = ({ product_id }: MallOrder) =>
    activityList().then(
      ({ data }) => data.some((row) => sameId(row.product_id, product_id)),
      () => false,
    )

  return {
    records: ORDERS,
    recordsQuery: (channel) => ({ ...tabAfter(channel), ...fromPage }),
    order: () => chosen()?.order_id,
    note: () => ({ ...chosen()! }),
    ...(isPresale && { repay: (id: Id, type: string) => presellOrderPay.answer(id, { type }) }),
    asks: {
      ...GROUP_CHECK,
      async ask(order_id) {
        const { data, message } = await groupOrderCheck(order_id)
        checks.set(order_id, data)
        return { isPaid: isOn(data.paid), message }
      },
    },
    async paid(order, open) {
      const checked = checks.get(order.order_id)
      if (checked) {
        report(order, checked, origin)
        const isBox = isOn(checked.collageOrder?.is_manghe) || isOn(order.note?.is_manghe)
        return isBox ? openWarehouse(undefined, open) : open(ORDERS, { status: TO_BE_SENT, ...fromPage })
      }
      const { is_manghe, product_type, product_name, product_id, product_num } = order.note!
      const isBox = isOn(is_manghe) || (await whileLoading(() => isBlindBox(order.note!), '加载中...'))
      if (isBox) return openWarehouse(undefined, open)
      const goods = { product_type, product_name, product_id, product_num }
      return open(RESULT, { order_id: order.order_id, payType: order.channel, ...goods })
    },
    unpaid(order, open) {
      report(order, checks.get(order.order_id), origin)
      return open(ORDERS, fromPage)
    },
  }
}

function report(
  { order_id, channel, note }: PaidOrder<MallOrder>,
  checked: GroupOrderCheck | undefined,
  origin: string,
) {
  const { product_id, product_type, product_name, product_num, is_manghe, erp_product_id } = note!
  const isPaid = isOn(checked?.paid)
  const isBox = isOn(isPaid ? checked?.collageOrder?.is_manghe : is_manghe)
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
    user: uid.value,
    action: isPaid ? 'pay' : 'pay_fail',
    is_mh: isBox ? 1 : 0,
    product_id,
    erp_id: isBox ? `rkbox_${product_id}` : isPaid ? checked?.erp_product_id : erp_product_id,
    origin,
  })
  if (!checked || !isPaid) return
  const price = checked.pay_price
  const [type, name, id] = [product_type, product_name, product_id].map((value) => String(value ?? ''))
  staticPay(order_id, price, channel)
  staticonEventPurchase(type, name, id, product_num, channel, price)
  erpTrigger(ERP_ACTION.USER_RECHARGE, { user: uid.value, price, type: channel, order: checked.group_order_sn })
}
