/*
 * Plays payments through `useCheckout` on a fake clock, from the order to its end: paid, refused,
 * cancelled, or with an answer that never came. `open` sets up a page in its own effect scope with
 * a scripted server behind it, and `serve` replaces `fetch` where the reading of raw replies
 * matters. A test moves time with `pass` and replies to dialogs with `answer`. Open orders and
 * dialogs are shared between pages, so several tests open a second page to see what the first has
 * left behind.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'
import { buyStoreItemNoVerify, orderCreateNoVerify } from '@/api/checkout'
import type { Envelope } from '@/api/endpoint'
import { startTransport } from '@/api/request'
import { bookedAtOnce, payAnswer } from '@/components/checkout/answers'
import type { OrderWord } from '@/components/checkout/asking'
import { openOrders } from '@/components/checkout/openOrders'
import { orderReports } from '@/components/checkout/orderReports'
import { mallCouponMap, withCoupon } from '@/components/checkout/prices'
import type { CheckoutSettings } from '@/components/checkout/settings'
import { useCheckout } from '@/components/checkout/useCheckout'
import { dialogs } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { commit } from '@/store/app'

// Vitest lifts this call above the imports, so Vue has to be loaded inside. `usePage` and
// `topPage` give the same object, and `shallowRef` does not wrap it, so that a comparison of the
// two holds.
vi.mock('@/platform/pages', async () => {
  const { ref, shallowRef } = await import('vue')
  const page = { id: 1 }
  return {
    usePage: () => page,
    topPage: shallowRef(page),
    inFront: ref(true),
    onShow: vi.fn(),
    openPage: vi.fn(),
    redirectPage: vi.fn(),
    answerSlot: vi.fn(),
  }
})

const RECORDS = 'pages/users/order_list/index'
const reply = (data: unknown, status: unknown = 200, message = '') => ({ status, message, data }) as Envelope<never>
const paidAtOnce = (order_id = 7) => reply({ status: 'success', result: { order_id } })
const scopes: EffectScope[] = []

/** A page that buys, and a server that says what became of the order. */
function open(settings: Partial<CheckoutSettings<unknown>> = {}, word: () => OrderWord = () => ({ isPaid: false })) {
  // Stands in unless `settings` brings its own `create`; it is returned in either case, so a test
  // with its own has to look at that one.
  const create = vi.fn(async (_channel: string) => paidAtOnce())
  // `word` is called at each question, so a test changes the server's mind by assigning its
  // variable.
  const ask = vi.fn(async () => word())
  const scope = effectScope()
  scopes.push(scope)
  const paid = vi.fn()
  const asks = { times: 3, pause: 3000, ask }
  const checkout = scope.run(() => useCheckout({ purchase: '1', records: RECORDS, create, asks, paid, ...settings }))!
  return { checkout, create, ask, paid, leave: () => scope.stop() }
}
/**
 * Even without seconds this lets promises that are already settled run on, which a payment needs
 * before its dialog shows.
 */
const pass = (seconds = 0) => vi.advanceTimersByTimeAsync(seconds * 1000)
const question = () => dialogs.modals.at(-1)
async function answer(confirmed: boolean) {
  question()!.answer(confirmed)
  await pass()
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // What one test leaves in the browser's storage must not reach the next.
  localStorage.clear()
})
afterEach(() => {
  for (const scope of scopes.splice(0)) scope.stop()
  // Goes through a copy, because answering a dialog can take it off the list.
  for (const { answer } of [...dialogs.modals]) answer(false)
})

/** The next requests of the app get this reply. */
const server = vi.fn<() => unknown>()
/**
 * The rest parameter tells `serve()`, where the request itself fails, from `serve(null)`, which
 * sends the body `null`. Strings go out as they are, so that a body can be broken JSON.
 */
function serve(...body: [unknown?]) {
  startTransport({ address: '', headers: () => ({}), log: () => {} } as never)
  server.mockImplementation(async () => {
    if (!body.length) throw new TypeError('Failed to fetch')
    return new Response(typeof body[0] === 'string' ? body[0] : JSON.stringify(body[0]))
  })
  vi.stubGlobal('fetch', server)
}

/**
 * The order counts: the test of the points takes the first five rows.
 */
const BODIES: [what: string, ...body: [unknown?]][] = [
  ['no reply'],
  ['an error page', '<h1>504 Gateway Time-out</h1>'],
  ['an empty body', null],
  ['half a record', '{"status":200,"da'],
  ['a server error in the usual form', reply(null, 500, 'SQLSTATE')],
  ['a success that names nothing', reply(null)],
]

test.each(BODIES)('%s may hide a purchase: it leads to the records, and is never sent again', async (_, ...body) => {
  serve(...body)
  // Goes through the real endpoint, so the body is read as in the app. Both pages share this mock,
  // and its calls count for both.
  const create = vi.fn(() => orderCreateNoVerify.answer({} as never))
  const { checkout } = open({ create, recordsQuery: (channel) => ({ channel }) })
  void checkout.pay('balance')
  await pass()
  expect(question()).toMatchObject({ confirmText: '查看记录' })
  // Declining does not settle the matter: the next page buys something else and is still stopped
  // by the question.
  await answer(false)

  const elsewhere = open({ purchase: '2', create }) // or after a reload
  void elsewhere.checkout.pay('balance')
  await pass()
  await answer(true)
  expect(openPage).toHaveBeenCalledWith(RECORDS, { channel: 'balance' })
  expect(create).toHaveBeenCalledOnce()

  create.mockResolvedValue(paidAtOnce() as never)
  void elsewhere.checkout.pay('balance')
  await pass()
  expect(create).toHaveBeenCalledOnce() // the server may still be at work on it
  // The records have been opened by now, so this time a yes sends the order.
  await answer(true)
  expect(elsewhere.paid).toHaveBeenCalledOnce()
  await elsewhere.checkout.pay('balance')
  // The lost order, the confirmed one, and this last one, which needs no question since the one
  // before was answered.
  expect(create).toHaveBeenCalledTimes(3)
})

test('who may have bought looks where it shows', async () => {
  const round = { records: 'pages/users/kunorderdetail/index', recordsQuery: { id: 5 } } as const
  // An answer of `undefined` means that the outcome is unknown. `tells` then takes the place of
  // `records` as the page to open.
  const { checkout } = open({ create: async () => undefined, lost: () => {}, tells: round })
  void checkout.pay('balance')
  await pass()
  await answer(true)
  expect(openPage).toHaveBeenCalledWith(round.records, round.recordsQuery)
})

test('points: the same, and a refusal is only told', async () => {
  const told = (...body: [unknown?]) => {
    serve(...body)
    return payAnswer(bookedAtOnce(buyStoreItemNoVerify.answer({} as never)))
  }
  // `undefined` stands for an unknown outcome, and a status of 500 belongs there too, since the
  // purchase may have been booked before the error.
  for (const [what, ...body] of BODIES.slice(0, 5)) expect(await told(...body), what).toBeUndefined()
  // The bare `order_id` comes back under `result`, the form that a paid order has elsewhere.
  expect(await told(reply({ order_id: 7 }))).toMatchObject({ status: 200, data: { result: { order_id: 7 } } })
  // A status of 400 is a clear no, also when it comes as text, and it is passed on as a number.
  expect(await told(reply(null, '400', '积分不足'))).toMatchObject({ status: 400, message: '积分不足' })
})

test('until a payment is answered no second one starts, whatever page the buyer has gone to', async () => {
  const slow = open({ create: () => pass().then(() => new Promise((done) => setTimeout(done, 9000, paidAtOnce()))) })
  void slow.checkout.pay('balance')
  await pass(1)
  // Stops the scope while the answer is still on its way; `paid` must be called for this page all
  // the same.
  slow.leave()
  const other = open({ purchase: '2' })
  await other.checkout.pay('balance')
  expect(other.create).not.toHaveBeenCalled()
  // Ten seconds have passed now, more than the nine that the answer takes, and the other page is
  // free to pay.
  await pass(9)
  expect(slow.paid).toHaveBeenCalledOnce()
  await other.checkout.pay('balance')
  expect(other.create).toHaveBeenCalledOnce()
})

test('another user of the phone hears nothing of a payment, and may pay at once', async () => {
  commit.SETUID(1)
  const slow = (answer: unknown) => () => new Promise<never>((done) => setTimeout(done, 9000, answer))
  const refused = open({ create: slow(reply(null, 400, '库存不足')) })
  const booked = open({ purchase: '2', create: slow(paidAtOnce()) })
  for (const { checkout } of [refused, booked]) {
    // The round before ended with user 2, so the buyer has to be set again.
    commit.SETUID(1)
    void checkout.pay('balance')
    await pass(1)
    commit.SETUID(2)
    // The answer arrives while user 2 is there: neither the success nor the refusal may reach him.
    await pass(9)
  }
  expect(booked.paid).not.toHaveBeenCalled()
  expect(dialogs.note?.text).not.toBe('库存不足')
  const other = open({ purchase: '3' })
  await other.checkout.pay('balance')
  expect(other.paid).toHaveBeenCalledOnce()

  // The refused purchase leaves nothing open, so user 1 finds only the booked one.
  commit.SETUID(1)
  expect(openOrders.all()).toMatchObject([{ purchase: '2' }]) // leads the buyer to his records
})

/** Through a bank's address, to the question whether the payment is done. */
async function payOutside(checkout: ReturnType<typeof open>['checkout'], saysPaid = false) {
  // The stub gives a window whose `location` can be set, as the way to the bank needs one.
  vi.stubGlobal('open', () => ({ location: {} }))
  void checkout.pay('KjAliWap')
  await pass(2)
  await answer(saysPaid)
}
/**
 * The order exists but is not paid: `pay` comes with an address to go to, and the outcome has to
 * be asked for.
 */
const launched = () =>
  Promise.resolve(reply({ status: 'pay', result: { order_id: 7, payurl: 'https://bank.example' } }))

test('an unpaid order waits by the server’s clock, and a payment that comes later is found', async () => {
  let word: OrderWord = { isPaid: false, group_order_id: 8, left: 600 }
  const { checkout, ask, paid } = open({ create: launched }, () => word)
  await payOutside(checkout)
  // Three questions, three seconds apart, are used up, and the page turns to waiting with the time
  // the server gave.
  await pass(9)
  expect(ask).toHaveBeenCalledTimes(3)
  expect(checkout).toMatchObject({ state: 'waiting', left: 600 })

  // An hour is more than the 600 seconds left, so a deadline kept by the phone's clock alone would
  // now be over.
  vi.setSystemTime(Date.now() + 3_600_000) // the phone's clock is put right
  word = { ...word, left: 540 }
  await pass(3)
  expect(checkout).toMatchObject({ state: 'waiting' })
  expect(checkout.left).toBeGreaterThan(530)

  word = { isPaid: true }
  // Nobody taps here: the waiting page must ask by itself within the minute.
  await pass(60)
  expect(paid).toHaveBeenCalledOnce()
  expect(openOrders.all()).toEqual([])
})

test('who says that he has paid is asked before he pays again or cancels, also on another page', async () => {
  let word: OrderWord = { isPaid: false, group_order_id: 8, left: 600 }
  const first = open({ create: launched }, () => word)
  await payOutside(first.checkout, true)
  await pass(9)
  first.leave()

  const repay = vi.fn(async () => paidAtOnce())
  const cancel = vi.fn()
  const { checkout, paid } = open({ repay, cancel }, () => word)
  // This page knows no purchase, just the order number 8, which is the `group_order_id` the server
  // gave. The buyer's word has to be found by that number too.
  const records = open({ purchase: undefined, order: () => 8, repay })
  await pass()
  for (const act of [checkout.cancel, () => checkout.pay('balance'), () => records.checkout.pay('balance')]) {
    void act()
    await pass()
    // The list must hold exactly one dialog, so a second one on top would fail as well.
    expect(dialogs.modals).toMatchObject([{ content: expect.stringContaining('若已付款，请稍候') }])
    await answer(false)
  }
  void checkout.pay('balance')
  await pass()
  // The payment is found while the question is still open. The question has to go away unanswered,
  // and neither paying again nor cancelling may follow.
  word = { isPaid: true }
  await pass(60)
  expect(paid).toHaveBeenCalledOnce()
  expect([dialogs.modals, repay.mock.calls, cancel.mock.calls]).toEqual([[], [], []])
})

test('the same holds where the server gives a payment a number of its own', async () => {
  // The page pays order 5, but the reply names 7. What the buyer said has to be found again under
  // 5, the number that the page knows.
  const rest = { purchase: undefined, order: () => 5, repay: vi.fn(launched) }
  const first = open(rest)
  await payOutside(first.checkout, true)
  await pass(9)
  first.leave()
  void open(rest).checkout.pay('balance')
  await pass()
  expect(question()).toMatchObject({ content: expect.stringContaining('若已付款，请稍候') })
  // Both pages share `repay`, so one call means that the second page has not paid.
  expect(rest.repay).toHaveBeenCalledOnce()
})

test('an order whose cancelling was never answered is cancelled, not late', async () => {
  const word: OrderWord = { isPaid: false, group_order_id: 8, left: 600 }
  const closed = vi.fn()
  const lost = async () => {
    // The server has cancelled and only its answer is lost. No time left would by itself look like
    // an order that ran out, so the wish to cancel has to be remembered.
    word.left = 0
    throw { errMsg: 'request:fail' }
  }
  const { checkout } = open({ create: launched, cancel: lost, closed }, () => word)
  await payOutside(checkout)
  await pass(9)
  void checkout.cancel()
  await pass()
  await answer(true)
  expect(closed).toHaveBeenCalledExactlyOnceWith('cancelled')
})

test('several open orders outlive a reload, and each is paid again, not ordered again', async () => {
  const word = () => ({ isPaid: false, group_order_id: 8, left: 600 })
  for (const purchase of ['1', '2']) {
    const { checkout, leave } = open({ purchase, create: launched, note: () => purchase }, word)
    await payOutside(checkout)
    // Leaving and opening the same purchase again stands for the reload. Both orders get the same
    // number from `word`, so the note is what tells them apart.
    leave()
  }
  for (const purchase of ['1', '2']) {
    const repay = vi.fn(async () => paidAtOnce())
    const { checkout, create, paid } = open({ purchase, repay }, word)
    await pass()
    expect(checkout).toMatchObject({ state: 'waiting', left: 600 })
    await checkout.pay('balance')
    // Paid again under 8, the `group_order_id`, and not under the 7 that came with the payment
    // address.
    expect(repay).toHaveBeenCalledWith(8, 'balance')
    expect(create).not.toHaveBeenCalled()
    expect(paid).toHaveBeenCalledWith(expect.objectContaining({ note: purchase }), expect.anything())
  }
})

test('a refused order is told, and can be sent again', async () => {
  const { checkout, create } = open()
  // Holds for one call; the second gets the usual paid answer. A clear refusal leaves no doubt, so
  // no question stands in the way and no records are opened.
  create.mockResolvedValueOnce(reply(null, 400, '库存不足'))
  await checkout.pay('balance')
  expect(dialogs.note?.text).toBe('库存不足')
  await checkout.pay('balance')
  expect(create).toHaveBeenCalledTimes(2)
  expect(openPage).not.toHaveBeenCalled()
})

test('a payment is known by the channel that the server names, and reported only once it is there', async () => {
  const { checkout, paid } = open({
    create: async () => reply({ status: 'success', result: { order_id: 7, paytype: 'KjAliWap' } }),
  })
  await checkout.pay('alipay')
  expect(paid).toHaveBeenCalledWith(expect.objectContaining({ channel: 'KjAliWap' }), expect.anything())

  const reports = orderReports('order_list')
  for (const isPaid of [0, 1]) {
    serve(reply({ paid: isPaid }))
    // `paid` relies on what was learned here about the same order, so the question has to come
    // first. After an answer of 0 it reports nothing.
    await reports.asks.ask(7)
    expect(Boolean(reports.paid({ order_id: 7, note: {} }))).toBe(isPaid === 1)
  }
})

// The coupon in use is given back and the chosen one taken off: 98 + 5 - 20 = 83. In the second
// row a coupon of 5 had covered goods of 3, so only 3 come back, not 5. The third gives back 10
// beside a postage of 2.
test.each([
  // pay, goods, postage, discount, coupon in use, chosen, then to pay
  [98, 100, 10, 7, 5, 20, '83.00'],
  [0, 3, 0, 0, 5, undefined, '3.00'],
  [2, 10, 2, 0, 10, undefined, '12.00'],
])(
  'another coupon leaves postage and discounts as they are: %j',
  (pay_price, goods, postage, discount, used, id, pays) => {
    const coupon = [{ coupon_user_id: 20, coupon_price: 20, checked: false, coupon: { type: 0 } }]
    const order = {
      pay_price,
      total_price: goods,
      postage_price: postage,
      purchase_discount: discount,
      coupon_price: used,
    }
    const changed = withCoupon({ mer_id: 3, order: { ...order, use_coupon_product: { 9: 4 } }, coupon } as never, id)
    expect(changed.order.pay_price).toBe(pays)
    // The product coupons stay as they were; just the shop's own coupon follows the choice.
    expect(mallCouponMap([changed])).toEqual({ 3: { product: { 9: 4 }, store: id ?? '' } })
  },
)
