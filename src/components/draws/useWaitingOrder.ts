import { defineAsyncComponent, type MaybeRefOrGetter, reactive, ref, shallowRef, toValue, watch } from 'vue'
import type { Amount, Id } from '@/api/endpoint'
import { openOrders, PAY_TIME } from '@/components/checkout/openOrders'
import type { Query } from '@/platform/address'
import { onShow } from '@/platform/pages'
import { uid } from '@/store/app'
import { sameId } from '@/utils/values'

/** Shows the order; its code comes when there is one, also after a network failure. */
export const WaitingOrder = defineAsyncComponent({
  loader: () => import('./WaitingOrder.vue'),
  onError: (_, retry) => void setTimeout(retry, 2000),
})

/** What is kept with an order of draws that has gone to a payment channel. */
export interface DrawsOrdered {
  draws_of: Id
  price: Amount
  points?: Amount
  /** Opens the keys that were bought, where there are some. */
  keys?: Query
}

function orderOf(product: Id) {
  for (const { purchase, records, order_id, time, note } of openOrders.all()) {
    const ordered = note as DrawsOrdered | undefined
    if (order_id === undefined || time < Date.now() - PAY_TIME || !sameId(ordered?.draws_of, product)) continue
    return { purchase, records, order_id, ordered: ordered! }
  }
}

/**
 * A payment that the server hadn't heard of when the buyer came back may still arrive, and until then its order holds his
 * price, his coupon and his draws. So a page of draws shows it, and buys nothing else before it is paid or cancelled:
 *
 *     const waiting = useWaitingOrder(id, () => isOpen.value)
 *     if (waiting.mayBuy()) …
 *
 *     <WaitingOrder v-if="waiting.order" :key="waiting.order.purchase" :waiting="waiting" @paid="showPrizes" @closed="reload" />
 */
export function useWaitingOrder(product: MaybeRefOrGetter<Id>, isBuying: () => boolean) {
  const order = shallowRef<ReturnType<typeof orderOf>>()
  /** The buyer wants the next draws: he is led to the payment. */
  const isWanted = ref(false)

  /** A purchase under way looks after its own order. */
  function find() {
    order.value = isBuying() ? undefined : orderOf(toValue(product))
  }
  onShow(find)
  watch([() => toValue(product), isBuying, uid, openOrders.kept], find)

  return reactive({
    order,
    isWanted,
    find,
    mayBuy() {
      find()
      isWanted.value = order.value !== undefined
      return !isWanted.value
    },
  })
}

export type Waiting = ReturnType<typeof useWaitingOrder>
