/*
 * Drives the list of a buyer's purchases, for card keys or lucky boxes depending on the kind it is
 * given. Rows come page by page for the chosen tab, and unpaid ones get a deadline that a ticking
 * clock counts down. Paying goes through the checkout, which reloads the list afterwards and, on
 * success, opens the reveal. Showing the page renews the list and checks whether a failed purchase
 * is still unread.
 */
import { onScopeDispose, ref } from 'vue'
import { getconfigPayChannel } from '@/api/checkout'
import { PURCHASE_STATUS } from '@/api/codes'
import { type BreakRecord, openCardRecordListApi, productReadErrApi } from '@/api/records'
import type { PayChannel } from '@/api/shared'
import { givingUp } from '@/components/checkout/givingUp'
import { orderReports } from '@/components/checkout/orderReports'
import { useCheckout } from '@/components/checkout/useCheckout'
import { useDeed } from '@/composables/useDeed'
import { usePagedList } from '@/composables/usePagedList'
import { PAY_TYPE } from '@/config/payChannels'
import { toast } from '@/platform/dialogs'
import { onShow, openPage } from '@/platform/pages'
import { breakPages } from '@/services/breakPages'
import { tellFailure } from '@/services/notices'
import { openReveal } from '@/services/openers'

/** What tells the two record pages apart; all else is one design. */
export interface RecordKind {
  isLuckyBox: 0 | 1
  baseTitle: string
  readType: 'open_card' | 'fu_box'
  gifts: 1 | 3
}

/**
 * The value of a tab is sent as the status of the list request; 0 stands for all.
 */
export const tabsOf = ({ baseTitle }: RecordKind) => [
  { title: '全部', value: 0 },
  { title: '待组齐', value: PURCHASE_STATUS.filling },
  { title: '待拆卡', value: PURCHASE_STATUS.filled },
  { title: baseTitle, value: PURCHASE_STATUS.base },
  { title: '获Hit卡', value: PURCHASE_STATUS.hit },
  { title: '购买失败', value: PURCHASE_STATUS.failed },
  { title: '未组齐', value: PURCHASE_STATUS.unfilled },
  { title: '已取消', value: PURCHASE_STATUS.cancelled },
]

/** What a buyer has bought in breaks. Unpaid purchases count down here, and can be paid or cancelled. */
export function useBreakRecords(kind: RecordKind) {
  const pages = breakPages(kind.isLuckyBox)
  const tab = ref(0)
  const hasFailed = ref(true)
  const now = ref(Date.now())
  // Keyed by the row object itself, so an entry can be collected along with its row.
  const deadlines = new WeakMap<BreakRecord, number>()

  const list = usePagedList<BreakRecord>({
    limit: 20,
    ends: 'empty',
    load: async (page, limit) => {
      const { data } = await openCardRecordListApi({ page, limit, status: tab.value }, kind.isLuckyBox)
      const rows = data.list ?? []
      now.value = Date.now()
      // The server tells the seconds left, which are kept as a point in time. With 90 seconds left
      // at 1,000,000 ms the deadline is 1,090,000, and at 1,030,500 leftOf rounds 59.5 up to 60.
      for (const row of rows) if (isUnpaid(row)) deadlines.set(row, now.value + Number(row.remain_time) * 1000)
      return rows
    },
  })

  // --- Purchases that wait for their payment ---

  const isUnpaid = (row: BreakRecord) => Number(row.status) === PURCHASE_STATUS.unpaid
  // Rounding up also gives 0 during the first second after the deadline, which isShown still
  // accepts; a full second after it, the result is -1 and the row goes.
  const leftOf = (row: BreakRecord) => Math.ceil(((deadlines.get(row) ?? 0) - now.value) / 1000)
  /** It stands at 00:00 for a second before it goes. */
  const isShown = (row: BreakRecord) => !isUnpaid(row) || (Number(row.remain_time) > 0 && leftOf(row) >= 0)
  const ticker = setInterval(() => {
    // The clock is read anew rather than counted on, so late or skipped ticks don't make the
    // countdown drift.
    now.value = Date.now()
  }, 1000)
  onScopeDispose(() => clearInterval(ticker))

  const channels = ref<PayChannel[]>(PAY_TYPE)
  const paying = ref<BreakRecord>()
  const reports = orderReports('order_list')
  const checkout = useCheckout<BreakRecord>({
    records: pages.records,
    order: () => paying.value?.pay_order_id,
    // Relies on pay having set the row before the choice of channel opens. The paid step gets the
    // row back as the order's note.
    note: () => paying.value!,
    asks: { ...reports.asks, times: 3 },
    unpaid(order) {
      reports.unpaid(order)
      void toast('支付失败')
      void list.reload()
    },
    paid(order) {
      const { note: row } = order
      reports.paid(order)
      void list.reload()
      // Takes its data from the note, not from paying, which a later tap on another row could have
      // changed.
      void openReveal({
        num: row?.buy_count,
        product_id: row?.product_id,
        pay_type: 1,
        order_id: row?.pay_order_id,
        ...(kind.isLuckyBox && { type: 1 }),
      })
    },
  })

  function pay(row: BreakRecord) {
    if (!row.pay_order_id) return void toast('缺少订单号无法支付订单')
    paying.value = row
    checkout.choosesChannel = true
    // The choice opens without waiting for this answer. If the request fails, the channels already
    // there stay.
    getconfigPayChannel(kind.isLuckyBox ? undefined : { product_id: row.product_id })
      .then(({ data }) => {
        channels.value = data.map((channel) => ({ ...channel, payStatus: channel.value === 'storeItem' ? 0 : 1 }))
      })
      .catch(() => {})
  }

  const { run: giveUp } = useDeed({ ...givingUp(), renew: list.renew })
  /** False when there is nothing that could be cancelled. */
  function cancel(row: BreakRecord): boolean {
    if (!row.pay_order_id) {
      void toast('缺少订单号无法取消订单')
      return false
    }
    void giveUp(row.pay_order_id)
    // Tells only that cancelling has begun, not that it succeeded.
    return true
  }

  // --- Tabs, and the dot of failed purchases ---

  async function checkFailed() {
    const { data } = await openCardRecordListApi({ page: 1, limit: 1, status: PURCHASE_STATUS.failed }, kind.isLuckyBox)
    const newest = data.list?.[0]
    if (!newest) hasFailed.value = false
    else if (typeof newest.create_time === 'number')
      hasFailed.value = Number(newest.read_time ?? 0) < newest.create_time
    else hasFailed.value = String(newest.read_time ?? '') < String(newest.create_time)
  }

  function changeTab(value: number) {
    if (value === tab.value) return
    if (value === PURCHASE_STATUS.failed && hasFailed.value) {
      // The dot goes out before the server has answered. If marking as read fails, that is told,
      // and the next check on show decides again.
      hasFailed.value = false
      productReadErrApi({ type: kind.readType }).catch(tellFailure)
    }
    tab.value = value
    void (kind.isLuckyBox ? list.replace() : list.restart())
  }

  onShow(() => {
    checkout.choosesChannel = false // back from a payment outside
    // Nothing else in the setup loads the list, so the first rows depend on this too.
    void list.renew()
    checkFailed().catch(tellFailure)
  })

  function open(row: BreakRecord) {
    const { product_id, status, order_id, pay_type } = row
    const type = kind.isLuckyBox ? { type: 1 } : {}
    if (isUnpaid(row)) return
    // Comes before the count of orders, so a cancelled purchase leads to the product even if it
    // has several orders.
    if (Number(status) === PURCHASE_STATUS.cancelled) return void openPage(pages.detail, { product_id })
    if (Number(row.order_count) > 1)
      return void openPage('pages/tear_down_card/my_open_card/many', { product_id, status, ...type })
    // The status travels as errStatus, which useOrderDetails reads from the query and hands on.
    void openPage('pages/tear_down_card/my_open_card/details', { pay_type, order_id, ...type, errStatus: status })
  }

  return {
    list,
    tab,
    hasFailed,
    channels,
    paying,
    checkout,
    isUnpaid,
    isShown,
    leftOf,
    pay,
    cancel,
    changeTab,
    open,
  }
}
