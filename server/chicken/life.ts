/*
 * Runs the life of a group from paid draws to the final. A paid order goes through `sell`, which
 * fills the round on sale, opens the next round or a new group, and draws the full round unless
 * the box is drawn live. Once the last round is drawn, ticket holders have a day to join, by
 * request or by the clock, and `goOn` then holds the final or leaves a live group waiting. The
 * state is in the statuses, draws and tickets of the group, changed in place.
 */
import { DRAW_TYPE, GROUP_STATUS, PRODUCT_TYPE, ROUND_STATUS } from '../../src/api/codes.ts'
import { pick } from '../breaks/seed.ts'
import { onTime } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { store } from '../core/holdings.ts'
import { earn } from '../core/money.ts'
import { users } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { tellOnce } from '../discovery/notices.ts'
import { inWarehouse } from '../draws/opening.ts'
import { freeDraws, sellDraws } from '../draws/sales.ts'
import { isLive } from '../live/state.ts'
import type { ChickenBox, Group, Person, Prize, Round } from './records.ts'
import {
  addDraws,
  boxOf,
  chickenBoxes,
  groups,
  handOut,
  hasWon,
  leftIn,
  newGroup,
  onSale,
  type Place,
  personOf,
  stranger,
  ticketOf,
  ticketsIn,
} from './state.ts'

/**
 * How a group goes on: a round is sold out and drawn, the next one begins, and after the last the holders of tickets meet
 * in the final draw.
 *
 *     POST /control/fillRound { product_id, leave? }   others buy what is left of the round on sale, but for so many draws
 */

const JOIN_TIME = 24 * 3_600_000
/** The others come to the final draw one after another. */
const ARRIVAL = 60_000
/**
 * Points for each draw bought: an order of 3 draws earns 15.
 */
const GIFT_SCORE = 5

/**
 * Describes the round on sale at the moment of the call, so an offer made before a sale may name a
 * round that has since sold out.
 */
const offerOf = (world: World, box: ChickenBox) => {
  const { product_id, product_type, mer_id, name, image, price, firstPrice, limit } = box
  const { group, round } = onSale(box)
  return {
    product_id,
    product_type,
    mer_id,
    name,
    image,
    price,
    firstPrice,
    limit,
    schedule_id: round.group_schedule_id,
    total: round.total,
    left: leftIn(round),
    isLive: isLive(world, product_id),
    run: round.number,
    group: group.number,
    buyers: round.draws,
  }
}

sellDraws(PRODUCT_TYPE.chickenBox, {
  offers: (world) => chickenBoxes(world).map((box) => offerOf(world, box)),
  paid(world, { uid, product_id, num }) {
    const user = users(world)[uid]!
    sell(world, boxOf(world, product_id)!, personOf(user), num)
    earn(world, user, 'points', GIFT_SCORE * num, '参与吃鸡福盒', PRODUCT_TYPE.chickenBox)
  },
})

/**
 * The next round is opened before this one is drawn, and when the group has none coming, a new
 * group takes its place. A live box therefore goes on selling while its full rounds still wait for
 * a result.
 */
function sell(world: World, box: ChickenBox, buyer: Person, num: number): void {
  const { group, round } = onSale(box)
  addDraws(round, buyer, num, world.now())
  if (leftIn(round)) return
  round.soldOut = world.now()
  const next = group.rounds.find(({ status }) => status === ROUND_STATUS.coming)
  if (next) next.status = ROUND_STATUS.onSale
  else newGroup(world, box)
  if (box.drawType === DRAW_TYPE.live) return
  const { prizes, tickets } = surplus(box, group)
  // The surplus is counted before this round has a result, so it includes the round's own two
  // winners and the sum is at least 2. With 6 prizes and 2 tickets still to give, a random number
  // below 0.25 makes this a ticket round; with no tickets left, none does.
  const isTicket = world.random() * (prizes + tickets) < tickets
  drawRound(
    world,
    { box, group },
    round,
    pick(world.random, group.teams),
    isTicket ? undefined : pick(world.random, box.prizes),
  )
}

/** What the rounds of a group have still to give, each of them two of a kind. */
export function surplus(box: ChickenBox, { rounds }: Group) {
  // With 10 rounds and 4 tickets, a group starts with 16 prizes. After 3 rounds, 2 of them with a
  // prize, `given` is 4, which leaves 12 prizes and 2 tickets: two for each of the 7 rounds to
  // come.
  const drawn = rounds.filter(({ result }) => result)
  const given = 2 * drawn.filter(({ result }) => result!.prize).length
  return {
    prizes: 2 * rounds.length - ticketsIn(box) - given,
    tickets: ticketsIn(box) - (2 * drawn.length - given),
  }
}

export function drawRound(world: World, { box, group }: Place, round: Round, team: string, prize?: Prize): void {
  // The result is set first, because the winners are sought by asking `hasWon` about this round. A
  // result without a prize means that the winners get tickets.
  round.result = { team, prize, time: world.now() }
  round.status = ROUND_STATUS.drawn
  const winners = round.draws.filter((draw) => hasWon(round, draw))
  if (!prize) group.tickets.push(...winners.map((draw) => ticketOf(draw, round, world.now())))
  else for (const { uid } of winners) keep(world, box, uid, prize)
  // Rounds need not be drawn in the order of their numbers, so the whole group is checked before
  // joining begins.
  if (group.rounds.some(({ status }) => status !== ROUND_STATUS.drawn)) return
  group.status = GROUP_STATUS.joining
  group.joinUntil = world.now() + JOIN_TIME
}

/**
 * Strangers have no `uid`, and nothing is stored for them.
 */
const keep = (world: World, box: ChickenBox, uid: number, prize: Prize) =>
  uid && store(world, uid, inWarehouse(world, box, { ...prize, level: '', total: 1, left: 1 }))

/**
 * One request joins all tickets of the user; a ticket that has joined before keeps its time.
 */
export function joinFinal(world: World, place: Place, uid: number): void {
  for (const ticket of place.group.tickets) if (ticket.uid === uid) ticket.joined ||= world.now()
  goOn(world, place)
}

/**
 * Callers make sure that the group is in the joining state. Without that, another call could hold
 * the final again and store its prizes twice.
 */
function goOn(world: World, { box, group }: Place): void {
  if (!group.tickets.every(({ joined }) => joined)) return
  if (box.drawType === DRAW_TYPE.live) group.status = GROUP_STATUS.waiting
  else drawFinal(world, { box, group })
}

export function drawFinal(world: World, { box, group }: Place): void {
  handOut(world, box, group)
  group.status = GROUP_STATUS.opened
  group.ended = world.now()
  // Prizes are read from the keys after `handOut`, and a ticket with two winning keys brings its
  // owner two items. The notice below goes out once for each user, however many tickets they hold.
  for (const { uid, keys } of group.tickets) for (const { prize } of keys) if (prize) keep(world, box, uid, prize)
  for (const uid of new Set(group.tickets.map(({ uid }) => uid))) if (uid) tellOnce(world, uid, 'chicken')
}

onTime((world) => {
  for (const place of groups(world)) {
    const { group } = place
    if (group.status !== GROUP_STATUS.joining) continue
    const began = group.joinUntil - JOIN_TIME
    for (const [at, ticket] of group.tickets.entries()) {
      // Users who do nothing are joined at the deadline. A stranger's ticket joins by its place
      // among all tickets: the first after one minute, the fifth after five. The time stored is
      // the due time, so it does not depend on when the clock happens to run.
      const due = ticket.uid ? group.joinUntil : began + (at + 1) * ARRIVAL
      if (due <= world.now()) ticket.joined ||= due
    }
    goOn(world, place)
  }
})

control('fillRound', ({ world }, { product_id, leave = 0 }) => {
  const box = boxOf(world, product_id)
  if (!box) throw new Error('No such box')
  const { round } = onSale(box)
  // A `leave` above the number of free draws gives 0, and nothing is sold.
  const free = Math.max(0, freeDraws(world, offerOf(world, box)) - Number(leave)) // unpaid orders hold theirs
  // The count is fixed beforehand, since selling the last draw puts another round on sale and
  // checking that one would never end the loop. The answer still describes the round that was
  // filled.
  for (let left = free; left > 0; left--) sell(world, box, stranger(world), 1)
  return { group_schedule_id: round.group_schedule_id, left: leftIn(round) }
})
