/*
 * Builds the boxes of a world with their groups, rounds and draws, and finds them again by id. For
 * each plan, chickenBoxes makes one finished group and one on sale, playing the rounds that are
 * over through the same newGroup, addDraws and handOut that are exported for use elsewhere. Ids
 * are nested, product then group then round then draw, and findRound depends on that. The find
 * functions return undefined for an unknown id, while groupAt and roundAt refuse the request.
 */
import { DRAW_TYPE, GROUP_STATUS, ROUND_STATUS } from '../../src/api/codes.ts'
import { shuffled } from '../breaks/seed.ts'
import { NICKNAMES } from '../breaks/shopwindow.ts'
import { refuse } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { teams as league } from '../core/names.ts'
import { PHONES, type User, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { LIVE_FILM } from '../files/film.ts'
import { boxOfPlan, PLANS } from './plans.ts'
import type { ChickenBox, Draw, Group, Person, Round, Ticket } from './records.ts'

const HOUR = 3_600_000

export const stranger = (world: World): Person => {
  const nickname = NICKNAMES[Math.floor(world.random() * NICKNAMES.length)]!
  return { uid: 0, nickname, avatar: picture('avatar', nickname) }
}
/**
 * Takes just these fields, because addDraws spreads the person into the draw it stores and the
 * rest of the user would go along.
 */
export const personOf = ({ uid, nickname, avatar }: User): Person => ({ uid, nickname, avatar })

/** In a ring, each team stands on two keys: whichever wins, two draws do. */
function keysOf(world: World, teams: string[]): string[] {
  // Teams A, B and C in a ring give the keys A/B, B/C and C/A, so B wins with the first two. The
  // keys are shuffled once more, or neighbouring draws would share a team.
  const ring = shuffled(world.random, teams)
  return shuffled(
    world.random,
    ring.map((team, at) => `${team}/${ring[(at + 1) % ring.length]}`),
  )
}

export function newGroup(world: World, box: ChickenBox): Group {
  const number = (box.groups.at(-1)?.number ?? 0) + 1
  // Product 3001 has group 300101, whose first round is 30010101. Each level has two digits, so
  // numbers have to stay below 100 or ids would run into those of the next product or group.
  const fleet_group_id = box.product_id * 100 + number
  // The league needs at least `draws` teams: a round has one key for each team and one draw for
  // each key.
  const teams = shuffled(
    world.random,
    league.map(({ name }) => name),
  ).slice(0, box.draws)
  const rounds = Array.from(
    { length: box.rounds },
    (_, at): Round => ({
      group_schedule_id: fleet_group_id * 100 + at + 1,
      number: at + 1,
      status: at ? 1 : 2,
      total: box.draws,
      keys: keysOf(world, teams),
      draws: [],
      soldOut: 0,
    }),
  )
  const group: Group = {
    fleet_group_id,
    number,
    status: GROUP_STATUS.selling,
    teams,
    rounds,
    tickets: [],
    joinUntil: 0,
    ended: 0,
  }
  box.groups.push(group)
  return group
}

export function addDraws(round: Round, buyer: Person, num: number, time: number): void {
  // Doesn't check what is left: with `num` above leftIn the extra draws would have no key.
  for (let count = 0; count < num; count++) {
    const at = round.draws.length
    round.draws.push({ ...buyer, id: round.group_schedule_id * 100 + at + 1, key: round.keys[at]!, time })
  }
}

/**
 * Splits the key and compares whole names, so a team whose name is part of another's doesn't win
 * with it.
 */
export const hasWon = ({ result }: Round, { key }: Draw) => Boolean(result && key.split('/').includes(result.team))
export const ticketOf = ({ id, uid, nickname, avatar }: Draw, round: Round, time: number): Ticket => ({
  id,
  uid,
  nickname,
  avatar,
  time,
  round: round.group_schedule_id,
  givers: [],
  joined: 0,
  keys: [],
})

/** A round that was over before the world began; the buyer had a winning draw in it. */
function playBefore(world: World, box: ChickenBox, group: Group, at: number, buyer: Person, isDrawn: boolean): void {
  // Rounds lie five hours apart, counted back from now: of 4 rounds in a selling group the first
  // sold out 20 hours ago and the second 15. In a finished group all are 90 hours older.
  const round = group.rounds[at]!
  const time =
    world.now() - (group.rounds.length - at) * 5 * HOUR - (group.status === GROUP_STATUS.selling ? 0 : 90 * HOUR)
  // `left` counts down, so the buyer gets the third draw from the end. The result below takes its
  // team from `draws.at(-3)`, the same draw, which is how the buyer wins; a round needs at least
  // three draws for this.
  for (let left = round.total; left > 0; left--)
    addDraws(round, left === 3 ? buyer : stranger(world), 1, time - left * 60_000)
  round.soldOut = time
  round.status = isDrawn ? 3 : 2
  if (box.drawType === DRAW_TYPE.live && isDrawn) round.recording = { url: LIVE_FILM, time: time + HOUR }
  if (!isDrawn) return
  // Rounds at even positions bring tickets and those at odd ones a prize: with three prizes,
  // positions 1, 3 and 5 give prizes 1, 0 and 2. So 4 rounds bring 2 × 2 tickets, as ticketsIn
  // expects.
  const prize = at % 2 ? box.prizes[at % box.prizes.length] : undefined
  round.result = { team: round.draws.at(-3)!.key.split('/')[0]!, prize, time: time + HOUR }
  if (!prize)
    group.tickets.push(
      ...round.draws.filter((draw) => hasWon(round, draw)).map((draw) => ticketOf(draw, round, time + HOUR)),
    )
}

export const chickenBoxes = slice('chickenBoxes', (world): ChickenBox[] => {
  const buyer = personOf(userOfPhone(world, PHONES.buyer)!)
  return PLANS.map((plan, index) => {
    const box = boxOfPlan(plan, index)
    const past = newGroup(world, box)
    // Has to be set before the rounds are played, because playBefore picks their times by the
    // status of the group.
    past.status = GROUP_STATUS.opened
    for (const at of past.rounds.keys()) playBefore(world, box, past, at, buyer, true)
    past.ended = world.now() - 60 * HOUR
    for (const ticket of past.tickets) ticket.joined = past.ended - HOUR
    handOut(world, box, past)

    const current = newGroup(world, box)
    for (let at = 0; at < plan.over; at++) {
      // the latest one of a box that is opened live still waits for that
      playBefore(world, box, current, at, buyer, box.drawType === DRAW_TYPE.atOnce || at < plan.over - 1)
    }
    // `over` must be below `rounds`, or there is no such round.
    const round = current.rounds[plan.over]!
    round.status = 2
    // With 12 draws and 5 to be left, `left` runs from 12 to 6: seven draws, the oldest 84 minutes
    // ago and the latest 42.
    for (let left = round.total; left > plan.left; left--)
      addDraws(round, stranger(world), 1, world.now() - left * 420_000)
    return box
  })
})

/** The keys of the final draw, by chance; each prize goes to one of them. */
export function handOut(world: World, box: ChickenBox, { tickets }: Group): void {
  const each = keysPerTicket(box)
  const names = shuffled(
    world.random,
    league.map(({ name }) => name),
  )
  // splice takes the names out of the list, so no team is handed out twice.
  for (const ticket of tickets) ticket.keys = names.splice(0, each).map((team) => ({ team }))
  const keys = shuffled(
    world.random,
    tickets.flatMap((ticket) => ticket.keys),
  )
  // These are the same key objects that the tickets hold, so a prize set here shows on the ticket.
  // With fewer keys than prizes the remaining prizes go to nobody.
  for (const [at, prize] of box.finals.entries()) if (keys[at]) keys[at].prize = prize
}

/** Half of the rounds bring tickets, two each; no team stands on two keys of the final draw. */
export const ticketsIn = ({ rounds }: ChickenBox) => 2 * Math.ceil(rounds / 2)
/**
 * Were there 24 teams, 10 tickets would get 2 keys each, while 4 tickets would get 3 and not 6
 * because of the cap.
 */
export const keysPerTicket = (box: ChickenBox) => Math.min(3, Math.floor(league.length / ticketsIn(box)))

export const leftIn = ({ total, draws }: Round) => total - draws.length
/**
 * A sold-out round keeps the status onSale until it has its result, so the status alone doesn't
 * tell whether draws are left.
 */
export const isSoldOut = (round: Round) => round.status === ROUND_STATUS.onSale && !leftIn(round)

export const boxOf = (world: World, id: unknown) =>
  chickenBoxes(world).find(({ product_id }) => product_id === Number(id))

export interface Place {
  box: ChickenBox
  group: Group
}

export const groups = (world: World): Place[] =>
  chickenBoxes(world).flatMap((box) => box.groups.map((group) => ({ box, group })))

export const findGroup = (world: World, id: unknown) =>
  groups(world).find(({ group }) => group.fleet_group_id === Number(id))

export function findRound(world: World, id: unknown): (Place & { round: Round }) | undefined {
  // Cuts the round's two digits off: 30010102 leads to group 300101. An id that is no number
  // becomes NaN and matches nothing.
  const place = findGroup(world, Math.floor(Number(id) / 100))
  const round = place?.group.rounds.find(({ group_schedule_id }) => group_schedule_id === Number(id))
  return round && { ...place!, round }
}

export function groupAt(world: World, id: unknown): Place {
  const place = findGroup(world, id)
  if (!place) throw refuse(400, '本组不存在')
  return place
}
export function roundAt(world: World, id: unknown) {
  const place = findRound(world, id)
  if (!place) throw refuse(400, '本期不存在')
  return place
}

/** There always is one: the next begins when it is sold out. */
export function onSale({ groups }: ChickenBox) {
  const group = groups.at(-1)!
  // Skips sold-out rounds that still have the status onSale. If no round has draws left, the last
  // one of the group is returned, so callers have to check leftIn.
  return {
    group,
    round: group.rounds.find((round) => round.status === ROUND_STATUS.onSale && leftIn(round)) ?? group.rounds.at(-1)!,
  }
}
