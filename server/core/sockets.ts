import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { worldOfCookie } from './site.ts'
import { asTexts } from './texts.ts'
import { type User, userOfToken } from './users.ts'
import type { World } from './world.ts'

/**
 * Web sockets at `/ws/KIND/ROOM`. The first frame says who comes, `{ "token": "…" }` (empty for a guest), and whatever a
 * member does is known to be theirs: a sender is never read from a message. An area opens its rooms:
 *
 *     rooms('service', {
 *       enter: ({ world, user, room }) => isParty(world, user, room), // false: the door stays shut
 *       message: (member, { text }) => toAll(member, { uid: member.user!.uid, text }),
 *     })
 *
 * `toRoom(world, 'service', room, message)` speaks from outside, say from an endpoint.
 */
export interface Member {
  id: number
  world: World
  kind: string
  room: string
  user?: User
  /** The first frame: what else somebody says of himself. */
  hello: Message
  send(message: object): void
}
export type Message = Record<string, unknown>

interface Rules {
  enter?(member: Member): boolean
  entered?(member: Member): void
  message(member: Member, message: Message): void
  left?(member: Member): void
}
const kinds = new Map<string, Rules>()
export const rooms = (kind: string, rules: Rules) => void kinds.set(kind, rules)

const members = new Set<Member>()
export const membersOf = (world: World, kind: string, room: string) =>
  [...members].filter((one) => one.world.name === world.name && one.kind === kind && one.room === room)

export function toRoom(world: World, kind: string, room: string, message: object, except?: Member): void {
  for (const member of membersOf(world, kind, room)) if (member !== except) member.send(message)
}
export const toAll = ({ world, kind, room }: Member, message: object) => toRoom(world, kind, room, message)
export const toOthers = (member: Member, message: object) =>
  toRoom(member.world, member.kind, member.room, message, member)

const REFUSED = 4401
const PATIENCE = 10_000
const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })
let lastId = 0

/** Browsers let any site open a socket to any other, cookies included: only the app's own pages may. */
const isOwnPage = ({ headers }: IncomingMessage) =>
  !headers.origin || (URL.canParse(headers.origin) && new URL(headers.origin).host === headers.host)

export function upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): void {
  const [, , kind = '', room = ''] = new URL(request.url ?? '', 'http://localhost').pathname.split('/')
  const rules = kinds.get(kind)
  if (!rules || !room || !isOwnPage(request)) {
    connection.end(`HTTP/1.1 ${rules && room ? '403 Forbidden' : '404 Not Found'}\r\nConnection: close\r\n\r\n`)
    return
  }
  sockets.handleUpgrade(request, connection, head, (socket) => {
    socket.on('error', () => socket.terminate())
    const patience = setTimeout(() => socket.close(REFUSED), PATIENCE)
    socket.once('message', (frame) => {
      clearTimeout(patience)
      welcome(socket, rules, { kind, room, world: worldOfCookie(request.headers.cookie) }, read(frame) ?? {})
    })
    socket.once('close', () => clearTimeout(patience))
  })
}

function read(frame: unknown): Message | undefined {
  try {
    const message = JSON.parse(String(frame))
    return typeof message === 'object' && message !== null ? message : undefined
  } catch {
    return undefined
  }
}

function welcome(socket: WebSocket, rules: Rules, place: Pick<Member, 'kind' | 'room' | 'world'>, hello: Message) {
  const { world } = place
  const user = userOfToken(world, String(hello.token ?? ''))
  const send = (message: object) => socket.send(JSON.stringify(world.writesTexts ? asTexts(message) : message))
  const member: Member = { id: ++lastId, ...place, user, hello, send }
  if ((hello.token && !user) || rules.enter?.(member) === false) return socket.close(REFUSED)
  members.add(member)
  socket.on('message', (frame) => {
    const message = read(frame)
    if (message) rules.message(member, message)
  })
  socket.on('close', () => {
    members.delete(member)
    rules.left?.(member)
  })
  rules.entered?.(member)
}

/** The server is replaced by a newer one: whoever was here connects to that. */
export const closeSockets = () => {
  for (const socket of sockets.clients) socket.close(1012)
}
