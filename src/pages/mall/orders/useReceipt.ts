import { reactive, ref } from 'vue'
import { ORDER_STATE } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { getOrderDetail, type OrderRecord, orderTake } from '@/api/orders'
import { useDeed } from '@/composables/useDeed'
import { modal } from '@/platform/dialogs'
import { refreshWindow } from '@/services/refreshWindow'
import { globalData } from '@/store/global'
import { readOrders } from '@/utils/orderCodes'
import { sameId } from '@/utils/values'

const CARE = { title: '确认收货', content: '为保障您的权益，请收到货确任无误后，再确认收货' }

/**
 * The buyer confirms that the goods are there. For another merchant's than the platform's own a `ReceiptNotice` asks, which
 * shows how to reach them.
 */
export function useReceipt(taken: () => unknown) {
  const order = ref<OrderRecord>()
  const asks = ref(false)

  const { run: take } = useDeed({
    about: (id: Id) => `take ${id}`,
    send: (id) => orderTake.answer(id),
    proof: { isDone: async (_, id) => readOrders((await getOrderDetail(id)).data).status !== ORDER_STATE.sent },
    success: '操作成功',
    unknown: { text: '网络异常，请稍后在订单中查看是否已确认收货' },
    renew: taken,
  })
  function confirm() {
    asks.value = false
    refreshWindow.reload() // the buyer may be back in the list before the reply comes
    return take(order.value!.order_id)
  }

  async function ask(asked: OrderRecord) {
    order.value = asked
    if (!sameId(globalData.official_mer_id, asked.mer_id)) asks.value = true
    else if (await modal(CARE)) await confirm()
  }
  return reactive({ order, asks, ask, confirm })
}
