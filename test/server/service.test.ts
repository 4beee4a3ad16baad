// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { upgrade } from '../../server/app.ts'
import { PHONES } from '../../server/core/users.ts'
import {
  bindAlipayInfoApi,
  createExtractApi,
  inviteTotalApi,
  type ServiceMessage,
  serviceList,
  serviceLog,
  serviceUserList,
  withdrawVerifyApi,
} from '../../src/api/service.ts'
import { browser } from './browser.ts'

const WORLD = 'service'
const SHOP = 101
/**
 * A real server, as a WebSocket needs a connection to open; it handles nothing but the upgrade.
 */
const server = createServer().on('upgrade', upgrade)
// Port 0 lets the system pick a free one, which enter() reads from the server's address. That
// works only once it listens, hence the promise.
beforeAll(() => new Promise<void>((done) => void server.listen(0, '127.0.0.1', done)))
afterAll(() => void server.close())

const person = async (phone: string) => {
  const one = browser(WORLD)
  await one.logIn(phone)
  return one
}

type Heard = { type: string; message?: ServiceMessage }
/**
 * The cookie of the handshake chooses the world, and the token goes out as the first message. Wait
 * for an entered frame before calling say, because sending on a socket that is still connecting
 * throws.
 */
function enter(room: string, token: string) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/ws/service/${room}`, { headers: { cookie: `world=${WORLD}` } })
  const heard: Heard[] = []
  let closed = 0
  socket.on('message', (frame) => heard.push(JSON.parse(String(frame))))
  socket.on('close', (code) => {
    closed = code
  })
  socket.on('open', () => socket.send(JSON.stringify({ token })))
  // heard is one array that keeps growing, but closed is a number and would be copied as 0, so it
  // is handed out as a function.
  return { heard, closed: () => closed, say: (message: object) => socket.send(JSON.stringify(message)), socket }
}

test('a talk is between a user and the shop; what is sent twice is said once', async () => {
  const [buyer, staff, stranger] = await Promise.all(
    [PHONES.buyer, PHONES.editor, PHONES.secondBuyer].map((phone) => person(phone)),
  )
  const [row] = (await staff!.call(serviceUserList, { page: 1, limit: 20 })).data.list
  const room = `${row!.uid}-${SHOP}`
  const [user, shop, other] = [buyer!, staff!, stranger!].map(({ token }) => enter(room, token))
  // Codes from 4000 up are left to applications, so this is the server turning the stranger away
  // and not a lost connection.
  await expect.poll(() => other!.closed()).toBeGreaterThanOrEqual(4000)
  expect((await stranger!.call(serviceLog, { mer_id: SHOP, uid: row!.uid, limit: 20 })).status).toBe(400)
  await expect.poll(() => [user!, shop!].every(({ heard }) => heard[0]?.type === 'entered')).toBe(true)

  // The same key twice: both are acknowledged, which with the card makes three sent frames, but
  // the shop hears the text once.
  for (let time = 0; time < 2; time++)
    user!.say({ type: 'say', key: 'one', msn_type: 1, msn: '几点开拆？', send_type: 1 })
  // The price comes from the user and must not be passed on: the shop sees 39.90.
  user!.say({ type: 'say', key: 'card', msn_type: 4, msn: '1001', product: { price: '0.01' } })
  await expect.poll(() => user!.heard.filter(({ type }) => type === 'sent').length).toBe(3)
  const told = shop!.heard.filter(({ type }) => type === 'message').map(({ message }) => message!)
  expect(told).toMatchObject([
    { msn: '几点开拆？', send_type: 0 },
    { msn_type: 4, product: { price: '39.90' } },
  ])

  const unread = async () => (await staff!.call(serviceUserList, { page: 1, limit: 20 })).data.list[0]!.num
  expect(await unread()).toBe(2)
  // Asks only for what follows the first message, so one row comes back; reading it still clears
  // the whole unread count of 2.
  const missed = await staff!.call(serviceLog, {
    mer_id: SHOP,
    uid: row!.uid,
    limit: 20,
    after: told[0]!.service_log_id,
  })
  expect(missed.data).toHaveLength(1)
  expect(await unread()).toBe(0)
  expect((await buyer!.call(serviceList, { page: 1, limit: 20 })).data.list[0]).toMatchObject({ mer_id: SHOP })
  for (const { socket } of [user!, shop!]) socket.close()
})

test('a confirmed code pays out once, and never more than there is', async () => {
  const buyer = await person(PHONES.buyer)
  const left = async () => Number((await buyer.call(inviteTotalApi)).data.withdraw_price)
  const all = await left()
  const holder = { account: PHONES.buyer, name: '林小满' }
  const request = (extract_price: number) =>
    buyer.call(createExtractApi, {
      extract_apply_type: 2,
      extract_type: 1,
      alipay_code: holder.account,
      real_name: holder.name,
      extract_price,
    })
  await buyer.call(bindAlipayInfoApi, holder)
  // The account is bound but no code is confirmed yet, so even a small amount is refused.
  expect((await request(1)).status).toBe(400)
  await buyer.call(withdrawVerifyApi, { phone: PHONES.buyer, sms_code: '1234' })
  // One cent too much. This refusal leaves the confirmation usable, as the next request shows.
  expect((await request(all + 0.01)).status).toBe(400)
  // Sent together on one confirmation: the first goes through and the second is refused, so 10.5
  // is taken off once and not 21.
  expect((await Promise.all([request(10.5), request(10.5)])).map(({ status }) => status)).toEqual([200, 400])
  expect(await left()).toBeCloseTo(all - 10.5)
})
