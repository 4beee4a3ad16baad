/*
 * Mounts a small page of draws with an unpaid order kept from earlier, and checks when that order
 * is shown, blocks the next purchase or is forgotten. The order lies in openOrders, the server's
 * reply is set by each test, and the composable brings the two together. Paying, cancelling and
 * running out of time all have to free the page again. Fake timers drive the repeated questions to
 * the server.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type App, createApp, h, ref } from 'vue'
import { queryOrderStatus, unOrderCancel } from '@/api/checkout'
import { openOrders } from '@/components/checkout/openOrders'
import { useWaitingOrder, type Waiting, WaitingOrder } from '@/components/draws/useWaitingOrder'
import { dialogs } from '@/platform/dialogs'
import { commit } from '@/store/app'

vi.mock('@/platform/pages', async () => {
  const { nextTick, shallowRef } = await import('vue')
  const page = { id: 1 }
  return {
    usePage: () => page,
    topPage: shallowRef(page),
    // Runs on the next tick, as a page that shows soon after its setup.
    onShow: (run: () => void) => void nextTick(run),
    openPage: vi.fn(),
  }
})
vi.mock('@/api/checkout', () => ({ queryOrderStatus: vi.fn(), unOrderCancel: vi.fn(async () => ({ status: 200 })) }))
vi.mock('@/components/checkout/PayChannelSheet.vue', async () => {
  const { h } = await import('vue')
  return { default: { props: ['open'], render: ({ open }: { open: boolean }) => open && h('i', 'channels') } }
})

const ORDER = { order_id: 7, records: 'pages/reward/reward', note: { draws_of: 3501, price: '58.00' } } as const
/** What the server says of the order. */
const server = (paid: number | string, count_down_pay: number | string) =>
  vi
    .mocked(queryOrderStatus)
    .mockImplementation(
      async () =>
        ({ status: 200, message: '', data: { orderList: [{ paid }], group_order_id: 7, count_down_pay } }) as never,
    )
const pass = (ms = 50) => vi.advanceTimersByTimeAsync(ms)
const apps: App[] = []

/** A page of draws; its purchase sheet is open, or not. */
async function open(product = 3501, isBuying = ref(false)) {
  const host = document.createElement('div')
  const paid = vi.fn()
  let waiting!: Waiting
  const app = createApp({
    setup() {
      waiting = useWaitingOrder(product, () => isBuying.value)
      // The purchase is the key, so another order gets a new component and no state of the one
      // before.
      return () => waiting.order && h(WaitingOrder, { key: waiting.order.purchase, waiting, onPaid: paid })
    },
  })
  apps.push(app)
  app.mount(host)
  // Waits for modules that are loaded on demand; the 50 ms after it let replies and rendering
  // finish.
  await vi.dynamicImportSettled()
  await pass()
  return { host, paid, waiting, isBuying }
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  commit.SETUID(1)
  // Kept after the user is set, because a waiting order belongs to the user who made it.
  openOrders.keep({ purchase: '5', ...ORDER })
})
afterEach(() => {
  // splice(0) empties the list while handing out its apps, so none is unmounted again after a
  // later test. It runs before the real timers return.
  for (const app of apps.splice(0)) app.unmount()
  vi.useRealTimers()
})

test('an order that waits is shown, and paid or cancelled before the next one', async () => {
  server(0, '540')
  const { host, waiting, paid } = await open()
  // 540 seconds read as 09:00.
  expect(host.textContent).toMatch(/待支付 ￥58.00.*09:00.*取消订单.*去支付/)
  // Asking does more than answer here: with an order waiting, it also opens the payment channels,
  // which the next check looks for.
  expect(waiting.mayBuy()).toBe(false)
  await pass()
  expect(host.textContent).toContain('channels')

  host.querySelector('button')!.click()
  await pass()
  dialogs.modals[0]!.answer(true)
  await pass()
  expect(unOrderCancel).toHaveBeenCalledWith(7)
  expect(host.textContent).toBe('')
  expect(waiting.mayBuy()).toBe(true)
  expect(paid).not.toHaveBeenCalled()
})

test('a payment that arrives late opens what it has bought, once', async () => {
  server(0, 540)
  const { host, waiting, paid } = await open()
  server('1', 0)
  // No one acts in these six seconds; the paid state has to be noticed by asking the server again.
  await pass(6000)
  expect(paid).toHaveBeenCalledOnce()
  expect(host.textContent).toBe('')
  expect(waiting.mayBuy()).toBe(true)
  // A page opened afterwards still hears '1' from the server, but the order is no longer kept and
  // so is not reported twice.
  expect((await open()).paid).not.toHaveBeenCalled()
})

test('an order that ran out is forgotten; others of another product, user or purchase under way are let alone', async () => {
  server(0, 540)
  expect((await open(3502)).waiting.mayBuy()).toBe(true)
  // While a purchase is under way on the page, the order stays hidden; it appears once the sheet
  // is closed.
  const { host, isBuying } = await open(3501, ref(true))
  expect(host.textContent).toBe('')
  isBuying.value = false
  await pass()
  await vi.dynamicImportSettled()
  await pass()
  expect(host.textContent).toContain('待支付')
  commit.SETUID(2)
  await pass()
  expect(host.textContent).toBe('')

  commit.SETUID(1)
  // Unpaid with no seconds left means the order has run out: buying is free at once and the kept
  // order is removed.
  server(0, 0)
  expect((await open()).waiting.mayBuy()).toBe(true)
  expect(openOrders.all()).toEqual([])
})
