/*
 * Shows users the groups they took part in, from the list of groups down to single draws and the
 * orders behind them. Groups are found through own draws or tickets held; within a round, `keysIn`
 * also brings in tickets that were received or given away. Nothing here changes the world:
 * results, owners and joining times are read from the rounds and tickets and turned into the app's
 * records.
 */
import {
  getGroupScheduleInfo,
  getMyChickenFleetEndList,
  getMyChickenFleetOnList,
  kunOrderDetail,
} from '../../src/api/chicken.ts'
import { AWARD, GROUP_STATUS, PAID_WITH, ROUND_STATUS } from '../../src/api/codes.ts'
import { getRubbingCardInfo } from '../../src/api/records.ts'
import { on } from '../breaks/views.ts'
import { moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { yuan } from '../core/money.ts'
import { players } from '../core/names.ts'
import type { World } from '../core/world.ts'
import { orders } from '../draws/sales.ts'
import { ticketsOf, winningKeys } from './finals.ts'
import { canBeGiven } from './gifts.ts'
import { groupRecord, levelOf, roundRecord } from './pages.ts'
import type { Draw, Round, Ticket } from './records.ts'
import { groupAt, groups, hasWon, leftIn, type Place, roundAt } from './state.ts'

/** A buyer's draws and tickets, from the purchase to their results. */

const drawsOf = ({ draws }: Round, uid: number) => draws.filter((draw) => draw.uid === uid)

/** Who has given all tickets away has still drawn there. */
function myGroups(world: World, uid: number) {
  return groups(world).flatMap((place) => {
    const draws = place.group.rounds.flatMap((round) => drawsOf(round, uid))
    const tickets = ticketsOf(place, uid)
    // The earliest purchase or receipt counts: a draw at 500 and a ticket at 900 give 500. Without
    // draws and tickets `Math.min` gives Infinity, and the group is left out below.
    const began = Math.min(...[...draws, ...tickets].map(({ time }) => time))
    return Number.isFinite(began) ? [{ place, draws, tickets, began }] : []
  })
}

/**
 * A group without own draws is here through a gift, hence `is_gift`. The check of `tickets.length`
 * is needed for `is_join_chicken`, because `every` is true for an empty list and would show
 * someone without tickets as joined.
 */
const groupRow = ({ place, draws, tickets, began }: ReturnType<typeof myGroups>[number]) => {
  const { box, group } = place
  return {
    ...groupRecord(box, group),
    image: box.image,
    store_name: box.name,
    is_gift: on(!draws.length),
    create_time: moment(began),
    update_time: group.ended ? moment(group.ended) : '',
    finish_count: group.rounds.filter(({ status }) => status === ROUND_STATUS.drawn).length,
    group_schedule_count: group.rounds.length,
    chicken_num: tickets.length,
    is_join_chicken: on(tickets.length && tickets.every(({ joined }) => joined)),
    is_prize: on(winningKeys(tickets).length),
  }
}

// Groups that wait for a live final still count as running; they move to the other list when they
// are opened.
answer(getMyChickenFleetOnList, ({ world, user }) => ({
  list: myGroups(world, user.uid)
    .filter(({ place }) => place.group.status !== GROUP_STATUS.opened)
    .sort((a, b) => b.began - a.began)
    .map(groupRow),
}))
answer(getMyChickenFleetEndList, ({ world, user }, paging) => {
  const over = myGroups(world, user.uid).filter(({ place }) => place.group.status === GROUP_STATUS.opened)
  // Sorted before paging, so that the pages follow one another from the latest end backwards; rows
  // are built just for the page asked for.
  return paged(
    over.sort((a, b) => b.place.group.ended - a.place.group.ended),
    paging,
    20,
  ).map(groupRow)
})

/** Own draws, and tickets that came from others. */
function keysIn({ group }: Place, round: Round, uid: number): { draw: Draw; ticket?: Ticket }[] {
  // A ticket has the id of the draw that won it, which is how the two are paired; a draw that won
  // no ticket has none. A user sees a key after drawing it, while holding its ticket, or after
  // passing the ticket on.
  return round.draws
    .map((draw) => ({ draw, ticket: group.tickets.find(({ id }) => id === draw.id) }))
    .filter(({ draw, ticket }) => draw.uid === uid || ticket?.uid === uid || ticket?.givers.includes(uid))
}

// Rounds in which the user has no key are left out, and the rest come last round first. The
// buyers' pictures are one for each draw, so a buyer of three draws appears three times.
answer(getGroupScheduleInfo, ({ world, user }, id) => {
  const place = groupAt(world, id)
  const { box, group } = place
  const mine = group.rounds.map((round) => ({ round, keys: keysIn(place, round, user.uid) }))
  return mine
    .filter(({ keys }) => keys.length)
    .map(({ round, keys }) => {
      // These include draws made by others whose tickets came to the user, so a received ticket
      // also counts as a win in `my_prize`.
      const draws = keys.map(({ draw }) => draw)
      return {
        ...roundRecord(box, group, round),
        fleet_image: box.image,
        fleet_name: box.name,
        draw_type: box.drawType,
        total_num: round.total,
        is_end: 0 as const,
        fleetProductBuyList: round.draws.map(({ avatar }) => ({ avatar })),
        ...(draws.some((draw) => hasWon(round, draw)) && {
          my_prize: { award_product_level: levelOf(round, draws) },
        }),
      }
    })
    .reverse()
})

// `buy_count` has own draws alone, while `ka_mi` also lists tickets from others, so the two
// numbers can differ. The menu for sending needs a ticket that the user holds now and that can
// still be given.
answer(kunOrderDetail, ({ world, user }, id) => {
  const place = roundAt(world, id)
  const { box, group, round } = place
  const keys = keysIn(place, round, user.uid)
  const { result } = round
  // Just paid orders for this round; whoever came by a gift alone gets an empty `order_list`. An
  // order paid with points shows its whole goods amount as the coupon.
  const bought = orders
    .all(world)
    .filter(({ uid, state, schedule_id }) => uid === user.uid && state === 'paid' && schedule_id === Number(id))
  return {
    chicken_fleet_schedule_info: {
      ...roundRecord(box, group, round),
      fleet_image: box.image,
      fleet_name: box.name,
      buy_count: drawsOf(round, user.uid).length,
      schedule_is_end: on(!leftIn(round)),
      is_show_send_menu: on(keys.some(({ ticket }) => ticket?.uid === user.uid && canBeGiven(group, ticket))),
      chickenFleetGroup: { ...groupRecord(box, group), group_price: yuan(box.price) },
    },
    ka_mi: keys.map(({ draw, ticket }) => {
      // A hit without a prize is a ticket, which is why the picture and name below fall back to
      // those of a ticket. `is_send` marks a ticket that now belongs to somebody else.
      const isHit = hasWon(round, draw)
      const prize = isHit ? result!.prize : undefined
      return {
        id: draw.id,
        star_secret: draw.key,
        prize_team_name: result?.team ?? '',
        is_prize: on(isHit),
        award_product_level: levelOf(round, [draw]),
        award_product_id: ticket ? AWARD.ticket : (prize?.product_id ?? AWARD.nothing),
        product_id: prize?.product_id ?? -1,
        product_image: isHit ? (prize?.image ?? picture('icon', 'coupon')) : '',
        product_name: isHit ? (prize?.name ?? `第${group.number}组吃鸡票`) : '',
        is_send: on(ticket && ticket.uid !== user.uid),
      }
    }),
    order_list: bought.map((order) => ({
      total_price: yuan(order.goods),
      first_reduce_amount: yuan(order.first),
      coupon_price: yuan(order.payType === PAID_WITH.points ? order.goods : order.coupon),
      purchase_discount: yuan(order.reduction),
      pay_price: yuan(order.pay),
      pay_type: order.payType,
      create_time: moment(order.created),
    })),
  }
})

/**
 * The first player listed for a team lends the name to its picture, so each team in a key needs an
 * entry in `players`.
 */
const teamCard = (team: string) => {
  const star = players.find((player) => player.team.name === team)!
  return picture('card', `${star.name} ${team} 全队卡`)
}

/** The latest draws, as many as were just bought. */
answer(getRubbingCardInfo, ({ world, user }, { id, num }) => {
  // Anything that is no number, or is below zero, becomes 0, and 2.7 becomes 2.
  const count = Math.max(0, Math.floor(Number(num)) || 0)
  const draws = drawsOf(roundAt(world, id).round, user.uid)
  // Zero needs its own case, since `slice(-0)` would return all draws. A count above the number of
  // draws returns those there are.
  const latest = count ? draws.slice(-count) : []
  return {
    carmi_num: latest.length,
    carmi_list: latest.map(({ key }) => ({
      star_secret: key,
      team_image: key.split('/').map(teamCard),
    })),
  }
})
