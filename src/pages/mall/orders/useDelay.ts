/*
 * Sends the buyer's answer to a delayed shipment. Urging goes out at once; refusing first stores
 * the order and opens a question, and only `refuse` sends it. Both run through the same deed,
 * which closes the question when it is done.
 */
import { reactive, ref } from 'vue'
import type { Id } from '@/api/endpoint'
import { delayApi, getOrderDetail } from '@/api/orders'
import { useDeed } from '@/composables/useDeed'
import { isOn } from '@/utils/values'

const [URGE, REFUSE] = [1, 2] as const

/** A merchant wants to ship an order later, together with others: its buyer can urge him once, or refuse the delay. */
export function useDelay(answered: () => unknown) {
  const order = ref<Id>()
  const asks = ref(false)

  const { run: send } = useDeed({
    // Names the order but not the option, so urging and refusing one order share a name.
    about: (order_id: Id, _: 1 | 2) => `delay ${order_id}`,
    mask: '正在加载',
    send: (order_id, opt_type) => delayApi.answer({ order_id, opt_type }),
    proof: {
      async isDone(_, order_id, opt_type) {
        const { delay_deliver, user_status } = (await getOrderDetail(order_id)).data
        return !isOn(delay_deliver) || Number(user_status) !== opt_type
      },
    },
    success: (_, __, opt_type) => (opt_type === URGE ? '已催商家发货' : '已拒绝延迟发货'),
    done() {
      asks.value = false
    },
    unknown: { text: '网络异常，请稍后在订单中查看' },
    renew: answered,
  })
  function answer(order_id: Id, opt_type: 1 | 2) {
    if (opt_type === URGE) return void send(order_id, opt_type)
    order.value = order_id
    asks.value = true
  }
  // `refuse` relies on the order that `answer` has stored before.
  return reactive({ asks, answer, refuse: () => send(order.value!, REFUSE) })
}
