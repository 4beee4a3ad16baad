// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { upgrade } from '../../server/app.ts'
import { createOrJoinRoom, startLive, startRecord, stopLive, updateRoomNotice } from '../../src/api/live.ts'
import { browser } from './browser.ts'

const WORLD = 'live'
const [PRODUCT, ON_SALE] = [1011, 1006]
const server = createServer().on('upgrade', upgrade)
beforeAll(() => new Promise<void>((done) => void server.listen(0, '127.0.0.1', done)))
afterAll(() => void server.close())

const person = async (phone: string) => {
  const one = browser(WORLD)
  await one.logIn(phone)
  return one
}

/** Comes into a room's chat; gives what is said there from then on. */
function listen(room: unknown, token: string) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/ws/live-chat/${room}`, { headers: { cookie: `world=${WORLD}` } })
  const heard: { type: string; name?: string; from?: { user: string; nickname: string } }[] = []
  socket.on('message', (frame) => heard.push(JSON.parse(String(frame))))
  socket.on('open', () => socket.send(JSON.stringify({ token })))
  return { heard, say: (message: object) => socket.send(JSON.stringify(message)), close: () => socket.close() }
}

test('a live belongs to its shop, and everybody speaks in their own name', async () => {
  const [boss, viewer] = [await person('13600000000'), await person('13800000000')]
  expect((await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).status).toBe(400)
  expect((await boss.call(createOrJoinRoom, { product_id: ON_SALE, status: 1 })).status).toBe(400)
  const { room_id, uid } = (await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  await boss.call(startLive, { room_id, is_reconnection: 0 })
  await boss.call(startRecord, { room_id })

  const [first, second] = [listen(room_id, boss.token), listen(room_id, viewer.token)]
  await expect.poll(() => second.heard.some(({ type }) => type === 'joined')).toBe(true)
  const forged = { from: { user: String(uid), nickname: '极昼店长' }, user: uid }
  second.say({ type: 'signal', name: 'end_live', id: '1', ...forged })
  second.say({ type: 'text', text: '我是主播', id: '2', ...forged })
  await expect.poll(() => first.heard.filter(({ type }) => type === 'signal' || type === 'text')).toHaveLength(2)
  for (const { from } of first.heard.filter((message) => message.from)) expect(from!.nickname).toBe('拆卡的小满')
  first.close()
  second.close()

  for (const call of [viewer.call(stopLive, { room_id }), viewer.call(updateRoomNotice, { room_id, notice_str: '' })]) {
    expect((await call).status).toBe(400)
  }
  const state = async () => (await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 2 })).data.is_live
  expect(await state()).toBe(1)

  await boss.post('/control/clock', { ahead: 61 }) // nothing has been heard of him for a minute
  expect(await state()).toBe(2)
  const taken = (await boss.call(startLive, { room_id, is_reconnection: 1 })).status
  expect(taken).toBe(400)
})
