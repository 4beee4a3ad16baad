import { ref, shallowRef } from 'vue'
import type { Envelope, Id } from '@/api/endpoint'
import { toast, whileLoading } from '@/platform/dialogs'
import { hasNoReply } from '@/platform/http'
import { backTo, onShow, redirectPage, topPage, usePage } from '@/platform/pages'
import { refreshWindow } from '@/services/refreshWindow'
import { requireLogin } from '@/services/session'
import { readOrders } from '@/utils/orderCodes'
import { failureText } from '@/utils/values'

const ORDERS = 'pages/users/order_list/index'

/**
 * The order of this page, loaded at each show. One that can't be shown leads to the list; without a network what is there
 * stays, or `problem` takes its place.
 */
export function useOrder<T>(ask: (orderId: Id) => Promise<Envelope<T>>, loaded: (order: T) => void = () => {}) {
  const page = usePage()
  const order_id = page.query.order_id ?? ''
  const order = shallowRef<T>()
  const problem = ref('')

  async function load() {
    problem.value = ''
    try {
      const task = () => ask(order_id)
      const reply = await (order.value ? task() : whileLoading(task, '正在加载中'))
      const data = readOrders(reply.data)
      order.value = data
      loaded(data)
    } catch (error) {
      if (hasNoReply(error)) {
        if (!order.value) problem.value = failureText(error)
        return
      }
      await toast(failureText(error))
      if (topPage.value !== page) return
      refreshWindow.reload()
      void ((await backTo(ORDERS)) || redirectPage(ORDERS))
    }
  }
  onShow(() => requireLogin() && load())
  return { order_id, order, problem, load }
}
