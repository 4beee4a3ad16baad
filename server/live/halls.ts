/*
 * Seats the connections of a live in halls, one for each kind, world and room, and leaves what
 * happens there to the `Host` given to `openHall`. `passFor` hands out a pass beforehand; a socket
 * has to bring it as `signature` in its first message, and `sit` takes the uid from it. Later
 * messages go to `host.said`. A seat outlasts its socket for `patience` ms, so that its user can
 * come back to it.
 */
import { randomBytes } from 'node:crypto'
import type { WebSocket } from 'ws'
import { onSocket } from '../sockets.ts'
import { type User, users } from '../users.ts'
import { slice, type World } from '../world.ts'

/**
 * Where the people of a live meet: one hall for their chat, one in which browsers find one another for the video. Who
 * speaks is known from the pass that the server gave him, never from what he says.
 */
type Kind = 'chat' | 'video'
interface Seat {
  uid: number
  socket?: WebSocket
  going?: ReturnType<typeof setTimeout>
}
type Message = Record<string, unknown>
interface Host {
  came: (world: World, room: string, seat: string) => void
  said: (world: World, room: string, seat: string, message: Message) => void
  left: (world: World, room: string, seat: string, uid: number) => void
  /** How long a seat waits for somebody whose network is gone, in ms. */
  patience: (world: World, room: string, uid: number) => number
  /** Where there can be only one of a user, his seat is called after him. */
  isAlone?: (world: World, room: string, uid: number) => boolean
}

const NOT_WELCOME = 4403
const REPLACED = 4409

const passes = slice('livePasses', (): Record<string, { uid: number; room: string }> => ({}))

export function passFor(world: World, { uid }: User, room: string): string {
  // Asking again gives the same pass, so a user has one for each room.
  const known = Object.entries(passes(world)).find(([, pass]) => pass.uid === uid && pass.room === room)
  if (known) return known[0]
  const pass = randomBytes(24).toString('base64url')
  passes(world)[pass] = { uid, room }
  return pass
}

const halls = new Map<string, Map<string, Seat>>()
const key = (kind: Kind, world: World, room: string) => `${kind} ${world.name} ${room}`
/**
 * The empty map for an unknown hall isn't kept, and a seat put into it would be lost; `sit`
 * therefore stores its own.
 */
export const seats = (kind: Kind, world: World, room: string) =>
  halls.get(key(kind, world, room)) ?? new Map<string, Seat>()

export const tell = (kind: Kind, world: World, room: string, seat: string, message: Message) =>
  seats(kind, world, room).get(seat)?.socket?.send(JSON.stringify(message))

export function tellAll(kind: Kind, world: World, room: string, message: Message, except?: string): void {
  const text = JSON.stringify(message)
  for (const [name, { socket }] of seats(kind, world, room)) if (name !== except) socket?.send(text)
}

function read(raw: unknown): Message {
  try {
    const message = JSON.parse(String(raw))
    return typeof message === 'object' && message ? message : {}
  } catch {
    return {}
  }
}

export function openHall(kind: Kind, host: Host): void {
  onSocket(kind, (socket, { world }) => {
    let room = ''
    let name = ''
    // Compares sockets, not just names: once another socket has taken the seat, this one can
    // neither speak from it nor empty it.
    const mine = () => {
      const seat = seats(kind, world, room).get(name)
      return seat?.socket === socket ? seat : undefined
    }

    function leave() {
      const seat = mine()
      if (!seat) return
      // The seat goes before the host hears of it, so he finds the hall without it.
      dropSeat(world, kind, room, name)
      host.left(world, room, name, seat.uid)
    }

    function sit({ group, signature, place }: Message) {
      const pass = Object.hasOwn(passes(world), String(signature)) ? passes(world)[String(signature)] : undefined
      if (!pass || pass.room !== String(group) || !users(world)[pass.uid]) return socket.close(NOT_WELCOME)
      const { uid } = pass
      room = pass.room
      // User 12 at place "a" sits as "12-a" and may sit at other places too. Where he must be
      // alone he is "12", and his second socket replaces the first.
      name = host.isAlone?.(world, room, uid) ? String(uid) : `${uid}-${String(place).slice(0, 40)}`
      const hall = halls.get(key(kind, world, room)) ?? new Map<string, Seat>()
      halls.set(key(kind, world, room), hall)
      const before = hall.get(name)
      clearTimeout(before?.going)
      // The new seat is in before the old socket is closed, so the close event of the old one
      // finds no seat to give up.
      hall.set(name, { uid, socket })
      before?.socket?.close(REPLACED)
      host.came(world, room, name)
    }

    socket.on('message', (raw) => {
      const message = read(raw)
      // `name` stays set after leaving, so a socket can sit down only once; what it sends
      // afterwards is dropped.
      if (!name) sit(message)
      else if (message.type === 'leave') leave()
      else if (mine()) host.said(world, room, name, message)
    })
    socket.on('close', () => {
      const seat = mine()
      if (seat) seat.going = setTimeout(leave, host.patience(world, room, seat.uid))
    })
  })
}

function dropSeat(world: World, kind: Kind, room: string, name: string) {
  const hall = seats(kind, world, room)
  hall.delete(name)
  if (!hall.size) halls.delete(key(kind, world, room))
}
