/*
 * Loads the product or the order that the page's query names and offers it as a card with the type
 * and id that a message needs. The returned list is empty at first and fills as replies come in.
 */
import { ref } from 'vue'
import { MESSAGE_TYPE } from '@/api/codes'
import { getProductDetail } from '@/api/mall'
import { getOrderDetail } from '@/api/orders'
import { isGiven } from '@/utils/values'
import { type Card, lineCard, shownPrice } from './cards'

export interface Context extends Card {
  msn_type: (typeof MESSAGE_TYPE)['goods' | 'order']
  id: string
}

/** The goods or the order that the user came from, which can be sent into the talk. */
export function useContext({ productId, order_id }: Record<string, string | undefined>) {
  const contexts = ref<Context[]>([])
  // Cards are pushed as their replies arrive, so with both ids given the order may come before the
  // goods.
  const add = (context: Promise<Context>) => void context.then((card) => contexts.value.push(card)).catch(() => {}) // the talk goes on without it

  if (isGiven(productId)) {
    const card = getProductDetail(productId!).then(
      ({ data }): Context => ({
        msn_type: MESSAGE_TYPE.goods,
        id: productId!,
        title: data.store_name,
        image: data.image,
        price: shownPrice(data.price, data.is_hide_price),
        oldPrice: shownPrice(data.ot_price, data.is_hide_price),
      }),
    )
    add(card)
  }
  if (isGiven(order_id)) {
    const card = getOrderDetail(order_id!).then(({ data }): Context => {
      const head = `订单号：${data.order_sn}\n${data.pay_time}`
      // The head has two lines here, order number and payment time, while a card in the talk shows
      // the number alone.
      return { msn_type: MESSAGE_TYPE.order, id: order_id!, ...lineCard(data.orderProduct[0], head, data.total_num) }
    })
    add(card)
  }
  return contexts
}
