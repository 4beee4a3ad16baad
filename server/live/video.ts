import { type Member, membersOf, rooms, toOthers } from '../core/sockets.ts'
import { unfinishedLives } from '../operator/content.ts'
import { farewell, remind } from './life.ts'
import type { Room } from './records.ts'
import { roomOfMember } from './state.ts'

/** Introduces the phones of a live to one another: the picture goes from the broadcaster's to each of the others. */

/** Of all phones of his account only the one that shows something: on another he watches, as everybody does. */
const isBroadcaster = (member: Member) => member.hello.shows === true && roomOfMember(member)?.uid === member.user!.uid

const broadcasters = ({ world, kind, room }: Member) => membersOf(world, kind, room).filter(isBroadcaster)

/** In the order in which they came: who takes another phone goes on there, and the first can't take it back by itself. */
const cameras = new WeakMap<Room, unknown[]>()
function newestCamera(live: Room, { hello: { camera } }: Member): unknown {
  const known = cameras.get(live) ?? []
  if (known.includes(camera)) return known.at(-1)
  cameras.set(live, [...known, camera])
  return camera
}

/**
 * A broadcaster's phone holds one line for each name. So nobody gets more than a few, however often he comes: with one
 * phone too many, he loses the picture on another.
 */
const MOST_PHONES = 3
const phones = new WeakMap<Member, number>()
function phoneOf(member: Member): number {
  const taken = membersOf(member.world, member.kind, member.room)
    .filter(({ user }) => user === member.user)
    .map((other) => phones.get(other))
  const free = Array.from({ length: MOST_PHONES }, (_, phone) => phone).find((phone) => !taken.includes(phone))
  return free ?? member.id % MOST_PHONES
}

/** The broadcaster is looked for by his number. */
const nameOf = (member: Member) =>
  isBroadcaster(member) ? String(member.user!.uid) : `${member.user!.uid}-${phones.get(member)}`

rooms('live-video', {
  enter: (member) => Boolean(member.user && roomOfMember(member)),
  entered(member) {
    phones.set(member, phoneOf(member))
    const live = roomOfMember(member)!
    member.send({ type: 'entered' })
    // He was out of reach when it ended.
    if (live.state === 'ended') return member.send(farewell(member.world, live))
    if (!isBroadcaster(member)) return
    const camera = newestCamera(live, member)
    if (member.hello.camera !== camera) return member.send({ type: 'moved' })
    delete unfinishedLives(member.world)[live.uid]
    for (const other of broadcasters(member)) if (other.hello.camera !== camera) other.send({ type: 'moved' })
    toOthers(member, { type: 'came', user: nameOf(member) })
  },
  message(member, { type, to, signal }) {
    if (type === 'leave') return toOthers(member, { type: 'left', user: nameOf(member) })
    const others = membersOf(member.world, member.kind, member.room)
    // Viewers have nothing to tell each other.
    const other = others.findLast((one) => nameOf(one) === to && isBroadcaster(one) !== isBroadcaster(member))
    other?.send({ type: 'signal', from: nameOf(member), signal })
  },
  left(member) {
    if (isBroadcaster(member) && !broadcasters(member).length) remind(member.world, roomOfMember(member)!)
  },
})
