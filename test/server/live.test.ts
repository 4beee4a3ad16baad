// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { upgrade } from '../../server/app.ts'
import { liveBeginApi, liveEndApi } from '../../src/api/console.ts'
import {
  createOrJoinRoom,
  roomDetailInfo,
  saveLiveMessage,
  startLive,
  startRecord,
  stopLive,
  stopRecord,
  updateRoomNotice,
} from '../../src/api/live.ts'
import { browser } from './browser.ts'

/**
 * Tests live rooms with the server's own upgrade handler on a local port: api calls go through
 * `browser`, chat and video through WebSockets. Each test has a fresh world name, which the socket
 * passes on in its cookie, so both ways lead to the same world. `onAir` brings a shop's phone to a
 * running, recorded live, and `listen` joins a room and gathers what arrives in `heard`. Messages
 * come in their own time, so tests poll that list before they judge it.
 */
const [PRODUCT, ON_SALE] = [1011, 1006]
const server = createServer().on('upgrade', upgrade)
// Port 0 lets the system pick a free one; `listen` reads the number later, which works only once
// the server is up.
beforeAll(() => new Promise<void>((done) => void server.listen(0, '127.0.0.1', done)))
afterAll(() => void server.close())

let world = ''
let worlds = 0
beforeEach(() => {
  // `person` and `listen` read this name when called, so people and sockets have to be made inside
  // a test.
  world = `live${++worlds}`
})

const person = async (phone: string) => {
  const one = browser(world)
  await one.logIn(phone)
  return one
}

/** Comes into a room's chat or its video; gives what is said there from then on. */
async function listen(room: unknown, token: string, { kind = 'live-chat', ...hello } = {}) {
  const { port } = server.address() as AddressInfo
  const socket = new WebSocket(`ws://127.0.0.1:${port}/ws/${kind}/${room}`, { headers: { cookie: `world=${world}` } })
  const heard: { type: string; user?: string; name?: string; from?: { user: string; nickname: string } }[] = []
  // Set up before the connection opens, so that the first frame can't be missed.
  socket.on('message', (frame) => heard.push(JSON.parse(String(frame))))
  // The first message says who is there; fields such as `shows` and `camera` travel with the
  // token.
  socket.on('open', () => socket.send(JSON.stringify({ token, ...hello })))
  // Waits for the first frame from the server, so whoever gets the result can speak at once.
  await expect.poll(() => heard.length).toBeGreaterThan(0)
  return { heard, say: (message: object) => socket.send(JSON.stringify(message)), close: () => socket.close() }
}
/**
 * Same as `listen`, but for the video connection of the room.
 */
const film = (room: unknown, token: string, hello = {}) => listen(room, token, { kind: 'live-video', ...hello })

/**
 * The room must exist before the live starts, and the recording starts last. Called a second time
 * in the same world, it acts as another phone that presses the same buttons.
 */
async function onAir(phone = '13600000000') {
  const boss = await person(phone)
  const { room_id, uid } = (await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  await boss.call(startLive, { room_id, is_reconnection: 0 })
  await boss.call(startRecord, { room_id })
  return { boss, room_id, uid: String(uid) }
}

test('a live belongs to its shop, and everybody speaks in their own name', async () => {
  const [boss, viewer] = [await person('13600000000'), await person('13800000000')]
  // Refused for two different reasons: the viewer doesn't belong to the shop, and the boss's other
  // product can't go live.
  expect((await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).status).toBe(400)
  expect((await boss.call(createOrJoinRoom, { product_id: ON_SALE, status: 1 })).status).toBe(400)
  const { room_id, uid } = await onAir()

  const [first, second] = [await listen(room_id, boss.token), await listen(room_id, viewer.token)]
  // Claims to be the broadcaster in both places where a sender could be named.
  const forged = { from: { user: uid, nickname: '极昼店长' }, user: uid }
  second.say({ type: 'signal', name: 'end_live', id: '1', ...forged })
  second.say({ type: 'text', text: '我是主播', id: '2', ...forged })
  second.say({ type: 'text', text: '我是主播', id: '3', ...forged }) // nobody talks so fast
  // Each of the three messages is answered with `sent` or `refused`. Without waiting for all the
  // answers, the count below could be taken too early.
  await expect.poll(() => second.heard.filter(({ type }) => type === 'refused' || type === 'sent')).toHaveLength(3)
  const said = first.heard.filter(({ type }) => type === 'signal' || type === 'text')
  // One message has come through, under the viewer's real nickname: neither the signal to end the
  // live nor the second text did.
  expect(said.map(({ from }) => from!.nickname)).toEqual(['拆卡的小满'])
  first.close()
  second.close()

  for (const call of [viewer.call(stopLive, { room_id }), viewer.call(updateRoomNotice, { room_id, notice_str: '' })]) {
    expect((await call).status).toBe(400)
  }
  // Read with the viewer's eyes: `is_live` is 1 during the live and 2 once it counts as over.
  const state = async () => (await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 2 })).data.is_live
  expect(await state()).toBe(1)

  await boss.post('/control/clock', { ahead: 61 }) // nothing has been heard of him for a minute
  expect(await state()).toBe(2)
  const taken = (await boss.call(startLive, { room_id, is_reconnection: 1 })).status
  expect(taken).toBe(400)
})

test('only the phone that broadcasts is the broadcaster, and who was out of reach learns that it is over', async () => {
  const { boss, room_id, uid } = await onAir()
  const viewer = await person('13800000000')
  const camera = await film(room_id, boss.token, { shows: true })
  // The same account without `shows`, so it merely watches.
  const second = await film(room_id, boss.token)
  const watching = await film(room_id, viewer.token, { shows: true }) // says so, but it isn't his live
  second.say({ type: 'leave' })
  watching.say({ type: 'leave' })
  const left = (one: typeof camera) => one.heard.filter(({ type }) => type === 'left').map(({ user }) => user)
  // Waiting for both departures first gives the next check its meaning: the camera has heard of
  // them, and neither was announced under the broadcaster's id.
  await expect.poll(() => left(camera)).toHaveLength(2)
  expect([...left(camera), ...left(watching)]).not.toContain(uid)

  camera.say({ type: 'leave' })
  await expect.poll(() => left(watching)).toContain(uid)
  await boss.call(stopLive, { room_id })
  // Joins after the end and must be told at once that the broadcaster has left, or it would wait
  // for a picture.
  const late = await film(room_id, viewer.token)
  await expect.poll(() => left(late)).toEqual([uid])
  for (const one of [camera, second, watching, late]) one.close()
})

test('however often somebody comes, he has only a few names for a line', async () => {
  const { boss, room_id, uid } = await onAir()
  const viewer = await person('13800000000')
  const camera = await film(room_id, boss.token, { shows: true })
  // Twenty connections of one account are open at the same time.
  const all = await Promise.all(Array.from({ length: 20 }, () => film(room_id, viewer.token)))
  for (const one of all) one.say({ type: 'signal', to: uid, signal: { call: '1', watch: true } })
  // On the video connection `from` is a plain name. If it were an object as in the chat, `String`
  // would make all of them equal and the set below would have size 1.
  const callers = () => camera.heard.filter(({ type }) => type === 'signal').map(({ from }) => String(from))
  await expect.poll(callers).toHaveLength(20)
  // All twenty calls arrive, but they share three names between them.
  expect(new Set(callers()).size).toBe(3)
  for (const one of [camera, ...all]) one.close()
})

test('a colleague can neither take over nor hide a live', async () => {
  const [colleague, viewer] = [await person('13600000001'), await person('13800000000')]
  // Entered before the boss has a room, while `later` is entered after it but before his live
  // starts. Neither room may be used to start a second live.
  const early = (await colleague.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  const boss = await person('13600000000')
  const { room_id } = (await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  const later = (await colleague.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  await boss.call(startLive, { room_id, is_reconnection: 0 })
  expect(await colleague.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).toMatchObject({
    status: 400,
    message: '极昼店长正在直播，结束后才能开播',
  })
  for (const { room_id: own } of [early, later]) {
    expect((await colleague.call(startLive, { room_id: own, is_reconnection: 0 })).status).toBe(400)
    await colleague.call(stopLive, { room_id: own }) // as his app does on leaving
  }
  // The colleague stopped his own rooms, which must not end the boss's live for the viewers.
  expect((await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 2 })).data).toMatchObject({
    room_id,
    is_live: 1,
  })
})

test('after a lost network the rest joins the same recording, and until then both lists offer the break', async () => {
  const { boss } = await onAir()
  const { start_live_time } = (await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  const query = { page: 1, limit: 20, product_id: PRODUCT, fleet_group_id: undefined, sortType: 'sold_out_time asc' }
  // Gives how many entries the list of breaks to open and the list of opened ones hold. It goes
  // from [1, 0] to [1, 1] while the recording is cut off, and to [0, 1] when it has been stopped
  // properly.
  const offered = async () => {
    const [toOpen, opened] = [await boss.call(liveBeginApi, query), await boss.call(liveEndApi, query)]
    return [toOpen.data.list.length, opened.data.list.length]
  }
  expect(await offered()).toEqual([1, 0])
  await boss.post('/control/clock', { ahead: 30 })
  await onAir() // his other phone waited at the start button, too
  await boss.post('/control/clock', { ahead: 130 }) // so far recorded, as far as anybody knows
  expect(await offered()).toEqual([1, 1])

  const room = (await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).data
  // Coming back continues the same live, so its start time hasn't moved.
  expect(room.start_live_time).toBe(start_live_time)
  const { data } = await boss.call(startLive, { room_id: room.room_id, is_reconnection: 1 })
  // The recording is still running, so the phone needn't start a new one; the time that passed
  // without contact counts in `record_time`.
  expect(data.need_record).toBe(0)
  expect(data.record_time).toBeGreaterThanOrEqual(130)
  await boss.call(stopRecord, { room_id: room.room_id })
  await boss.call(stopLive, { room_id: room.room_id })
  expect(await offered()).toEqual([0, 1])
})

test('a chicken round is read as it is being opened, not as the one on sale', async () => {
  const boss = await person('13600000000')
  const query = { page: 1, limit: 20, product_id: undefined, fleet_group_id: undefined, sortType: 'sold_out_time asc' }
  const rounds = (await boss.call(liveBeginApi, query)).data.list.filter(({ product }) => product.product_type === 8)
  for (const { product_id, group_schedule_id: schedule_id, schedule_number, chickenFleetGroup } of rounds) {
    const { room_id } = (await boss.call(createOrJoinRoom, { product_id, status: 1 })).data
    // Names the round explicitly, while `roomDetailInfo` gets only the product and has to find the
    // round being opened by itself.
    await boss.call(startRecord, { room_id, schedule_id })
    const read = (await boss.call(roomDetailInfo, product_id)).data
    expect(read).toMatchObject({ schedule_number, group_number: chickenFleetGroup!.group_number })
    // Every place of a round that is being opened is sold; one still on sale could show fewer.
    expect(read.pit_buy_count).toBe(read.pit_count)
    await boss.call(stopRecord, { room_id })
    expect((await boss.call(startRecord, { room_id, schedule_id })).status).toBe(400) // it would take the first one's place
  }
  // With an empty list the loop would check nothing and the test would pass.
  expect(rounds.length).toBeGreaterThan(0)
})

test('who goes on from another phone can go on there: the first one only watches, whatever its network does', async () => {
  const { boss, room_id, uid } = await onAir()
  // `camera` tells the phones of one account apart; giving the same value again means that the
  // same phone is back.
  const phone = (camera: string) => film(room_id, boss.token, { shows: true, camera })
  const moved = (one: { heard: { type: string }[] }) => one.heard.filter(({ type }) => type === 'moved').length
  const first = await phone('1')
  first.close()
  const second = await phone('2')
  const again = await phone('1')
  // Phone 1 lost its connection and phone 2 took over meanwhile, so on its return phone 1 is told
  // to watch and doesn't take the live back.
  await expect.poll(() => moved(again)).toBe(1)
  again.close()
  const third = await phone('3')
  // A phone not seen before does take over: phone 2 hears of the move, phone 3 doesn't.
  await expect.poll(() => moved(second)).toBe(1)
  expect(moved(third)).toBe(0)

  const viewer = await person('13800000000')
  await boss.post('/control/clock', { ahead: 100 })
  await onAir('13600000001') // a colleague opens the rest
  const late = [await film(room_id, viewer.token), await film(room_id, boss.token, { shows: true, camera: '3' })]
  for (const one of late) await expect.poll(() => moved(one)).toBe(1)
  // A change of broadcaster must not look like the end: newcomers hear `moved`, never that the
  // first one has left.
  expect(late.flatMap(({ heard }) => heard)).not.toContainEqual({ type: 'left', user: uid })
  for (const one of [second, third, ...late]) one.close()
})

test('what is over is not opened again, and newcomers read only what has been said', async () => {
  const { boss, room_id } = await onAir()
  const viewer = await person('13800000000')
  const save = (msg: string) =>
    viewer.call(saveLiveMessage, { room_id, user_name: '', msg, level_image: '', level_bubble: '' })
  const chat = await listen(room_id, viewer.token)
  chat.say({ type: 'text', text: '今晚有金折吗', id: '1' })
  // The text must have been accepted before it is saved, because saving keeps only what was said
  // in the chat.
  await expect.poll(() => chat.heard.map(({ type }) => type)).toContain('sent')
  // One text that nobody said and one saved twice: the first is dropped and the repeat isn't
  // listed again, which leaves a single entry.
  for (const msg of ['没人说过', '今晚有金折吗', '今晚有金折吗']) await save(msg)
  const { msg_list } = (await viewer.call(createOrJoinRoom, { product_id: PRODUCT, status: 2 })).data
  expect(msg_list!.map(({ msg }) => msg)).toEqual(['今晚有金折吗'])
  chat.close()

  await boss.call(stopLive, { room_id })
  expect(await boss.call(createOrJoinRoom, { product_id: PRODUCT, status: 1 })).toMatchObject({
    status: 400,
    message: '直播已结束',
  })
})
