import { onScopeDispose, ref } from 'vue'
import { queryOrderStatus } from '@/api/cart'
import type { Envelope, Id } from '@/api/endpoint'
import { orderCancel, orderPay, unlockFuBox } from '@/api/openCard'
import { buyStoreItem, type OrderCreateRequest, type OrderPayResult, orderCreateNoVerify } from '@/api/order'
import { useCountdown } from '@/composables/useCountdown'
import { useOnce } from '@/composables/useOnce'
import { HTTP_REQUEST_URL } from '@/config/app'
import type { Query } from '@/platform/address'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { hasNoReply } from '@/platform/http'
import { networkType } from '@/platform/network'
import { onShow, onSystemBack, openPage, type PageName, redirectPage, topPage, usePage } from '@/platform/pages'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { tellFailure } from '@/services/notices'
import { payUnion } from '@/services/payment'
import { paymentView } from '@/services/paymentView'
import { askRealName } from '@/services/session'
import { couponMap } from '@/utils/orderCoupons'
import { pause } from '@/utils/time'
import { isOn } from '@/utils/values'
import { REFUSED } from '../refusals'
import type { BreakOrder } from './useBreakOrder'

const RECORDS = 'pages/tear_down_card/my_open_card/open_card_list'
const PAYING = 'paying_order' // the order that is being paid, so that a reload finds it again
const QUERY_PAUSE = 3000
const RETRIES = 2
const RELEASE_TIME = 4000
const FAILED = ['error', 'PAY_ERROR', 'ORDER_EXIST', 'EXTEND_ORDER']

interface Paying {
  cart_id: string
  order_id: Id
  num: number
}

/** From the press of the pay button to the reveal. Only the server says "paid". */
export function useOrderPayment(order: BreakOrder, sheet: { open: () => void; close: () => void }) {
  const page = usePage()
  const isAnonymous = ref(false)
  const hasReadNotes = ref(false)
  const groupOrderId = ref<Id>()
  const isWaiting = ref(false) // for the payment of an order that counts down
  let orderId: Id = ''
  let found: Paying | undefined // an order of before a reload
  let isOutside = false // the buyer is at a payment channel and will be asked about it
  let isDone = false
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })
  const { left, start: startCountdown, stop } = useCountdown(expired)

  // --- The press ---

  function buy() {
    if (order.isLimited.value) return
    if (!hasReadNotes.value) return void toast('请仔细阅读并勾选购买须知')
    const price = order.item.value.total_price
    const costsNothing = price !== undefined && price !== null && price !== '' && Number(price) <= 0
    if (order.isFree || costsNothing) return void createFree()
    if (order.total.value !== undefined) return sheet.open()
    void toast('价格确认中，请稍候')
    void order.checkPrices()
  }

  const { busy, run: pay } = useOnce(async ({ isJifen, pay_type }: { isJifen: boolean; pay_type: string }) => {
    if (order.frozen.value && !isWaiting.value) return confirmPaid(0) // nobody knows yet what became of the order
    if (!isWaiting.value && !isJifen && !(await acceptsCouponLoss())) return
    if (isJifen && !isWaiting.value) return buyWithPoints()
    if (order.total.value === undefined) return void toast('价格确认中，请稍候')
    const channel = order.total.value <= 0 ? 'balance' : pay_type
    return isWaiting.value ? repay(channel) : create(channel)
  })

  async function acceptsCouponLoss() {
    const [first] = order.entries.value
    const isLoss = order.byCoupon.value && Number(first?.order.coupon_price) > 0 && Number(first?.order.pay_price) < 0
    return !isLoss || modal({ content: '优惠券面值大于订单金额，是否消耗此优惠继续支付？' })
  }

  // --- The three ways to an order ---

  const teamChoice = () => order.teams.value.map(({ team_id = 0, count }) => ({ team_id, num: count }))

  async function buyWithPoints() {
    const { byTeam, boxes, productId, address, shares } = order
    try {
      const { data } = await whileLoading(
        () =>
          buyStoreItem({
            product_id: productId,
            address_id: address.value?.address_id,
            num: byTeam ? 1 : shares.value,
            is_xuandui_page: byTeam ? 1 : 0,
            is_anonymous_buy: isAnonymous.value ? 1 : 0,
            ...(byTeam && { team_info: teamChoice() }),
            ...(boxes && { select_number: boxes }),
          }),
        '订单支付中',
      )
      orderId = data.order_id
      succeeded(2)
    } catch (error) {
      if (hasNoReply(error)) await lostReply()
      else if (typeof error === 'string' && !(await lacksAddress(error))) void toast(error) // all others have been told
    }
  }

  /** When that is what the server misses, the buyer goes on to choose one. */
  async function lacksAddress(refusal: unknown): Promise<boolean> {
    if (refusal !== '未录入地址') return false
    await toast(refusal)
    if (topPage.value === page) void openPage('pages/users/user_address_list/index')
    return true
  }

  const request = (payType: string): OrderCreateRequest => ({
    cart_id: [order.cartId],
    address_id: order.address.value?.address_id ?? null,
    coupon: couponMap(order.entries.value, order.productId),
    pay_type: payType,
    mark: {},
    order_type: order.check.value?.order_type ?? 0,
    take: [],
    receipt_data: {},
    product_key: order.productKey,
    is_fast_group: 0,
    is_anonymous_buy: isAnonymous.value ? 1 : 0,
    is_xuandui_page: order.byTeam ? 1 : 0,
    real_name_price: order.total.value ?? 0,
    ...(order.boxes && { select_number: order.boxes }),
  })

  async function create(channel: string) {
    const reply = await send(request(channel))
    if (!reply || (await refusedForReason(reply))) return
    const { status, message, data } = reply
    if (status !== 200) {
      void toast(message || '请求失败，请稍后重试')
      await pause(1200)
      return void order.goBack()
    }
    goOn(data, message, channel)
  }

  const { run: createFree } = useOnce(async () => {
    const reply = await send({
      ...request('balance'),
      coupon: { product: [], general: '' },
      real_name_price: 0,
      ...(order.isFree && { act_id: order.activityId }),
    })
    if (!reply || (await refusedForReason(reply))) return
    if (reply.status === 200) goOn(reply.data, reply.message, 'balance')
    else void toast(reply.message || '请求失败')
  })

  const send = (body: OrderCreateRequest) =>
    whileLoading(() => orderCreateNoVerify(body), '订单支付中').catch(async () => {
      await lostReply()
      return undefined
    })

  /** Nobody here knows whether a request without a reply has bought something; the buyer's records do. */
  async function lostReply() {
    const content = '网络异常，订单可能已提交。为免重复购买，请先查看购买记录'
    if (await modal({ content, confirmText: '查看记录', cancelText: '关闭' })) showInstead(RECORDS)
  }

  async function refusedForReason({ status, message }: Envelope): Promise<boolean> {
    if (status === REFUSED.soldOut) {
      await modal({ content: message, confirmText: '返回重选', showCancel: false })
      void order.goBack()
    } else if (status === REFUSED.realName) {
      await askRealName(message)
    } else if (status === REFUSED.unpaidOrder) {
      if (await modal({ content: message, confirmText: '前往', cancelText: '关闭' })) showInstead(RECORDS)
    } else return lacksAddress(message)
    return true
  }

  function goOn(data: OrderPayResult | undefined, message: string, channel: string) {
    if (!data || FAILED.includes(data.status ?? '')) return void toast(message || '支付错误')
    orderId = data.result?.order_id ?? orderId
    if (channel === 'balance') return succeeded(1)
    if (isGone) return // the order waits in the buyer's records
    order.frozen.value = true
    setStorage(PAYING, { cart_id: order.cartId, order_id: orderId, num: order.shares.value } satisfies Paying)
    isOutside = payUnion(data.result ?? {}, () => void confirmPaid())
    if (!isOutside) void confirmPaid()
  }

  // --- The server's word ---

  async function confirmPaid(retries = RETRIES): Promise<void> {
    isOutside = false
    if (isGone) return void askServer()
    let reply: Awaited<ReturnType<typeof queryOrderStatus>>
    try {
      reply = await whileLoading(async () => {
        await pause(QUERY_PAUSE)
        return queryOrderStatus(orderId)
      }, '订单确认中')
    } catch (error) {
      if (isGone) return
      if (networkType() !== 'none') tellFailure(error)
      if (await modal({ content: '订单确认失败，是否重新确认' })) return confirmPaid(retries)
      return
    }
    if (isOn(reply.data.orderList?.[0]?.paid)) return succeeded(1, reply.message)
    if (isGone) return
    if (retries > 0) return confirmPaid(retries - 1)
    void toast('支付失败')
    waitForPayment(reply.data)
  }

  /** Goes on at once when the order turns out to be paid; without an answer there is no status. */
  async function askServer() {
    const reply = await queryOrderStatus(orderId).catch(() => undefined)
    const isPaid = isOn(reply?.data.orderList?.[0]?.paid)
    if (isPaid) succeeded(1, reply?.message)
    return { isPaid, status: reply?.data }
  }

  function waitForPayment({ group_order_id, count_down_pay }: { group_order_id?: Id; count_down_pay?: number }) {
    sheet.close()
    groupOrderId.value = group_order_id
    isWaiting.value = order.frozen.value = Number(count_down_pay) > 0
    if (isWaiting.value) startCountdown(Number(count_down_pay))
    else removeStorage(PAYING)
  }

  /** A payment may have arrived in the last moment, so the server is asked before the order is given up. */
  async function expired() {
    if (topPage.value !== page) return // asked when the page is in sight again
    const { isPaid, status } = await whileLoading(askServer, '订单确认中')
    if (isPaid) return
    isWaiting.value = order.frozen.value = false
    if (status) removeStorage(PAYING)
    const again = order.boxes
      ? { content: '超时未支付，请重新选择盒子', confirmText: '返回重选' }
      : { content: '超时未支付，请重新下单', confirmText: '返回' }
    await modal({ ...again, showCancel: false })
    void order.goBack()
  }

  async function repay(channel: string) {
    const return_url = `${HTTP_REQUEST_URL}/mo_pay.html`
    try {
      const { data, message } = await whileLoading(() => orderPay(groupOrderId.value!, { type: channel, return_url }))
      goOn(data, message, channel)
    } catch (error) {
      tellFailure(error)
      void askServer() // refused perhaps because a payment has arrived
    }
  }

  const { run: cancel } = useOnce(async () => {
    if (!(await modal({ title: '提示', content: '是否取消此订单？' }))) return
    try {
      await whileLoading(() => orderCancel(groupOrderId.value!))
      removeStorage(PAYING)
      void order.goBack()
    } catch (error) {
      tellFailure(error)
      void askServer()
    }
  })

  function succeeded(pay_type: 1 | 2, message?: string) {
    if (isDone) return
    isDone = true
    stop()
    removeStorage(PAYING)
    paymentView.value = undefined
    void toast(message && message !== 'success' ? message : '购买成功！')
    showInstead('pages/tear_down_card/my_open_card/box_new_open_card', {
      num: found?.num ?? order.shares.value,
      product_id: order.productId,
      order_id: orderId,
      pay_type,
      form: 1,
    })
  }

  // --- Coming and going ---

  /** In this page's place, or on top of what a buyer who has left meanwhile is looking at. */
  function showInstead(route: PageName, query?: Query) {
    void (topPage.value === page ? redirectPage : openPage)(route, query)
  }

  /** A reload in the middle of a payment comes back to its order. */
  async function resume() {
    const paying = getStorage<Paying>(PAYING)
    if (paying?.cart_id !== order.cartId || !paying.order_id) return
    found = paying
    orderId = paying.order_id
    order.frozen.value = true
    const { isPaid, status } = await askServer()
    if (status && !isPaid) waitForPayment(status)
  }
  void resume()

  /** A payment can arrive after the buyer has said that he hasn't paid. */
  onShow(() => {
    if (isWaiting.value && !isOutside) void (left.value > 0 ? askServer() : expired())
  })

  onSystemBack(async () => {
    if (!order.boxes || order.frozen.value || busy.value) return false
    const content = '返回后，您当前选中的盒子将不再保留'
    if (await modal({ title: '提示', content, confirmText: '继续支付', cancelText: '返回' })) return true
    // The holds run out by themselves, so a failed release doesn't keep the buyer here.
    const release = () => unlockFuBox({ product_id: order.productId, select_number: order.boxes! })
    await whileLoading(() => Promise.race([release(), pause(RELEASE_TIME)]), '请稍等').catch(() => {})
    return false
  })

  return { isAnonymous, hasReadNotes, isWaiting, left, buy, pay, cancel }
}
