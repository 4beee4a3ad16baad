import type { IncomingMessage, Server } from 'node:http'
import { type WebSocket, WebSocketServer } from 'ws'
import { worldOfCookie } from './site.ts'
import type { World } from './world.ts'

type Room = (socket: WebSocket, context: { world: World; query: URLSearchParams }) => void
const rooms = new Map<string, Room>()

/** Answers web sockets at `/ws/<name>`. */
export const onSocket = (name: string, room: Room) => void rooms.set(name, room)

/** Browsers let any site open a socket to any other, cookies included: only the app's own pages may. */
const isOwnPage = ({ headers }: IncomingMessage) =>
  !headers.origin || (URL.canParse(headers.origin) && new URL(headers.origin).host === headers.host)

export function listenForSockets(server: Server) {
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request, connection, head) => {
    if (!request.url?.startsWith('/ws/')) return // the development server has sockets of its own
    const url = new URL(request.url, 'http://localhost')
    const room = rooms.get(url.pathname.slice('/ws/'.length))
    if (!room || !isOwnPage(request)) {
      connection.end(`HTTP/1.1 ${room ? '403 Forbidden' : '404 Not Found'}\r\nConnection: close\r\n\r\n`)
      return
    }
    sockets.handleUpgrade(request, connection, head, (socket) => {
      socket.on('error', () => socket.terminate())
      room(socket, { world: worldOfCookie(request.headers.cookie), query: url.searchParams })
    })
  })
}
