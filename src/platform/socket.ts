import { onNetworkChange } from './network'

export interface Socket {
  /** False: nobody listens, and what was said is lost. */
  send: (message: object) => boolean
  close: () => void
}

interface Options<T> {
  /** Said first at each connection: who is here, and why. */
  hello: () => object
  heard: (message: T) => void
  /** The server doesn't want to hear from us; nobody calls again. */
  refused?: () => void
}

/** Codes from 4000 on are the server's own, and final. */
const REFUSED = 4000
const [FIRST_PAUSE, LONGEST_PAUSE] = [500, 8000]

/** A socket that speaks JSON. It calls again after a lost network, until it is closed. */
export function openSocket<T>(address: string, { hello, heard, refused }: Options<T>): Socket {
  let socket: WebSocket | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let pause = FIRST_PAUSE
  let isOver = false

  const send = (message: object) => {
    if (socket?.readyState !== WebSocket.OPEN) return false
    socket.send(JSON.stringify(message))
    return true
  }

  function connect() {
    hangUp()
    const mine = new WebSocket(address)
    socket = mine
    mine.onopen = () => {
      pause = FIRST_PAUSE
      send(hello())
    }
    mine.onmessage = ({ data }) => mine === socket && heard(JSON.parse(data))
    mine.onclose = ({ code }) => {
      if (isOver || mine !== socket) return
      if (code >= REFUSED) return refused?.()
      timer = setTimeout(connect, pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE)
    }
  }

  function hangUp() {
    clearTimeout(timer)
    const last = socket
    socket = undefined
    if (last?.readyState === WebSocket.CONNECTING)
      last.onopen = () => last.close() // sooner the browser complains
    else last?.close()
  }

  /** A phone can take minutes to notice that a connection is dead. */
  const stopListening = onNetworkChange((network) => (network === 'none' ? hangUp() : connect()))
  connect()
  return {
    send,
    close() {
      isOver = true
      stopListening()
      hangUp()
    },
  }
}
