/*
 * Runs the order page of a break against two small servers that keep a cart in memory. `open`
 * answers slowly, to show that a price never stands beside a count it was not reckoned for.
 * `openShop` answers at once and reckons coupons and reductions itself, so the page has to take
 * over its totals. Both run the composable in an effect scope without a component, on the real
 * clock, and wait until count and total agree.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { getAddressList } from '@/api/account'
import { getOpenCardDetail } from '@/api/breaks'
import { changeCartNum, checkOrder } from '@/api/checkout'
import { minus, plus } from '@/components/checkout/counts'
import { withCoupon } from '@/components/checkout/prices'
import { useCheckout } from '@/components/checkout/useCheckout'
import { useBreakOrder } from '@/pages/breaks/order/useBreakOrder'
import { useOrderPayment } from '@/pages/breaks/order/useOrderPayment'
import { dialogs } from '@/platform/dialogs'
import { useLeave } from '@/platform/pages'

vi.mock('@/platform/pages', () => ({
  onAnswer: vi.fn(),
  onShow: vi.fn(),
  useLeave: vi.fn(() => vi.fn()),
  onSystemBack: vi.fn(),
  answerSlot: vi.fn(),
  topPage: {},
}))
vi.mock('@/api/breaks', () => ({ getOpenCardDetail: vi.fn() }))
vi.mock('@/api/checkout', () => ({ changeCartNum: vi.fn(), checkOrder: vi.fn() }))
// The checkout is replaced, so that a test can take the settings handed to it and call them
// itself.
vi.mock('@/components/checkout/useCheckout', () => ({ useCheckout: vi.fn(() => ({})) }))
vi.mock('@/api/account', () => ({ getAddressList: vi.fn() }))
// Whoever asks gets a failure, so nothing expected below may depend on this answer.
vi.mock('@/api/app', () => ({ getconfig: () => Promise.reject() }))

const PRICE = 10
const reply = (data: unknown) => ({ status: 200, message: '', data }) as never
const later = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** A server whose cart holds `inCart` shares, and that takes its time. */
function open(inCart: number, refusesChange = false) {
  vi.mocked(getOpenCardDetail).mockResolvedValue(reply({ price: PRICE, fit_surplus_num: 9 }))
  vi.mocked(getAddressList).mockResolvedValue(reply({ list: [{ address_id: 1 }] }))
  // A refusal is thrown before the cart is touched; otherwise the cart changes only after 50 ms,
  // and a price check in between still sees the old count.
  vi.mocked(changeCartNum).mockImplementation(async (_, { cart_num }) => {
    if (refusesChange) throw '系统繁忙'
    await later(50)
    inCart = cart_num
    return reply(null)
  })
  vi.mocked(checkOrder).mockImplementation(async () => {
    // Reckoned before the pause, so the reply tells the price of the cart as it was 60 ms ago. A
    // change made meanwhile makes it stale.
    const total = String(inCart * PRICE)
    const order = [{ mer_id: 1, coupon: [], order: { total_num: inCart, total_price: total, pay_price: total } }]
    await later(60)
    return reply({ order, order_price: total, total_price: total })
  })
  const order = effectScope().run(() =>
    useBreakOrder({ product_id: '7', cart_id: '1' }, { type: 0, load: getOpenCardDetail }),
  )!
  const line = order.lines.value[0]!
  // Whatever comes late or fails: a price stands beside the count that it pays for, or there is none.
  const wrong: number[] = []
  // With `sync` each value is seen as it is set; the default would join changes of one tick and
  // could miss a wrong price that is replaced at once.
  watch(order.total, (total) => total !== undefined && total !== line.count * PRICE && wrong.push(total), {
    flush: 'sync',
  })
  const settled = async (count: number) => {
    await vi.waitFor(() => expect([line.count, order.total.value]).toEqual([count, count * PRICE]), 3000)
    expect(wrong).toEqual([])
  }
  return { order, line, settled }
}

test('a page that was loaded anew shows what its cart holds', async () => {
  await open(5).settled(5)
})

test('a tap during a slow price check', async () => {
  const { order, line, settled } = open(1)
  await settled(1)
  order.edit(line, plus)
  // If the change is sent at once, 80 ms is past its 50 ms and within the 60 ms of the check that
  // follows. The price of 20 for two shares then arrives when the line already shows three.
  await later(80)
  order.edit(line, plus)
  await settled(3)
})

test('a change that the server refuses', async () => {
  const { order, line, settled } = open(2, true)
  await settled(2)
  // The tap asks for 3 and the server keeps 2, so the line has to go back to 2, beside a total of
  // 20.
  order.edit(line, plus)
  await settled(2)
})

/** A server that reckons by itself: shares of 30, 20 off from 100 on, and a coupon of 10 from 100 on. */
function openShop(query: Record<string, string>, item: object, cart: { num: number; left: number }) {
  // `cart` and `item` are read at each call, so a test that changes them changes what the next
  // load brings. `item` comes last and may override the fields before it.
  vi.mocked(getOpenCardDetail).mockImplementation(async () =>
    reply({
      price: 30,
      fit_surplus_num: cart.left,
      team_info: [{ team_id: 1, secret_price: 30, num: cart.num, surplus_num: cart.left }],
      ...item,
    }),
  )
  vi.mocked(getAddressList).mockResolvedValue(reply({ list: [{ address_id: 1 }] }))
  vi.mocked(changeCartNum).mockImplementation(async (_, { cart_num, team_info }) => {
    // For teams the count stands in `team_info`, and `cart_num` does not tell it.
    const num = team_info?.[0]?.num ?? cart_num
    if (num > cart.left) throw '库存不足，请减少数量'
    cart.num = num
    return reply(null)
  })
  // The mock is shared by the tests, and some count its calls. This drops the earlier calls and
  // keeps the behaviour set above.
  vi.mocked(changeCartNum).mockClear()
  vi.mocked(checkOrder).mockImplementation(async () => {
    // Four shares make 120, less 10 and 20, so 90 is to pay. Three make 90 and get neither.
    const goods = cart.num * 30
    const off = goods >= 100 ? 10 : 0
    const reduction = goods >= 100 ? 20 : 0
    const coupon = [{ coupon_user_id: 5, coupon_price: 10, use_min_price: 100, checked: off > 0 }]
    const used = off ? { use_store_coupon: 5, coupon_old_price: 10, use_min_price: 100 } : { use_store_coupon: 0 }
    const order = { total_num: cart.num, total_price: goods, pay_price: goods - off, coupon_price: off, ...used }
    const totals = { order_price: goods - off - reduction, total_price: goods, full_reduction_amount: reduction }
    return reply({ order: [{ mer_id: 1, coupon, order }], ...totals })
  })
  return effectScope().run(() =>
    useBreakOrder({ product_id: '7', cart_id: '1', ...query }, { type: 0, load: getOpenCardDetail }),
  )!
}

test.each([
  ['teams', { is_select_team: '1' }],
  ['boxes', { is_random_box: '1', param: '[1,2,3,4,5]' }],
])('where coupons decide the count, a choice of %s keeps its count and the total of the server', async (_, query) => {
  // Five shares make 150, less 10 and 20. The coupon needs no more than 100, but the teams or
  // boxes are the buyer's own choice, so the cart must not be changed.
  const order = openShop(query, { have_original_coupon: 1 }, { num: 5, left: 9 })
  await vi.waitFor(() => expect(order.total.value).toBe(120))
  expect(order.shares.value).toBe(5)
  expect(changeCartNum).not.toHaveBeenCalled()
})

test('a coupon decides how many shares are bought, and full reductions count', async () => {
  const order = openShop({}, { have_original_coupon: 1 }, { num: 1, left: 9 })
  await vi.waitFor(() => expect(order.total.value).toBe(30))
  // The coupon needs 100, and at 30 a share that takes 4 shares. Giving it up brings the count
  // back to 1.
  order.takeCoupon(withCoupon(order.entries.value[0]!, 5))
  await vi.waitFor(() => expect([order.shares.value, order.total.value]).toEqual([4, 90]))
  order.takeCoupon(withCoupon(order.entries.value[0]!))
  await vi.waitFor(() => expect([order.shares.value, order.total.value]).toEqual([1, 30]))
})

test('a coupon that wants more shares than are left gives way to the one before', async () => {
  const order = openShop({}, { have_original_coupon: 1 }, { num: 1, left: 3 })
  await vi.waitFor(() => expect(order.total.value).toBe(30))
  order.takeCoupon(withCoupon(order.entries.value[0]!, 5))
  // The state expected next is also the state before the coupon, so without this wait the check
  // would pass before anything has happened.
  await vi.waitFor(() => expect(changeCartNum).toHaveBeenCalled())
  await vi.waitFor(() => expect([order.shares.value, order.total.value]).toEqual([1, 30]))
  expect(order.entries.value[0]!.order.use_store_coupon).toBe(0)
})

// Where a coupon decides the count, the buyer has no way to lower it, so the text speaks of the
// coupon instead.
test.each([
  [0, '库存不足，请减少数量'],
  [1, '剩余数量已不足以使用此优惠券'],
])('only who can change the count is told to buy fewer: %i', async (have_original_coupon, text) => {
  const order = openShop({}, { have_original_coupon }, { num: 1, left: 9 })
  await vi.waitFor(() => expect(order.total.value).toBe(30))
  effectScope().run(() => useOrderPayment(order))
  // Takes the handler from the latest call, since the mock keeps those of earlier rows too.
  const { refused } = vi.mocked(useCheckout).mock.lastCall![0]
  void refused!({ status: 400, message: '库存不足，请减少数量', data: null }, 'balance')
  await vi.waitFor(() => expect(dialogs.note?.text).toBe(text))
})

test('a buyer whose break is sold out while he pays stays until he has heard it', async () => {
  const leave = vi.fn()
  // Has to come before the page is opened, because the next call of `useLeave` uses up this
  // answer.
  vi.mocked(useLeave).mockReturnValueOnce(leave)
  const item = { is_end: 0 }
  const order = openShop({}, item, { num: 1, left: 9 })
  await vi.waitFor(() => expect(order.total.value).toBe(30))
  item.is_end = 1
  expect(await order.fitStock()).toBe(false)
  // Gives a delayed leave time to show; a check right after `fitStock` would miss it.
  await later(900)
  expect(leave).not.toHaveBeenCalled()
})

test.each<Record<string, string>>([{}, { is_select_team: '1' }])(
  'what others have bought leaves the choice, once: %o',
  async (query) => {
    const cart = { num: 3, left: 9 }
    const order = openShop(query, {}, cart)
    await vi.waitFor(() => expect([order.shares.value, order.total.value]).toEqual([3, 90]))
    cart.left = 2
    // True means that the buyer may go on, though his 3 shares were cut to the 2 that are left.
    expect(await order.fitStock()).toBe(true)
    expect([order.shares.value, order.total.value]).toEqual([2, 60])
    order.edit(order.lines.value[0]!, minus)
    await vi.waitFor(() => expect([order.shares.value, order.total.value]).toEqual([1, 30]))
    // One change comes from the fitting and one from the tap; a third would mean that the cut was
    // sent twice.
    expect(changeCartNum).toHaveBeenCalledTimes(2)
    cart.left = 0
    expect(await order.fitStock()).toBe(false)
  },
)
