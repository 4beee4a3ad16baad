import { breaks } from '../breaks/state.ts'
import { refuse } from '../core/endpoints.ts'
import type { Member } from '../core/sockets.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import type { Room } from './records.ts'

/** Breaks that are live from the start have nobody with a camera: the server shows a film there. */
const rooms = slice('rooms', (world): Record<number, Room> => {
  const shown = breaks(world)
    .filter(({ isLive }) => isLive)
    .map(({ product_id, mer_id }) => newRoom(world, { product_id, mer_id, uid: 0, state: 'live', isStream: true }))
  return Object.fromEntries(shown.map((room) => [room.room_id, room]))
})
export const allRooms = (world: World) => Object.values(rooms(world))

type Beginning = Pick<Room, 'product_id' | 'mer_id' | 'uid'> & Partial<Room>
function newRoom(world: World, given: Beginning): Room {
  const now = world.now()
  const times = { began: now, ended: 0, heard: now }
  return { room_id: world.id('room'), state: 'ready', isStream: false, notice: '', messages: [], ...times, ...given }
}

export function openRoom(world: World, given: Beginning): Room {
  const room = newRoom(world, given)
  rooms(world)[room.room_id] = room
  return room
}

export const roomsFor = (world: World, product_id: number) =>
  allRooms(world).filter((room) => room.product_id === product_id)
/** Where a product is on air, else its latest room: a colleague may have opened that one in vain. */
export const roomFor = (world: World, product_id: number): Room | undefined =>
  roomsFor(world, product_id).findLast(({ state }) => state === 'live') ?? roomsFor(world, product_id).at(-1)

export const isLive = (world: World, product_id: number) => roomFor(world, product_id)?.state === 'live'

export const findRoom = (world: World, id: unknown): Room | undefined => rooms(world)[Number(id)]

/** Where somebody talks or watches. */
export const roomOfMember = ({ world, room }: Member) => findRoom(world, room)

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

/** To go on air and record. */
export function openRoomOf(world: World, user: User, id: unknown): Room {
  const room = ownRoom(world, user, id)
  if (room.state === 'ended') throw refuse(400, '直播已结束')
  return room
}
