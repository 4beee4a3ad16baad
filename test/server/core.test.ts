// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { beforeEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { upgrade } from '../../server/app.ts'
import { addCoupon, give as giveCoupon, holdings } from '../../server/core/coupons.ts'
import { entriesOf, exchange, give, pointsOf, release, reserve, store } from '../../server/core/holdings.ts'
import { staffed } from '../../server/core/merchants.ts'
import { balance } from '../../server/core/money.ts'
import { type Order, payable, placeOrder, refundOrder } from '../../server/core/orders.ts'
import { CHANNELS } from '../../server/core/payChannels.ts'
import { rooms, toOthers } from '../../server/core/sockets.ts'
import { PHONES, type User, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, type World } from '../../server/core/world.ts'
import { getUserInfo } from '../../src/api/account.ts'
import { orderPay, queryOrderStatus, unOrderCancel } from '../../src/api/checkout.ts'
import type { WarehouseProduct } from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

/**
 * Tests what the sales areas build on: orders and their payment, coupons, holdings, access to a
 * merchant and rooms over sockets. An order kind made up for the purpose writes each callback into
 * `told`, so a test can tell that something happened exactly once. State is read from the world
 * itself, while payments mostly go through the API as a buyer's browser would send them. Time and
 * the payment provider are steered by control calls.
 */
const WORLD = 'core'
let world: World
let ann: User
let bob: User
const person = browser(WORLD)

// The users are looked up again after each reset, because the objects found earlier belong to the
// world before it.
beforeEach(async () => {
  world = resetWorld(WORLD)
  ann = userOfPhone(world, PHONES.buyer)!
  bob = userOfPhone(world, PHONES.secondBuyer)!
  await person.logIn(PHONES.buyer)
})

/**
 * The extra field shows that an order carries the data of its own kind through to the callbacks.
 */
interface TicketOrder extends Order {
  seat: number
}
const told: string[] = []
// `closed` writes the state into the log, so expired, cancelled and refunded orders can be told
// apart by their entries.
payable<TicketOrder>('ticket', {
  paid: (_, { seat }) => told.push(`paid ${seat}`),
  closed: (_, { seat, state }) => told.push(`${state} ${seat}`),
  about: () => ({ shop: '售票处', title: '门票', num: 1, product_id: 1 }),
})
const PRICE = 1990
/**
 * The log is emptied in place, since the callbacks keep writing to the same array. The order
 * starts unpaid, and `more` can override any default.
 */
const buy = (more: Partial<Order> = {}) => {
  told.length = 0
  const price = { goods: PRICE, first: 0, reduction: 0, coupon: 0, pay: PRICE }
  return placeOrder<TicketOrder>('ticket', world, ann, { seat: 7, ...price, ...more })
}
/** Answers on the payment page. */
async function payOutside(id: number) {
  // Fetches the payment page's address now but returns a function that sends the answer. A test
  // can thus pay later, or send the same answer more than once. If no address came, the empty
  // default makes `new URL` throw.
  const { payurl = '' } = (await person.call(orderPay, id, { type: 'KjAliWap' })).data.result
  const { pathname, searchParams } = new URL(payurl)
  const body = new URLSearchParams({ k: searchParams.get('k')!, answer: 'paid' })
  return () => person.request(pathname, { method: 'POST', body })
}

test('one order is one debit, whatever arrives twice, and is paid back once', async () => {
  const before = balance(ann, 'money')
  const order = buy()
  const { group_order_id: id } = order
  // The page is opened while the order is still unpaid, so that its answer can arrive after the
  // balance has already paid.
  const outside = await payOutside(id)
  const balanceAgain = () => person.call(orderPay, id, { type: 'balance' })
  await Promise.all([balanceAgain(), balanceAgain()])
  // Four more payments by three different ways meet an order that is already paid. The balance
  // must still be down by a single 1990.
  await Promise.all([balanceAgain(), outside(), person.post('/control/pay', { order_id: id }), outside()])
  expect(balance(ann, 'money')).toBe(before - PRICE)
  refundOrder(world, order)
  refundOrder(world, order)
  // Paying again after the refund must not revive the order: the balance stays at its first value.
  await balanceAgain()
  expect(balance(ann, 'money')).toBe(before)
  expect(told).toEqual(['paid 7', 'refunded 7'])
})

test.each([
  ['in time', 3, 'paid'],
  ['after the order has run out', 3600, 'expired'],
])('a payment that comes late, %s', async (_, late, state) => {
  await person.post('/control/provider', { late })
  const order = buy()
  await (await payOutside(order.group_order_id))()
  // The buyer has answered, but the provider's news is held back for `late` seconds, so the order
  // can't know of it yet.
  expect(order.state).toBe('unpaid')
  // Goes one second past the arrival of the news. After 3 seconds the order is still open and
  // becomes paid. After 3600 it ran out at ten minutes, and the payment finds it expired.
  await person.post('/control/clock', { ahead: late + 1 })
  expect(order.state).toBe(state)
  expect(told).toEqual([`${state} 7`])
})

test.each([
  ['paid', (id: number) => person.call(orderPay, id, { type: 'balance' })],
  ['cancelled', (id: number) => person.call(unOrderCancel, id)],
])('an order that is %s when a late payment comes stays as it is', async (state, act) => {
  await person.post('/control/provider', { late: 30 })
  const order = buy()
  await (await payOutside(order.group_order_id))()
  await act(order.group_order_id)
  // Read after the order was paid or cancelled, so that a debit made by that step is already in it
  // and any further change would come from the late payment.
  const money = balance(ann, 'money')
  await person.post('/control/clock', { ahead: 31 })
  expect([order.state, told, balance(ann, 'money')]).toEqual([state, [`${state} 7`], money])
})

test('the clock closes an unpaid order, and its coupon is free again', async () => {
  const { coupon_user_id } = giveCoupon(world, addCoupon(world).coupon_id, ann.uid)
  const order = buy({ coupons: [coupon_user_id] })
  // While an unpaid order uses a coupon, the coupon carries the order's id. 0 means that it is
  // free.
  expect(holdings(world)[coupon_user_id]!.order).toBe(order.group_order_id)
  world.ahead += 9 * 60
  // After nine of ten minutes about 60 seconds remain. The bound of 50 leaves room for the time
  // that the test itself takes.
  expect((await person.call(queryOrderStatus, order.group_order_id)).data.count_down_pay).toBeGreaterThan(50)
  await person.post('/control/clock', { ahead: 10 * 60 })
  expect(told).toEqual(['expired 7'])
  expect(holdings(world)[coupon_user_id]!.order).toBe(0)
})

test('each channel of payment can be had', async () => {
  const { group_order_id } = buy()
  // The same unpaid order is asked to pay through one channel after the other, so asking must not
  // settle it. YeeWxApp is named in `paytype`, the others by a key of the result.
  for (const channel of Object.keys(CHANNELS)) {
    await person.post('/control/provider', { channel })
    const { result } = (await person.call(orderPay, group_order_id, { type: 'KjAliWap' })).data
    expect(channel === 'YeeWxApp' ? result.paytype : Object.keys(result)).toContain(channel)
  }
})

/**
 * Just the fields that these tests need, hence the cast. The product id 5 lets a test tell these
 * cards from whatever else ann holds.
 */
const card = (sell_price = '9.10') => ({ product_id: 5, sell_price, recycling_type: 1 }) as WarehouseProduct
/**
 * Three ways in which a thing leaves ann. Each takes it at once, also when it is merely reserved
 * for a pickup.
 */
const MOVES: Record<string, (id: number) => unknown> = {
  given: (id) => give(world, ann.uid, [{ id, num: 1 }], bob.uid),
  shipped: (id) => reserve(world, ann.uid, [{ id, num: 1 }], 99),
  exchanged: (id) => exchange(world, ann, [{ id, num: 1 }]),
}

test('a thing has one owner, whoever else wants it', () => {
  // Tries every pair, including a move followed by itself. Each pair needs a new card, as the
  // first move uses it up.
  for (const first of Object.values(MOVES)) {
    for (const second of Object.values(MOVES)) {
      const { id } = store(world, ann.uid, card())
      first(id)
      expect(() => second(id)).toThrow()
    }
  }
})

test('what is asked for moves as a whole or not at all, and comes back from an unpaid pickup', () => {
  const [one, other] = [store(world, ann.uid, card(), 3), store(world, ann.uid, card())]
  const held = () => entriesOf(world, ann.uid).filter(({ product_id }) => product_id === 5)
  const count = () => held().reduce((sum, { num }) => sum + num, 0)
  const both = (num: number) => [
    { id: one.id, num: 2 },
    { id: other.id, num },
  ]
  // Two are wanted of each stack, but the second holds just one. The first stack must stay whole
  // too, so the count remains 3 + 1 = 4.
  expect(() => reserve(world, ann.uid, both(2), 99)).toThrow()
  expect(count()).toBe(4)
  // Takes 2 + 1 and leaves 1. Releasing the same pickup, 99, brings the three back.
  reserve(world, ann.uid, both(1), 99)
  expect(count()).toBe(1)
  release(world, 99)
  expect(count()).toBe(4)
})

test.each([
  ['9.10', 1, 7],
  ['16.90', 1, 13],
  ['10.00', 3, 23],
])('%s × %i is worth %i points', (price, num, points) => {
  // The rows fit a price divided by 1.3 and rounded down. Rounding comes after multiplying: 30 /
  // 1.3 is 23.07 and gives 23, whereas 7 for each card would make 21.
  expect(pointsOf(world, card(price), num)).toBe(points)
})

test('a console lets in who belongs to the merchant', () => {
  for (const phone of [PHONES.merchant, PHONES.editor, PHONES.secondEditor]) {
    expect(staffed(world, userOfPhone(world, phone)!, 101).mer_id).toBe(101)
  }
  expect(() => staffed(world, ann, 101)).toThrow()
})

test('a world may write its numbers as texts', async () => {
  resetWorld(WORLD, true)
  // The reset has replaced the world in which the session was logged in, so it logs in again.
  await person.logIn(PHONES.buyer)
  expect((await person.call(getUserInfo)).data).toMatchObject({ uid: String(ann.uid), total_point: '12600' })
})

test('in a room the sender is who came with the token, whatever the message says', async () => {
  // The uid that is passed on comes from the member whom the server knows, not from the message. A
  // guest has no user, hence the optional access.
  rooms('test', { message: (member, { text }) => toOthers(member, { uid: member.user?.uid, text }) })
  // Port 0 lets the system pick a free one, so that parallel runs don't collide.
  const server = createServer().on('upgrade', upgrade).listen(0, '127.0.0.1')
  await new Promise((done) => server.once('listening', done))
  const enter = async (token: string) => {
    const { port } = server.address() as AddressInfo
    const socket = new WebSocket(`ws://127.0.0.1:${port}/ws/test/1`, { headers: { cookie: `world=${WORLD}` } })
    await new Promise((done) => socket.once('open', done))
    // The token is the first message on the socket. An empty one lets a guest in, an unknown one
    // ends the connection.
    socket.send(JSON.stringify({ token }))
    return socket
  }
  const guest = await enter('')
  // The listener is in place before the other member speaks, or the message could be missed.
  const heard = new Promise((done) => guest.once('message', (frame) => done(JSON.parse(String(frame)))))
  const known = await enter(person.token)
  known.send(JSON.stringify({ uid: bob.uid, text: '你好' }))
  // The message claimed bob's uid and arrives with ann's, whose token opened the socket.
  expect(await heard).toEqual({ uid: ann.uid, text: '你好' })
  const liar = await enter('forged')
  expect(await new Promise((done) => liar.once('close', done))).toBe(4401)
  // Open sockets would keep the process busy, as `server.close` doesn't end connections that have
  // been upgraded.
  for (const socket of [guest, known]) socket.terminate()
  server.close()
})

test('the core knows no area', () => {
  const files = readdirSync('server/core').map((file) => readFileSync(`server/core/${file}`, 'utf8'))
  // Finds imports that climb out of the core with "../", except those that lead into `src`.
  // Imports between the core's own files start with "./" and pass. A file without a match gives
  // null, hence the empty array.
  expect(files.flatMap((text) => text.match(/^.*from '\.\.\/(?!\.\.\/src\/).*$/gm) ?? [])).toEqual([])
})
