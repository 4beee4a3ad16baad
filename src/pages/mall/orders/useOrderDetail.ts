/*
 * Gathers what the page of a paid order needs: the order itself, its code, the receipt, deleting,
 * buying again and a presale's final payment. `load` is the centre: it runs at each show, after a
 * refused deletion and on behalf of the receipt, so the callback given to `useOrder` must bear
 * being run many times.
 */
import { computed, ref } from 'vue'
import { getUserInfo } from '@/api/account'
import { ORDER_STATE } from '@/api/codes'
import type { Amount } from '@/api/endpoint'
import { getOrderDetail, type OrderRecord, orderAgain, orderDel, verifyCode } from '@/api/orders'
import { isRefusal } from '@/api/request'
import type { PayChannel } from '@/api/shared'
import { mallOrder } from '@/components/checkout/mallOrder'
import { useCheckout } from '@/components/checkout/useCheckout'
import { useDeed } from '@/composables/useDeed'
import { useSend } from '@/composables/useSend'
import { modal } from '@/platform/dialogs'
import { useGoOn, useLeave } from '@/platform/pages'
import { refreshWindow } from '@/services/refreshWindow'
import { globalData } from '@/store/global'
import { pause } from '@/utils/time'
import { useOrder } from './useOrder'
import { useReceipt } from './useReceipt'

const SHORT = 800

/** A paid order with all that its buyer can do. */
export function useOrderDetail() {
  const isReturned = ref(false)
  const code = ref('')
  const { order_id, order, problem, load } = useOrder(getOrderDetail, (loaded: OrderRecord) => {
    // Only ever set here: once the order was seen refunded, later loads don't take it back.
    if (loaded.status === ORDER_STATE.refunded) isReturned.value = true
    if (loaded.order_type !== 1) return
    // Not awaited, so the order shows without it; a failure leaves the former code, which is '' at
    // first.
    verifyCode(order_id).then(
      ({ data }) => {
        code.value = data.qrcode
      },
      () => {},
    )
  })

  const receipt = useReceipt(load)

  const leave = useLeave()
  const goOn = useGoOn()
  // Deleting and cancelling are the same deed. Its proof asks for the order again: when the server
  // refuses to show it, the order counts as gone.
  const { run: remove } = useDeed({
    about: (_: string | undefined) => `delete ${order_id}`,
    send() {
      refreshWindow.reload() // the buyer may be back in the list before the reply comes
      return orderDel.answer(order_id)
    },
    proof: { isDone: async () => isRefusal(await getOrderDetail.answer(order_id)) },
    // The caller's text goes first, then the server's message, then the general one; `cancel`
    // passes undefined and so gets one of the last two.
    success: (answer, done) => done ?? answer?.message ?? '操作成功',
    async done() {
      // Leaving at once would take the page away together with the news of success.
      await pause(SHORT)
      await leave()
    },
    refused() {
      // The order may have moved on since it was shown, so it is read again.
      void load()
      return false
    },
    unknown: { text: '网络异常，请稍后在订单列表中查看' },
  })
  const cancel = async () => (await modal({ title: '提示', content: '确认取消该订单?' })) && remove(undefined)

  const { run: buyAgain } = useSend(
    async () => {
      // The same things have other names in this request: product_sku becomes product_attr_unique
      // and product_num becomes cart_num. The order must be loaded by now.
      const data = order.value!.orderProduct.map(({ product_id, product_sku: product_attr_unique, product_num }) => ({
        ...{ product_id, product_attr_unique, cart_num: product_num },
      }))
      const { cart_id } = (await orderAgain({ data })).data
      // cart_id is a list, and the page takes it as one text: [5, 6] becomes "5,6".
      await goOn('pages/users/order_confirm/order_pay', { cartId: cart_id.join() })
    },
    { mask: true },
  )

  return {
    order_id,
    order,
    problem,
    load,
    isReturned,
    code,
    receipt,
    remove,
    cancel,
    buyAgain,
    ...useRest(() => order.value),
  }
}

/** The final payment of a presale. */
function useRest(order: () => OrderRecord | undefined) {
  const balance = ref<Amount>(0)
  // Computed, so that the balance appears in its row as soon as `pay` has fetched it; until then
  // it reads 0.
  const channels = computed((): PayChannel[] => [
    { name: '微信支付', icon: 'public_icon_wechat_pay', value: 'wechat', title: '微信快捷支付', payStatus: 1 },
    { name: '支付宝支付', icon: 'public_icon_alipay', value: 'alipay', payStatus: Number(globalData.alipay_open) },
    {
      name: '点券支付',
      icon: 'public_icon_dq',
      value: 'balance',
      title: '可用点券:',
      payStatus: Number(globalData.yue_pay_status),
      number: balance.value,
    },
  ])
  const checkout = useCheckout(
    mallOrder(() => {
      // The payment describes the first goods only, while order_id needs an order that is loaded.
      const goods = order()?.orderProduct[0]
      const { product_type, store_name, product_id } = goods?.cart_info.product ?? {}
      const facts = { product_type, product_name: store_name, product_id, product_num: goods?.product_num }
      return { order_id: order()!.order_id, ...facts }
    }, true),
  )
  function pay() {
    refreshWindow.reload() // whatever becomes of it
    // The choice of channels opens without waiting for this; if it fails, the former balance
    // stays.
    getUserInfo().then(
      ({ data }) => {
        balance.value = data.now_money
      },
      () => {},
    )
    checkout.choosesChannel = true
  }
  return { channels, checkout, pay }
}
