import { openSocket } from './socket'

/** Somebody in a group, as the server knows him: nobody can speak for another. */
export interface Member {
  user: string
  nickname: string
  /** Address of a badge; may be empty. */
  badge: string
  colour: string
}

export interface GroupChatEvents {
  joined?: () => void
  text: (from: Member, text: string) => void
  /** What programs tell each other. */
  signal: (from: Member, name: string, value: string) => void
  /** Somebody came or went; `count` is how many are there now. */
  members: (change: { came?: Member; count: number }) => void
}

interface Place {
  /** Where the sockets are, such as "wss://host". */
  server: string
  group: string
  /** Of the login: it tells the server who speaks. */
  token: string
}

type Heard =
  | { type: 'joined' }
  | { type: 'sent'; id: string; from: Member }
  | { type: 'refused'; id: string }
  | { type: 'text'; from: Member; text: string }
  | { type: 'signal'; from: Member; name: string; value: string }
  | { type: 'members'; came?: Member; count: number | string }

const LONGEST_WAIT = 5000

/** Text messages and signals among all who are in a group. It finds its way back after a lost network. */
export function joinGroupChat({ server, group, token }: Place, events: GroupChatEvents) {
  const waiting = new Map<string, { done: (me: Member) => void; fail: (error: Error) => void }>()
  let lastId = 0

  const socket = openSocket<Heard>(`${server}/ws/live-chat/${group}`, {
    hello: () => ({ token }),
    heard(message) {
      if (message.type === 'joined') events.joined?.()
      else if (message.type === 'text') events.text(message.from, message.text)
      else if (message.type === 'signal') events.signal(message.from, message.name, message.value)
      else if (message.type === 'members') events.members({ ...message, count: Number(message.count) })
      else if (message.type === 'sent') waiting.get(message.id)?.done(message.from)
      else waiting.get(message.id)?.fail(new Error('The server refused a message'))
    },
  })

  /** Resolves when the server has passed the message on, with the sender as the others see him. */
  function say(message: object): Promise<Member> {
    const id = String(++lastId)
    const answered = new Promise<Member>((done, fail) => {
      waiting.set(id, { done, fail })
      setTimeout(() => fail(new Error('No answer')), LONGEST_WAIT)
    })
    if (!socket.send({ ...message, id })) waiting.get(id)!.fail(new Error('No connection'))
    return answered.finally(() => waiting.delete(id))
  }

  return {
    sendText: (text: string) => say({ type: 'text', text }),
    sendSignal: (name: string, value = '') => say({ type: 'signal', name, value }),
    /** What has been said still goes out. */
    leave: socket.close,
  }
}
export type GroupChat = ReturnType<typeof joinGroupChat>
