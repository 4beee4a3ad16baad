import { activityList } from '@/api/activities'
import { presellOrderPay } from '@/api/checkout'
import type { Id } from '@/api/endpoint'
import { whileLoading } from '@/platform/dialogs'
import { openWarehouse } from '@/services/openers'
import { isOn, sameId } from '@/utils/values'
import { type OrderGoods, type Origin, orderReports } from './orderReports'
import type { CheckoutSettings } from './settings'

export interface MallOrder extends OrderGoods {
  order_id: Id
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
  origin: Origin = 'order_list',
): CheckoutSettings<MallOrder> {
  // From the list of orders that follows a checkout, back leads on to "我的".
  const fromPage = origin === 'order_pay' ? { fromPage: origin } : {}
  const reports = orderReports(origin)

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
    asks: reports.asks,
    async paid(order, open) {
      const payment = reports.paid(order)
      if (payment) {
        const isBox = isOn(payment.collageOrder?.is_manghe) || isOn(order.note?.is_manghe)
        return isBox ? openWarehouse(undefined, open) : open(ORDERS, { status: TO_BE_SENT, ...fromPage })
      }
      const { is_manghe, product_type, product_name, product_id, product_num } = order.note!
      const isBox = isOn(is_manghe) || (await whileLoading(() => isBlindBox(order.note!), '加载中...'))
      if (isBox) return openWarehouse(undefined, open)
      const goods = { product_type, product_name, product_id, product_num }
      return open(RESULT, { order_id: order.order_id, payType: order.channel, ...goods })
    },
    unpaid(order, open) {
      reports.unpaid(order)
      return open(ORDERS, fromPage)
    },
  }
}
