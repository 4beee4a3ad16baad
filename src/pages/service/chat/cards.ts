/*
 * Turns the records that come with a chat message, or a line of an order, into the few texts and
 * the picture that a card shows. `cardOf` picks the record by the type of the message; orders and
 * refunds go through `lineCard`, the other kinds are put together in place. A record without its
 * id gives no card, so callers have to be ready for undefined.
 */
import { MESSAGE_TYPE } from '@/api/codes'
import type { Amount, Id, Switch } from '@/api/endpoint'
import type { ServiceMessage } from '@/api/service'
import { openPage } from '@/platform/pages'
import { openMallGoods } from '@/services/openers'
import { yuan } from '@/utils/money'
import { isOn } from '@/utils/values'

/** What a card about goods, an order or a refund shows, in the talk and above it. */
export interface Card {
  title: string
  image?: string
  price?: string
  oldPrice?: string
  head?: string
  count?: string
  open?: () => unknown
}

/**
 * Undefined stands for "show no price", be the amount missing, empty or hidden. A 0 is none of
 * these and is formatted like other amounts.
 */
export const shownPrice = (amount: Amount | undefined, hidden?: Switch) =>
  amount === undefined || amount === '' || isOn(hidden) ? undefined : yuan(amount)

interface Line {
  cart_info?: {
    product?: { store_name: string; image: string; is_hide_price?: Switch }
    productAttr?: { price: Amount; ot_price?: Amount }
  }
}
/**
 * Each step down is optional, so a line without cart info still gives a card, with an empty title
 * and neither picture nor prices. The count is written as it comes: 3 reads 3件商品.
 */
export const lineCard = (line: Line | undefined, head: string, count: Id): Card => {
  const { product, productAttr } = line?.cart_info ?? {}
  return {
    head,
    title: product?.store_name ?? '',
    image: product?.image,
    count: `${count}件商品`,
    price: shownPrice(productAttr?.price, product?.is_hide_price),
    oldPrice: shownPrice(productAttr?.ot_price, product?.is_hide_price),
  }
}

/** The card of a message, unless its record is missing. The staff's own words for a refund differ. */
export function cardOf(message: ServiceMessage, isStaff: boolean): Card | undefined {
  const { product, orderInfo, refundOrder, presell, productGroup } = message
  // A switch compares strictly, so a type that arrives as text has to become a number first. A
  // type without a case ends in undefined, like a missing record.
  switch (Number(message.msn_type)) {
    case MESSAGE_TYPE.goods:
      return product?.product_id
        ? {
            title: product.store_name,
            image: product.image,
            price: yuan(product.price),
            open: () => openMallGoods(product.product_id),
          }
        : undefined
    case MESSAGE_TYPE.order: {
      if (!orderInfo?.order_id) return undefined
      const { order_id, order_sn, total_num, orderProduct } = orderInfo
      return {
        ...lineCard(orderProduct?.[0], `订单号：${order_sn}`, total_num),
        // The two pages read the same id under different names, `id` for the staff and `order_id`
        // for the buyer.
        open: () =>
          isStaff
            ? openPage('pages/admin/orderDetail/index', { id: order_id })
            : openPage('pages/order_details/index', { order_id }),
      }
    }
    case MESSAGE_TYPE.refund: {
      if (!refundOrder?.refund_order_id) return undefined
      const label = isStaff && Number(message.send_type) === 1 ? '订单号' : '退款单号'
      const head = `${label}：${refundOrder.refund_order_sn}`
      // No `open` is added here, so a refund card leads nowhere.
      return lineCard(refundOrder.refundProduct?.[0]?.product, head, refundOrder.refund_num)
    }
    case MESSAGE_TYPE.presale:
      return presell?.product && presell.product_presell_id
        ? { title: presell.store_name, image: presell.product.image, price: yuan(presell.price) }
        : undefined
    case MESSAGE_TYPE.groupBuying: {
      const { product: goods, product_group_id } = productGroup ?? {}
      return goods && product_group_id
        ? { title: goods.store_name, image: goods.image, price: yuan(goods.price) }
        : undefined
    }
  }
}
