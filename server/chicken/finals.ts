/*
 * Answers requests about a group's final draw: a buyer's tickets, who holds tickets and has
 * joined, joining itself, and the prizes won. Each answer finds its group by id and reads
 * `group.tickets`, where both the joining times and the won prizes are kept. Joining alone changes
 * anything here: it goes through `joinFinal`, which may hold the draw at once when the last holder
 * comes.
 */
import {
  getChickenPublicList,
  getMyChickenTickets,
  getShowChickenRewards,
  joinChickenRewards,
  userJoinChicken,
} from '../../src/api/chicken.ts'
import { GROUP_STATUS } from '../../src/api/codes.ts'
import { on } from '../breaks/views.ts'
import { moment, secondsTo } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { joinFinal } from './life.ts'
import { byPerson, finalPrizes, shown } from './pages.ts'
import { teamInfo } from './publicity.ts'
import type { Ticket } from './records.ts'
import { groupAt, type Place } from './state.ts'

/** The final draw of a group: who takes part, and what came of it. */

export const ticketsOf = ({ group }: Place, uid: number) => group.tickets.filter((ticket) => ticket.uid === uid)
/**
 * Each key of a ticket wins on its own, so a ticket with two winning keys counts twice here.
 */
export const winningKeys = (tickets: Ticket[]) => tickets.flatMap(({ keys }) => keys.filter(({ prize }) => prize))

answer(getMyChickenTickets, ({ world, user }, id) => tickets(groupAt(world, id), user.uid))

/**
 * The last two digits of a round's id are its number in the group: round 1203 shows as 3.
 */
const tickets = (place: Place, uid: number) =>
  ticketsOf(place, uid).map(({ round, keys }) => ({
    chickenFleetGroup: { group_number: place.group.number },
    chickenFleetSchedule: { schedule_number: round % 100, group_schedule_id: round },
    team_info: teamInfo(keys),
  }))

answer(joinChickenRewards, ({ world, user }, id) => {
  const { box, group } = groupAt(world, id)
  // One row for each holder, with name and picture from the first ticket. A holder has joined when
  // none of the tickets is still at 0: times 500 and 0 give 0, times 500 and 800 give 800.
  const holders = byPerson(group.tickets).map((tickets) => ({
    ...tickets[0]!,
    count: tickets.length,
    joined: tickets.every(({ joined }) => joined) ? Math.max(...tickets.map(({ joined }) => joined)) : 0,
  }))
  // `other_user_join` leaves out the asker, so it is also true when nobody else holds a ticket.
  return {
    awardList: finalPrizes(box),
    chickenInfo: holders.map(({ uid, count, joined, ...person }) => ({
      user_id: uid,
      user: shown({ uid, ...person }),
      chicken_num: count,
      is_join_chicken: on(joined),
      join_time: joined ? moment(joined) : '',
    })),
    otherData: {
      down_time: group.status === GROUP_STATUS.joining ? secondsTo(world, group.joinUntil) : 0,
      my_join: on(holders.some(({ uid, joined }) => uid === user.uid && joined)),
      draw_type: box.drawType,
      other_user_join: on(holders.every(({ uid, joined }) => uid === user.uid || joined)),
    },
  }
})

answer(userJoinChicken, ({ world, user }, { fleet_group_id }) => {
  const place = groupAt(world, fleet_group_id)
  if (!ticketsOf(place, user.uid).length) throw refuse(400, '您没有本组的吃鸡票')
  if (place.group.status === GROUP_STATUS.selling) throw refuse(400, '本组还未全部开奖')
  // A group that waits for its draw or has had it is past joining, so a late or repeated request
  // changes nothing and is not refused.
  if (place.group.status === GROUP_STATUS.joining) joinFinal(world, place, user.uid)
})

answer(getShowChickenRewards, ({ world, user }, id) => {
  const place = groupAt(world, id)
  return { awardList: winners(place), myCarMi: tickets(place, user.uid) }
})

const winners = ({ group }: Place) =>
  group.tickets.flatMap((ticket) =>
    winningKeys([ticket]).map(({ team, prize }) => ({
      product: { product_id: prize!.product_id, image: prize!.image, store_name: prize!.name },
      chicken_team_name: team,
      user: shown(ticket),
    })),
  )

// With `opt_type` 1 the list has a row for each winning key; otherwise it has one for each holder,
// with the keys of all that holder's tickets together.
answer(getChickenPublicList, ({ world }, id, { opt_type }) => {
  const place = groupAt(world, id)
  if (Number(opt_type) === 1) return winners(place)
  return byPerson(place.group.tickets).map((all) => ({
    user: shown(all[0]!),
    team_info: teamInfo(all.flatMap(({ keys }) => keys)),
  }))
})
