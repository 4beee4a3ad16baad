/*
 * Builds and sends a refund request for the order in the page's query. The record tells what can
 * be asked back, the computed values lay the user's wish over it, and the deed checks and sends
 * the result. After success `message` is filled, and `close` empties it and leaves; a refusal
 * loads the record again, which may move the limits.
 */
import { computed, reactive, ref, toRefs } from 'vue'
import { applyRefund, getOrderDetail, type RefundRequest, refundable, refundReasons } from '@/api/orders'
import { useDeed } from '@/composables/useDeed'
import { useDraft } from '@/composables/useDraft'
import { useRecord } from '@/composables/useRecord'
import { back, openPage, pageStack, usePage } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { money } from '@/utils/money'
import { readOrders } from '@/utils/orderCodes'
import { isRefunding } from '../orders/wording'

const CHOICE = 'pages/users/refund/select'
const DONE = '申请已提交，商家会尽快处理，进度可在退货列表中查看'

/** What the user has entered; all pieces and their whole price go back until he says otherwise. */
interface Wish {
  reason: string
  note: string
  pics: string[]
  /**
   * Undefined until the user chooses, so that number and price follow what the server allows, even
   * after another load.
   */
  num?: number
  price?: string
}

/** A request for money or goods to go back: what the order allows, the reason, and the sending. */
export function useRefund(refund_type: RefundRequest['refund_type']) {
  const { order_id = '' } = usePage().query
  // The name holds the kind of refund and the order, so that their drafts don't mix.
  const { form: wish, forget } = useDraft<Wish>(`refund ${refund_type} ${order_id}`, { reason: '', note: '', pics: [] })
  /** What the message box says; it closes the form. */
  const message = ref('')
  const { record, problem, load } = useRecord(async () => {
    const [found, reasons] = await Promise.all([refundable(order_id), refundReasons()])
    return { order: readOrders(found.data), reasons: reasons.data }
  })
  if (requireLogin()) void load()

  const order = computed(() => record.value?.order)
  const most = computed(() => order.value?.product[0]?.refund_num ?? 1)
  const num = computed({
    // Limited when read, not when set: a wish for 3 reads as 2 once only 2 can go back.
    get: () => Math.min(wish.num ?? most.value, most.value),
    set(pieces) {
      wish.num = pieces
      // A typed price belonged to the former number; without it the full price of the new number
      // shows.
      wish.price = undefined
    },
  })
  // The list starts with the price of one piece, so 2 pieces read prices[1]; without such an entry
  // refund_price is taken.
  const full = computed(() => money(order.value?.prices?.[num.value - 1] ?? order.value?.refund_price))
  const price = computed({
    get: () => wish.price ?? full.value,
    set(typed) {
      wish.price = typed
    },
  })

  const missing = () => {
    const isPoints = !Number(order.value?.refund_price) // they have paid all
    // "12.5" passes, "12.345" and an empty field don't; "0" passes only where no money can go
    // back.
    if (!/^\d+(\.\d{1,2})?$/.test(price.value) || !(isPoints || Number(price.value))) return '请输入正确的退款金额'
    return wish.reason ? undefined : '请选择退款原因'
  }
  const { busy, run: send } = useDeed({
    about: (_: Partial<RefundRequest>) => `refund ${order_id}`,
    problem: missing,
    mask: '提交中',
    // Number and pictures aren't in `request`: a form that needs them sent hands them in as
    // `more`, which also wins where names are the same.
    send(more) {
      const request = { refund_type, refund_price: price.value, refund_message: wish.reason, mark: wish.note }
      return applyRefund.answer(order_id, { ...request, ...more })
    },
    proof: { isDone: async () => isRefunding(readOrders((await getOrderDetail(order_id)).data)) },
    ends: forget,
    success: DONE,
    show() {
      message.value = DONE
    },
    refused() {
      void load() // what can be asked back may have changed
      return false
    },
    unknown: {
      text: '网络异常，请到退货列表查看申请是否已提交',
      button: '退货列表',
      look(): void {
        void openPage('pages/users/user_return_list/index')
      },
    },
  })
  function close() {
    message.value = ''
    // With the choice of service right beneath the form both pages go, otherwise the form alone.
    void back(pageStack().at(-2)?.route === CHOICE ? 2 : 1)
  }

  const { reason, note, pics } = toRefs(wish)
  return reactive({ record, reason, note, pics, most, num, full, price, problem, message, load, busy, send, close })
}

export type RefundForm = ReturnType<typeof useRefund>
