/*
 * Moves chicken tickets from one user to another and lists what was given and received. Sending
 * makes a gift that holds just the ticket's id and leaves the ticket with its owner; the ticket
 * changes hands when somebody takes the gift. Since it may have been joined or given elsewhere in
 * between, its state is checked on sending and again on taking.
 */
import { GROUP_STATUS, KEY_GIFT } from '../../src/api/codes.ts'
import { sendSecretGift } from '../../src/api/records.ts'
import { giftSecretRecord } from '../../src/api/warehouse.ts'
import { moment } from '../core/clock.ts'
import { answer, notMine, refuse, said } from '../core/endpoints.ts'
import { type Gift, giftable, giftState, gifts, makeGift } from '../core/gifts.ts'
import { paged } from '../core/lists.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import type { Group, Ticket } from './records.ts'
import { findRound, personOf } from './state.ts'

/** Chicken tickets change hands until they take part in the final draw. */

interface TicketGift {
  id: number
  /**
   * Missing until the gift is taken; then the time of taking, which the records show.
   */
  taken?: number
}

/** A draw's number begins with that of its round. */
function ticketWith(world: World, id: unknown) {
  // Dropping the last two digits leads to the round: ticket 120307 belongs to round 1203. An id
  // that is no number becomes NaN, which equals no ticket's id.
  const place = findRound(world, Math.floor(Number(id) / 100))
  const ticket = place?.group.tickets.find((one) => one.id === Number(id))
  return ticket && { ...place!, ticket }
}

export const canBeGiven = ({ status }: Group, { joined }: Ticket) =>
  !joined && (status === GROUP_STATUS.selling || status === GROUP_STATUS.joining)

/**
 * The giver must still own the ticket. If two gifts offer the same ticket, taking one changes its
 * `uid`, and the other then fails here.
 */
const canBeTaken = ({ group, ticket }: NonNullable<ReturnType<typeof ticketWith>>, from: number) =>
  ticket.uid === from && canBeGiven(group, ticket)

answer(sendSecretGift, ({ world, user }, product_id, { opt_type, secret_id }) => {
  if (Number(opt_type) !== KEY_GIFT.tickets) throw notMine('吃鸡票不存在')
  // Exactly one ticket goes into a gift: anything but an array leaves `id` undefined, and further
  // ids in `others` lead to a refusal below.
  const [id, ...others] = Array.isArray(secret_id) ? secret_id : []
  const found = ticketWith(world, id)
  if (!found || others.length || found.box.product_id !== Number(product_id)) throw refuse(400, '吃鸡票不存在')
  if (found.ticket.uid !== user.uid) throw refuse(400, '吃鸡票已送出')
  if (!canBeGiven(found.group, found.ticket)) throw refuse(400, '吃鸡票已参与吃鸡，无法赠送')
  return said(makeGift<TicketGift>(world, 'ticket', user.uid, { id: found.ticket.id }))
})

// Both refusals come before the first change, so a failed taking leaves ticket and gift as they
// were. The giver is noted in `givers` before the owner is replaced, which lets `keysIn` still
// show the ticket to whoever gave it away. The new `time` makes the ticket count from its receipt
// for the taker.
giftable<TicketGift>('ticket', (world, { from, thing }, taker) => {
  const found = thing && ticketWith(world, thing.id)
  if (!found || !canBeTaken(found, from)) throw refuse(400, '赠送已失效')
  const { ticket, round } = found
  ticket.givers.push(from)
  Object.assign(ticket, personOf(taker), { time: world.now() })
  thing.taken = world.now()
  return { gift_info: { group_schedule_id: round.group_schedule_id } }
})

const person = (world: World, uid: number) => {
  const { nickname = '', user_random_id = '' } = users(world)[uid] ?? {}
  return { nickname, user_random_id }
}

/** The app asks for a gift each time that its question opens: of those that nobody took, only the last counts. */
const isLatest = ({ to, thing }: Gift<TicketGift>, at: number, all: Gift<TicketGift>[]) =>
  to > 0 || !all.slice(at + 1).some((later) => later.thing.id === thing.id)

answer(giftSecretRecord, ({ world, user }, query) => {
  if (Number(query.opt_type) !== KEY_GIFT.tickets) throw notMine('暂无记录')
  const isGiven = Number(query.type) === 1
  // `isLatest` compares positions within the list that the first filter leaves, and takes later
  // entries for newer ones, so `reverse` has to follow it. Of two untaken gifts and then a taken
  // one of the same ticket, just the taken one stays.
  const all = (Object.values(gifts(world)) as Gift<TicketGift>[])
    .filter(({ kind, thing, from, to }) => kind === 'ticket' && thing && (isGiven ? from : to) === user.uid)
    .filter(isLatest)
    .reverse()
  const list = paged(all, query).map((gift) => {
    const found = ticketWith(world, gift.thing.id)!
    const { box, round } = found
    const { taken } = gift.thing
    return {
      image: box.image,
      store_name: box.name,
      num: 1,
      status: giftState(world, gift, canBeTaken(found, gift.from)),
      group_schedule_id: round.group_schedule_id,
      receive_time: taken ? moment(taken) : '',
      receive_user: gift.to ? person(world, gift.to) : undefined,
      from_user: person(world, gift.from),
    }
  })
  return { list, count: all.length }
})
