/*
 * Serves two socket rooms for each live, 'live-video' and 'live-chat', which share the admission
 * check and the lookup of the live by world and room id. The video room passes signals between
 * members, who are addressed by a name computed from each member. The chat room checks a message,
 * hands it to the others and then answers the sender. Each arrival and departure there also sends
 * everybody a new count.
 */
import { type Member, membersOf, rooms, toAll, toOthers } from '../core/sockets.ts'
import type { User } from '../core/users.ts'
import { unfinishedLives } from '../operator/content.ts'
import { remind, speakForOwner } from './life.ts'
import { findRoom } from './state.ts'

/** Where the people of a live meet: one room for their chat, one in which browsers find one another for the video. */

const liveOf = ({ world, room }: Member) => findRoom(world, room)
/**
 * A live that can't be found gives undefined here, so nobody owns it. The `!` on `user` relies on
 * `enter`, which turns away members without one.
 */
const isOwner = (member: Member) => liveOf(member)?.uid === member.user!.uid
const enter = (member: Member) => Boolean(member.user && liveOf(member))

/** The broadcaster is looked for by his number; others may watch in several places at once. */
const nameOf = (member: Member) => (isOwner(member) ? String(member.user!.uid) : `${member.user!.uid}-${member.id}`)

rooms('live-video', {
  enter,
  entered(member) {
    if (isOwner(member)) delete unfinishedLives(member.world)[member.user!.uid]
    member.send({ type: 'entered' })
    toOthers(member, { type: 'came', user: nameOf(member) })
  },
  message(member, { type, to, signal }) {
    if (type === 'leave') return toOthers(member, { type: 'left', user: nameOf(member) })
    const others = membersOf(member.world, member.kind, member.room)
    // All connections of the broadcaster share one name, so the last match is taken. A signal for
    // a name nobody holds is dropped silently.
    others.findLast((other) => nameOf(other) === to)?.send({ type: 'signal', from: nameOf(member), signal })
  },
  left(member) {
    if (isOwner(member)) remind(member.world, liveOf(member)!)
  },
})

const asOthersSee = ({ uid, nickname, level_image, level_bubble }: User) => ({
  user: String(uid),
  nickname,
  badge: level_image,
  colour: level_bubble,
})
const LONGEST_TEXT = 200

/** Who has come once is not greeted again after a lost network. */
const greeted = new Set<string>()
/**
 * Asking also marks: `add` returns the set, so the first call for a user in a room gives true and
 * the next one false. Call it once for each arrival.
 */
function isNew({ world, room, user }: Member): boolean {
  const name = `${world.name} ${room} ${user!.uid}`
  return !greeted.has(name) && Boolean(greeted.add(name))
}

/**
 * Counts people, not connections: somebody with two phones open has one uid in the set and counts
 * once.
 */
function membersChanged(member: Member, came?: User) {
  const count = new Set(membersOf(member.world, member.kind, member.room).map(({ user }) => user!.uid)).size
  toAll(member, { type: 'members', came: came && asOthersSee(came), count })
  const live = liveOf(member)
  if (live?.uid === 0) speakForOwner(member.world, live, 'group_member_count', String(count))
}

rooms('live-chat', {
  enter,
  entered(member) {
    member.send({ type: 'joined' })
    membersChanged(member, isNew(member) ? member.user : undefined)
  },
  message(member, { type, id, text, name, value }) {
    const from = asOthersSee(member.user!)
    // Blank text is refused, but what passes goes out untrimmed, cut to `LONGEST_TEXT`. The
    // refusal returns early, so no 'sent' follows it.
    if (type === 'text' && typeof text === 'string' && text.trim()) {
      toOthers(member, { type, from, text: text.slice(0, LONGEST_TEXT) })
    } else if (type === 'signal') toOthers(member, { type, from, name: String(name), value: String(value) })
    else return member.send({ type: 'refused', id })
    member.send({ type: 'sent', id, from })
  },
  left: (member) => membersChanged(member),
})
