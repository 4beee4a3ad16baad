import { breaks } from '../breaks/state.ts'
import { refuse } from '../endpoints.ts'
import type { User } from '../users.ts'
import { slice, type World } from '../world.ts'
import { roundOf } from './chicken.ts'
import { FILM } from './films.ts'
import type { Recording, Room } from './records.ts'

const HOUR = 3_600_000

/** Breaks that are live from the start have nobody with a camera: the server shows a film there. */
const rooms = slice('rooms', (world): Record<number, Room> => {
  const shown = breaks(world)
    .filter(({ isLive }) => isLive)
    .map(({ product_id, mer_id }) => newRoom(world, { product_id, mer_id, uid: 0, state: 'live', isStream: true }))
  return Object.fromEntries(shown.map((room) => [room.room_id, room]))
})

export const recordings = slice('recordings', (world): Recording[] => [
  ...breaks(world)
    .filter(({ status }) => status === 2 || status === 3)
    .map(({ product_id }, index) => ({
      product_id,
      schedule: 0,
      url: FILM,
      time: world.now() - (index + 2) * 5 * HOUR,
    })),
  ...[4011, 4012].map((schedule) => ({
    product_id: roundOf(world, schedule)!.box.product_id,
    schedule,
    url: FILM,
    time: world.now() - 30 * HOUR,
  })),
])

function newRoom(world: World, given: Pick<Room, 'product_id' | 'mer_id' | 'uid'> & Partial<Room>): Room {
  const now = world.now()
  const beginning = {
    state: 'ready',
    isStream: false,
    began: now,
    ended: 0,
    heard: now,
    notice: '',
    messages: [],
  } as const
  return { ...beginning, room_id: world.id('room'), ...given, messages: [] }
}

export function openRoom(world: World, given: Pick<Room, 'product_id' | 'mer_id' | 'uid'>): Room {
  const room = newRoom(world, given)
  rooms(world)[room.room_id] = room
  return room
}

/** The latest room of a product. */
export const roomFor = (world: World, product_id: number): Room | undefined =>
  Object.values(rooms(world)).findLast((room) => room.product_id === product_id)

export const isLive = (world: World, product_id: number) => roomFor(world, product_id)?.state === 'live'

export const findRoom = (world: World, id: unknown): Room | undefined => rooms(world)[Number(id)]

export function roomOf(world: World, id: unknown): Room {
  const room = findRoom(world, id)
  if (!room) throw refuse(400, '直播间不存在')
  return room
}

/** For what only the broadcaster may do. */
export function ownRoom(world: World, { uid }: User, id: unknown): Room {
  const room = roomOf(world, id)
  if (room.uid !== uid) throw refuse(400, '只有主播可以操作')
  return room
}
