import { shallowRef } from 'vue'
import type { Envelope, Id } from '@/api/endpoint'
import { toast, whileLoading } from '@/platform/dialogs'
import { hasNoReply } from '@/platform/http'
import { onShow, redirectPage, topPage, usePage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { readOrders } from '@/utils/orderCodes'
import { failureText } from '@/utils/values'

/**
 * The order of this page, loaded at each show. One that can't be shown leads to the list; without a network what is there
 * stays.
 */
export function useOrder<T>(ask: (orderId: Id) => Promise<Envelope<T>>, loaded: (order: T) => void = () => {}) {
  const page = usePage()
  const order_id = page.query.order_id ?? ''
  const order = shallowRef<T>()

  async function load() {
    try {
      const task = () => ask(order_id)
      const reply = await (order.value ? task() : whileLoading(task, '正在加载中'))
      const data = readOrders(reply.data)
      order.value = data
      loaded(data)
    } catch (error) {
      await toast(failureText(error))
      if (order.value && hasNoReply(error)) return
      if (topPage.value === page) void redirectPage('pages/users/order_list/index')
    }
  }
  onShow(() => requireLogin() && load())
  return { order_id, order, load }
}
