import { STATUS } from '../breaks/records.ts'
import { unfinishedLives } from '../content.ts'
import { type User, users } from '../users.ts'
import type { World } from '../world.ts'
import { FILM } from './films.ts'
import { openHall, seats, tell, tellAll } from './halls.ts'
import { findProduct, isChicken } from './products.ts'
import type { Room } from './records.ts'
import { findRoom, recordings } from './state.ts'

/** How a live goes on, and how it ends: by its broadcaster, or when nothing has been heard of him for a minute. */

const SILENCE = 60_000
const VIEWERS_PATIENCE = 5000

export function stopRecording(world: World, room: Room): void {
  if (!room.recording) return
  const { product_id } = room
  recordings(world).unshift({ product_id, schedule: room.recording.schedule, url: FILM, time: world.now() })
  room.recording = undefined
}

export function endLive(world: World, room: Room): void {
  if (room.state === 'ended') return
  stopRecording(world, room)
  Object.assign(room, { state: 'ended', ended: world.now() })
  delete unfinishedLives(world)[room.uid]
  const product = findProduct(world, room.product_id)
  if (product && !isChicken(product)) {
    product.isLive = false
    const isRecorded = recordings(world).some(({ product_id }) => product_id === room.product_id)
    if (isRecorded && product.status === STATUS.awaitingOpening) product.status = STATUS.awaitingReport
  }
  tellAll('video', world, String(room.room_id), { type: 'left', user: String(room.uid) })
}

const silences = new Map<string, ReturnType<typeof setTimeout>>()

/** At each sign of life of the broadcaster. Viewers of a stream have nobody but the server to tell them that it is over. */
export function keepAlive(world: World, room: Room): void {
  const name = `${world.name} ${room.room_id}`
  clearTimeout(silences.get(name))
  const silence = setTimeout(() => {
    silences.delete(name)
    if (room.state === 'live' && room.isStream) speakForOwner(world, room, 'end_live')
    endLive(world, room)
  }, SILENCE)
  silence.unref()
  silences.set(name, silence)
}

/** His "我的" tab offers him to go on. */
function remind(world: World, { uid, product_id, mer_id, state }: Room) {
  if (state === 'live') unfinishedLives(world)[uid] = { until: world.now() + SILENCE, product_id, mer_id }
}

const member = ({ uid, nickname, level_image, level_bubble }: User) => ({
  user: String(uid),
  nickname,
  badge: level_image,
  colour: level_bubble,
})

export const speakForOwner = (world: World, room: Room, name: string, value = '') =>
  tellAll('chat', world, String(room.room_id), {
    type: 'signal',
    from: { user: String(room.uid), nickname: '', badge: '', colour: '' },
    name,
    value,
  })

const isOwner = (world: World, room: string, uid: number) => findRoom(world, room)?.uid === uid

// Only the broadcaster is looked for by name; others may watch in several places.
openHall('video', {
  isAlone: isOwner,
  patience: (world, id, uid) => {
    const room = findRoom(world, id)
    if (room?.uid !== uid) return VIEWERS_PATIENCE
    remind(world, room)
    return SILENCE
  },
  came(world, room, seat) {
    if (isOwner(world, room, Number(seat))) delete unfinishedLives(world)[Number(seat)]
    tell('video', world, room, seat, { type: 'entered' })
    tellAll('video', world, room, { type: 'came', user: seat }, seat)
  },
  said(world, room, seat, { type, to, signal }) {
    if (type === 'signal') tell('video', world, room, String(to), { type: 'signal', from: seat, signal })
  },
  left(world, room, seat, uid) {
    tellAll('video', world, room, { type: 'left', user: seat })
    const live = findRoom(world, room)
    if (live?.uid === uid) remind(world, live)
  },
})

const people = (world: World, room: string) => new Set([...seats('chat', world, room).values()].map(({ uid }) => uid))
const LONGEST_TEXT = 200

function membersChanged(world: World, room: string, came?: ReturnType<typeof member>) {
  const count = people(world, room).size
  tellAll('chat', world, room, { type: 'members', came, count })
  const live = findRoom(world, room)
  if (live?.uid === 0) speakForOwner(world, live, 'group_member_count', String(count))
}

openHall('chat', {
  patience: () => VIEWERS_PATIENCE,
  came(world, room, seat) {
    const { uid } = seats('chat', world, room).get(seat)!
    const isNew = [...seats('chat', world, room)].every(([name, other]) => name === seat || other.uid !== uid)
    tell('chat', world, room, seat, { type: 'joined' })
    membersChanged(world, room, isNew ? member(users(world)[uid]!) : undefined)
  },
  said(world, room, seat, { type, id, text, name, value }) {
    const from = member(users(world)[seats('chat', world, room).get(seat)!.uid]!)
    const isText = type === 'text' && typeof text === 'string' && text.trim() !== ''
    if (isText) tellAll('chat', world, room, { type, from, text: text.slice(0, LONGEST_TEXT) }, seat)
    else if (type === 'signal')
      tellAll('chat', world, room, { type, from, name: String(name), value: String(value) }, seat)
    else return tell('chat', world, room, seat, { type: 'refused', id })
    tell('chat', world, room, seat, { type: 'sent', id, from })
  },
  left: (world, room) => membersChanged(world, room),
})
