/*
 * Runs the chat of a live: lets in users whose room is found, passes their texts to the others and
 * tells everybody how many are there. A text has to get past `maySpeak`, is noted in `said` and
 * then sent on; `takeSaid` can later confirm that this user said it in that room. The speaker
 * himself hears "sent" or "refused", with the `id` of his message.
 */
import { type Member, membersOf, rooms, toAll, toOthers } from '../core/sockets.ts'
import type { User } from '../core/users.ts'
import { speakForOwner } from './life.ts'
import type { Room } from './records.ts'
import { roomOfMember } from './state.ts'

/** What the people of a live say to one another. */

const asOthersSee = ({ uid, nickname, level_image, level_bubble }: User) => ({
  user: String(uid),
  nickname,
  badge: level_image,
  colour: level_bubble,
})
const LONGEST_TEXT = 200
/** The app itself waits longer: who speaks sooner has gone round it, and would flood the others' screens. */
const PAUSE = 1000
const spoke = new WeakMap<User, number>()
/**
 * Only an accepted text starts the pause: after one at 5000 ms, 5900 is refused and 6000 passes,
 * whatever was tried in between.
 */
function maySpeak(user: User): boolean {
  const isEarly = performance.now() < (spoke.get(user) ?? Number.NEGATIVE_INFINITY) + PAUSE
  if (!isEarly) spoke.set(user, performance.now())
  return !isEarly
}

/** What somebody said last, until it is kept. */
const said = new WeakMap<User, { room?: Room; text: string }>()
export function takeSaid(user: User, room: Room, text: unknown): boolean {
  const last = said.get(user)
  // `delete` answers true here, so the same words can be taken once. They have to match the text
  // as it was cut to `LONGEST_TEXT`.
  return last?.room === room && last.text === text && said.delete(user)
}

/** Who has come once is not greeted again after a lost network. */
const greeted = new Set<string>()
function isNew({ world, room, user }: Member): boolean {
  const name = `${world.name} ${room} ${user!.uid}`
  return !greeted.has(name) && Boolean(greeted.add(name))
}

function membersChanged(member: Member, came?: User) {
  // Counts users, not connections: somebody with two tabs open is one member.
  const count = new Set(membersOf(member.world, member.kind, member.room).map(({ user }) => user!.uid)).size
  toAll(member, { type: 'members', came: came && asOthersSee(came), count })
  const live = roomOfMember(member)
  if (live?.uid === 0) speakForOwner(member.world, live, 'group_member_count', String(count))
}

rooms('live-chat', {
  enter: (member) => Boolean(member.user && roomOfMember(member)),
  entered(member) {
    member.send({ type: 'joined' })
    membersChanged(member, isNew(member) ? member.user : undefined)
  },
  message(member, { type, id, text, name, value }) {
    const user = member.user!
    const from = asOthersSee(user)
    // `maySpeak` is asked last because it starts the pause, which a blank text must not use up.
    if (type === 'text' && typeof text === 'string' && text.trim() && maySpeak(user)) {
      const short = text.slice(0, LONGEST_TEXT)
      said.set(user, { room: roomOfMember(member), text: short })
      toOthers(member, { type, from, text: short })
    } else if (type === 'signal' && roomOfMember(member)?.uid === user.uid) {
      // Signals pass only from the user whose live it is.
      toOthers(member, { type, from, name: String(name), value: String(value) })
    } else return member.send({ type: 'refused', id })
    member.send({ type: 'sent', id, from })
  },
  left: (member) => membersChanged(member),
})
