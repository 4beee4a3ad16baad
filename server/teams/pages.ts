/*
 * Answers the app's calls about team breaks: the sale page, choosing boxes, past periods, prizes
 * and the user's own list. It mostly reads the teams' state and shapes it for the app; choosing is
 * handed on to the code that runs the periods. The one thing changed here is a period's `seen`
 * list, which decides whether the prizes are still to be revealed. The first period of a team is
 * the one on sale, and prizes can be looked up only in a drawn one.
 */
import { getProductDetail } from '../../src/api/mall.ts'
import {
  CarDetail,
  CarLog,
  getMyFleetEndList,
  getMyFleetOnList,
  openFleetAward,
  SchHistory,
  SelectPit,
} from '../../src/api/teams.ts'
import { packageOf } from '../benefits/packages.ts'
import { moment, secondsTo } from '../core/clock.ts'
import { count } from '../core/counters.ts'
import { answer, notMine, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { isOfficial, merchantOf } from '../core/merchants.ts'
import type { World } from '../core/world.ts'
import { prizeDetail } from '../draws/opening.ts'
import { chanceOf } from '../draws/pools.ts'
import { saleOf } from '../draws/sales.ts'
import { choose, offerOf } from './life.ts'
import { type Period, periodOf, periodsWith, prizeOf, type Team, type Ticket, teamOf, ticketsOf } from './state.ts'

/** What the pages of team breaks show. */

const GUEST = { guest: true } as const

function known(world: World, id: unknown): Team {
  const team = teamOf(world, id)
  if (!team) throw refuse(400, '商品已下架')
  return team
}

/** The user's own, or that of the last one who still chooses. */
function choosingTime(world: World, { tickets }: Period, uid?: number): number {
  // Until a ticket has a box, its `box` is 0.
  const choosing = tickets.filter(({ box }) => !box)
  const own = choosing.filter((ticket) => ticket.uid === uid).map(({ until }) => until)
  // Nobody has to choose: either no ticket is sold yet or all have their boxes.
  if (!choosing.length) return -1
  // For his own tickets the earliest end counts, as chance takes over that ticket first; for
  // onlookers the latest, when the last box is settled. With ends in 50 and 110 seconds the buyer
  // sees 50, a guest 110.
  return secondsTo(world, own.length ? Math.min(...own) : Math.max(...choosing.map(({ until }) => until)))
}

answer(CarDetail, GUEST, ({ world, user }, id) => {
  const team = known(world, id)
  const { product_id, image, total, prizes, periods } = team
  // Right after a draw this is already the next period; the drawn one is found through the
  // history.
  const [period] = periods
  // `is_end` turns 1 once all tickets are sold, even while boxes are still being chosen. The rates
  // use how many boxes hold each kind, empty ones included: a 4-box team with prizes A and B lists
  // 2 blanks of 4.
  return {
    ...saleOf(world, offerOf(team), user),
    product_id,
    image,
    schedule_id: period.schedule_id,
    schedule_number: period.number,
    mer_logo: merchantOf(world, team).logo,
    is_official_mer: isOfficial(team) ? 1 : 0,
    is_end: period.tickets.length === total ? 1 : 0,
    select_number_time: choosingTime(world, period, user?.uid),
    fleetProductList: prizes.map((prize) => ({
      award_product_id: prize.product_id,
      award_product_name: prize.name,
      award_product_image: prize.image,
      award_product_level: prize.level,
      award_product_rate: chanceOf(prize.total, total),
    })),
    fleetProductBuyList: period.tickets.map(({ uid, box, avatar }) => ({ user_id: uid, select_number: box, avatar })),
    gift_package: packageOf(world, product_id, user?.uid ?? 0),
  }
})

// Takes all the wanted boxes or refuses with none taken, so the app never has to deal with half a
// choice.
answer(SelectPit, ({ world, user }, { product_id, schedule_id, select_number }) =>
  choose(world, user, known(world, product_id), schedule_id, select_number),
)

/** Finished ones only: the app takes the first for the one that was just drawn. */
answer(SchHistory, GUEST, ({ world }, id) =>
  known(world, id)
    .periods.filter(({ state }) => state !== 'open')
    .slice(0, 30)
    .map((period) => ({
      fleet_schedule_id: period.schedule_id,
      schedule_number: period.number,
      schedule_is_cancel: period.state === 'cancelled' ? 1 : 0,
    })),
)

/**
 * For drawn periods only: before that a ticket has no `won`, no prize is found and taking it apart
 * throws. An empty box isn't a special case, since blanks are an entry of their own with
 * `product_id` -1.
 */
const result = (team: Team, ticket: Ticket) => {
  const { level: award_product_level, name: product_name, image: product_image, product_id } = prizeOf(team, ticket)
  return { product_id, product_name, product_image, award_product_level, gift_score: 0 }
}

answer(CarLog, GUEST, ({ world }, id) => {
  // An unknown id leaves both undefined, which the next line turns into an empty list.
  const [team, period] = periodOf(world, id) ?? []
  if (!team || period?.state !== 'drawn') return []
  // Copied first because `sort` works in place and would reorder the period's stored tickets.
  return [...period.tickets]
    .sort((a, b) => a.box - b.box)
    .map((ticket) => ({
      select_number: ticket.box,
      ...result(team, ticket),
      avatar: ticket.avatar,
      nickname: ticket.nickname,
      open_time: moment(period.closed),
    }))
})

/** Prizes are shown once; later they stand in the records. */
answer(openFleetAward, GUEST, ({ world, user }, id) => {
  const [team, period] = periodOf(world, id) ?? []
  // This call isn't repeatable: the first one returns the prizes and notes the user, later ones
  // return an empty list. Guests and periods not drawn get the same empty list, without being
  // noted.
  if (!user || !team || period?.state !== 'drawn' || period.seen.includes(user.uid)) return []
  const own = ticketsOf(period, user.uid)
  // Someone without tickets isn't noted. The same entry becomes `is_open` in the list of ended
  // periods.
  if (own.length) period.seen.push(user.uid)
  return own.map((ticket) => result(team, ticket))
})

answer(getProductDetail, GUEST, ({ world }, id) => {
  // A prize's id is its team's id times 100 plus its place among the kinds: 360203 belongs to team
  // 3602 and is its fourth kind. The -1 of an empty box leads to no team and is refused.
  const team = teamOf(world, Math.floor(Number(id) / 100))
  const prize = team?.prizes.find(({ product_id }) => product_id === Number(id))
  if (!prize) throw notMine('商品已下架')
  return prizeDetail(world, team!, prize)
})

// The user's

const running = (world: World, uid: number) => periodsWith(world, uid).filter(({ period }) => period.state === 'open')
count('fleetCount', (world, { uid }) => running(world, uid).length)

// The avatars are those of all buyers in the period, not just the user's tickets.
answer(getMyFleetOnList, ({ world, user }) =>
  running(world, user.uid).map(({ team, period }) => ({
    product_id: team.product_id,
    fleet_image: team.image,
    fleet_name: team.name,
    total_num: team.total,
    schedule_number: period.number,
    surplus_num: team.total - period.tickets.length,
    fleetProductBuyList: period.tickets.map(({ avatar }) => ({ avatar })),
  })),
)

// Here `fleetProductBuyList` holds the user's own prizes. A cancelled period has none to look up,
// hence the empty list. `schedule_is_cancel` is a boolean, unlike the 1 or 0 in the history.
answer(getMyFleetEndList, ({ world, user }, paging) =>
  paged(
    periodsWith(world, user.uid).filter(({ period }) => period.state !== 'open'),
    paging,
    20,
  ).map(({ team, period, own }) => ({
    fleet_schedule_id: period.schedule_id,
    schedule_number: period.number,
    image: team.image,
    store_name: team.name,
    open_time: moment(period.closed),
    schedule_is_cancel: period.state === 'cancelled',
    is_open: period.seen.includes(user.uid),
    fleetProductBuyList: period.state === 'drawn' ? own.map((ticket) => result(team, ticket)) : [],
  })),
)
