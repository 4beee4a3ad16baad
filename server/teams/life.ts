import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { shuffled } from '../breaks/seed.ts'
import { onTime } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { refuse } from '../core/endpoints.ts'
import { store } from '../core/holdings.ts'
import { cancelOrder, refundOrder } from '../core/orders.ts'
import { type User, users } from '../core/users.ts'
import { MAIN, slice, type World } from '../core/world.ts'
import { inWarehouse } from '../draws/opening.ts'
import { type DrawOffer, freeDraws, orders, sellDraws } from '../draws/sales.ts'
import {
  addOther,
  fillBoxes,
  freeBoxes,
  newPeriod,
  PERIOD,
  type Period,
  prizeOf,
  type Team,
  teamOf,
  teams,
  ticketOf,
  ticketsOf,
} from './state.ts'

/**
 * From the first ticket to the draw. Who has bought tickets chooses boxes for them, or chance does when his time is over.
 * When every box is taken, all are opened at once and the next period begins. A period that isn't full in time is paid back.
 *
 *     POST /control/team { product_id, left? }    others buy until so many tickets are left
 *     POST /control/clock { ahead }               time to choose, to draw or to fill the period runs out
 */
const CHOOSING = 120_000
/** So long everybody sees the full period. */
const SUSPENSE = 4000

export const offerOf = (team: Team): DrawOffer => {
  const [{ schedule_id, number, tickets }] = team.periods
  return { ...team, schedule_id, run: number, buyers: tickets, left: team.total - tickets.length }
}

sellDraws(PRODUCT_TYPE.teamBreak, {
  offers: (world) => Object.values(teams(world)).map(offerOf),
  paid(world, { uid, product_id, num }) {
    const [period] = teamOf(world, product_id)!.periods
    const user = users(world)[uid]
    if (!user) return // the account was closed before the payment arrived
    for (let ticket = 0; ticket < num; ticket++) period.tickets.push(ticketOf(user, world.now() + CHOOSING))
  },
})

/** All of the wanted boxes, or none. */
export function choose(world: World, user: User, team: Team, schedule_id: unknown, wanted: unknown): void {
  const [period] = team.periods
  if (period.schedule_id !== Number(schedule_id)) throw refuse(400, '本期已结束，请刷新后查看')
  const waiting = ticketsOf(period, user.uid).filter(({ box }) => !box)
  const boxes = Array.isArray(wanted) ? [...new Set(wanted.map(Number))] : []
  if (!boxes.length || boxes.length > waiting.length) throw refuse(400, '可选数量不足')
  const free = freeBoxes(team, period)
  const gone = boxes.find((box) => !free.includes(box))
  if (gone !== undefined) throw refuse(400, `${gone}号盒已被选走，请重新选择`)
  for (const [at, box] of boxes.entries()) waiting[at]!.box = box
  if (isFull(team, period)) period.full = world.now()
}

const isSoldOut = ({ total }: Team, { tickets }: Period) => tickets.length === total
const isFull = (team: Team, period: Period) => isSoldOut(team, period) && period.tickets.every(({ box }) => box)

/** For those whose time to choose is over. */
function chooseByChance(world: World, team: Team, period: Period): void {
  const late = period.tickets.filter(({ box, until }) => !box && until <= world.now())
  const free = shuffled(world.random, freeBoxes(team, period))
  for (const [at, ticket] of late.entries()) ticket.box = free[at]!
  if (late.length && isFull(team, period)) period.full = Math.max(...late.map(({ until }) => until))
}

function draw(world: World, team: Team, period: Period): void {
  fillBoxes(world, team, period, world.now())
  for (const ticket of period.tickets) {
    const prize = prizeOf(team, ticket)
    if (ticket.uid && prize.product_id > 0) store(world, ticket.uid, inWarehouse(world, team, prize))
  }
  beginNext(world, team)
}

const beginNext = (world: World, team: Team) => void team.periods.unshift(newPeriod(world, team.periods[0].number + 1))

const ordersOf = (world: World, { schedule_id }: Period) =>
  orders
    .all(world)
    .filter((order) => order.product_type === PRODUCT_TYPE.teamBreak && order.schedule_id === schedule_id)

function callOff(world: World, team: Team, period: Period): void {
  Object.assign(period, { state: 'cancelled', closed: world.now() })
  beginNext(world, team)
  for (const order of ordersOf(world, period)) {
    if (order.state === 'paid') refundOrder(world, order)
    else cancelOrder(world, order)
  }
}

onTime((world) => {
  for (const team of Object.values(teams(world))) {
    const [period] = team.periods
    chooseByChance(world, team, period)
    const { full, ends, tickets } = period
    if (full) {
      if (full + SUSPENSE <= world.now()) draw(world, team, period)
    } else if (ends <= world.now() && !isSoldOut(team, period)) {
      // Without anybody of this world in it, nothing has to be paid back: the sale goes on.
      if (tickets.some(({ uid }) => uid) || ordersOf(world, period).length) callOff(world, team, period)
      else period.ends = world.now() + PERIOD
    }
  }
})

/** Others buy until so many tickets are left. */
function fill(world: World, team: Team, left: number): void {
  const [period] = team.periods
  while (freeDraws(world, offerOf(team)) > left) addOther(world, team, period)
  if (!period.full && isFull(team, period)) period.full = world.now()
}

/** In the shared world others join whoever waits for his period to fill. */
const PACE = 15_000
const trade = slice('team_trade', (world) => ({ seen: world.now() }))
onTime((world) => {
  const due = Math.floor((world.now() - trade(world).seen) / PACE)
  if (world.name !== MAIN || due <= 0) return
  trade(world).seen = world.now()
  for (const team of Object.values(teams(world))) {
    const isWaitedFor = team.periods[0].tickets.some(({ uid }) => uid)
    if (isWaitedFor) fill(world, team, Math.max(0, freeDraws(world, offerOf(team)) - due))
  }
})

control('team', ({ world }, { product_id, left = 0 }) => {
  const team = teamOf(world, product_id)
  if (!team) throw new Error('No such team break')
  fill(world, team, Number(left))
  return { left: freeDraws(world, offerOf(team)) }
})
