import { reactive, ref } from 'vue'
import { type OrderRecord, orderTake } from '@/api/orders'
import { useSend } from '@/composables/useSend'
import { modal, toast } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { globalData } from '@/store/global'
import { sameId } from '@/utils/values'
import { refreshWindow } from './refreshWindow'

const CARE = { title: '确认收货', content: '为保障您的权益，请收到货确任无误后，再确认收货' }

/**
 * The buyer confirms that the goods are there. For another merchant's than the platform's own a `ReceiptNotice` asks, which
 * shows how to reach them.
 */
export function useReceipt(taken: () => unknown) {
  const order = ref<OrderRecord>()
  const asks = ref(false)

  const { run: confirm } = useSend(
    async () => {
      asks.value = false
      refreshWindow.reload() // the buyer may be back in the list before the toast has ended
      try {
        await orderTake(order.value!.order_id)
        await toast('操作成功', { icon: 'success' })
      } catch (error) {
        tellFailure(error) // perhaps only the reply was lost, so what the server knows is shown all the same
      }
      await taken()
    },
    { mask: true },
  )

  async function ask(asked: OrderRecord) {
    order.value = asked
    if (!sameId(globalData.official_mer_id, asked.mer_id)) asks.value = true
    else if (await modal(CARE)) await confirm()
  }
  return reactive({ order, asks, ask, confirm })
}
