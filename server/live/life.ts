import { STATUS } from '../breaks/records.ts'
import { findRound } from '../chicken/state.ts'
import { onTime, passTime } from '../core/clock.ts'
import { toRoom } from '../core/sockets.ts'
import type { World } from '../core/world.ts'
import { LIVE_FILM } from '../files/film.ts'
import { unfinishedLives } from '../operator/content.ts'
import { findProduct, isChicken } from './products.ts'
import type { Room } from './records.ts'
import { allRooms, isLive } from './state.ts'

/** How a live goes on, and how it ends: by its broadcaster, or when nothing has been heard of him for a minute. */

const SILENCE = 60_000

export function stopRecording(world: World, room: Room, isCut = false): void {
  if (!room.recording) return
  const product = findProduct(world, room.product_id)
  const recorded = product && isChicken(product) ? findRound(world, room.recording.schedule)?.round : product
  if (recorded) recorded.recording = { url: LIVE_FILM, time: world.now(), isCut }
  room.recording = undefined
}

export function endLive(world: World, room: Room, isCut = false): void {
  if (room.state === 'ended') return
  const wasLive = room.state === 'live'
  room.cut = isCut ? { recording: room.recording } : undefined
  stopRecording(world, room, isCut)
  Object.assign(room, { state: 'ended', ended: world.now() })
  delete unfinishedLives(world)[room.uid]
  const product = findProduct(world, room.product_id)
  if (wasLive && product && !isChicken(product)) {
    product.isLive = false
    if (product.recording && product.status === STATUS.awaitingOpening) product.status = STATUS.awaitingReport
  }
  toRoom(world, 'live-video', String(room.room_id), farewell(world, room))
}

/** For those who are in a room that has ended: its break may be on air in another one. */
export const farewell = (world: World, { product_id, uid }: Room) =>
  isLive(world, product_id) ? { type: 'moved' } : { type: 'left', user: String(uid) }

/** The broadcaster is back after a silence: the rest joins the same recording, without the pause. */
export function resumeRecording(world: World, { cut, ended }: Room): Room['recording'] {
  return cut?.recording && { ...cut.recording, began: cut.recording.began + world.now() - ended }
}

/** Who comes back within minutes goes on with the same live; later he begins another one. */
export const isNew = (world: World, { state, cut, ended }: Room) =>
  state === 'ready' && !(cut && ended + 10 * SILENCE > world.now())

/** At each heartbeat. Viewers only listen, so somebody must look at the clock for them. */
export function keepAlive(world: World, room: Room): void {
  room.heard = world.now()
  setTimeout(() => passTime(world), SILENCE + 1000).unref()
}

onTime((world) => {
  for (const room of allRooms(world)) {
    if (!room.uid || room.state !== 'live' || room.heard + SILENCE > world.now()) continue
    if (room.isStream) speakForOwner(world, room, 'end_live') // viewers of a stream don't see him leave
    endLive(world, room, true)
  }
})

/** His "我的" tab offers him to go on. */
export function remind(world: World, { uid, product_id, mer_id, state, heard }: Room): void {
  if (state === 'live') unfinishedLives(world)[uid] = { until: heard + SILENCE, product_id, mer_id }
}

export const speakForOwner = (world: World, room: Room, name: string, value = '') =>
  toRoom(world, 'live-chat', String(room.room_id), {
    type: 'signal',
    from: { user: String(room.uid), nickname: '', badge: '', colour: '' },
    name,
    value,
  })
