/*
 * Serves the console in which a shop's staff look at a group or round and enter its results. Each
 * handler first finds the place by id and then lets `staffed` check the user against the shop that
 * owns the box. Results of rounds go through drawRound and the final draw through drawFinal, both
 * only after the checks here have passed.
 */
import { AWARD, GROUP_STATUS } from '../../src/api/codes.ts'
import {
  chickenFleetVideoInfoApi,
  chickenGroupVideoInfoApi,
  drawKaMiApi,
  getASanProductApi,
  getKamiApi,
  inputScheduleLotteryApi,
} from '../../src/api/console.ts'
import { moment } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { staffed } from '../core/merchants.ts'
import type { User } from '../core/users.ts'
import type { World } from '../core/world.ts'
import { drawFinal, drawRound, surplus } from './life.ts'
import { byPerson } from './pages.ts'
import { teamInfo } from './publicity.ts'
import { groupAt, isSoldOut, keysPerTicket, type Place, roundAt } from './state.ts'

/** What a broadcaster enters of a box that was opened live. Only the shop's own people get here. */

function ownGroup(world: World, user: User, id: unknown) {
  // The group comes first, because the shop to check is known only from its box; an unknown id is
  // refused before that.
  const place = groupAt(world, id)
  staffed(world, user, place.box.mer_id)
  return place
}

/** `opt_type` of both records: what came of it is told to who looks at it, not to who enters it. */
const LOOK = 2

/**
 * The request names the product besides the group or round. This refuses a pair that doesn't
 * belong together, before anything is drawn.
 */
function checkBox({ box }: Place, product_id: unknown) {
  if (box.product_id !== Number(product_id)) throw refuse(400, '商品不存在')
}

answer(getKamiApi, ({ world, user }, { fleet_group_id }) =>
  ownGroup(world, user, fleet_group_id).group.teams.map((team_name, at) => ({ group_data_id: at + 1, team_name })),
)
answer(getASanProductApi, ({ world, user }, { group_id }) =>
  ownGroup(world, user, group_id).box.prizes.map(({ product_id, name, image }) => ({
    award_product_id: product_id,
    product_name: name,
    product_image: image,
  })),
)

answer(chickenFleetVideoInfoApi, ({ world, user }, id, { opt_type }) => {
  const { box, group, round } = roundAt(world, id)
  staffed(world, user, box.mer_id)
  const { prizes, tickets } = surplus(box, group)
  const { result, recording } = round
  return {
    fleet_name: box.name,
    chickenFleetGroup: { group_number: group.number },
    schedule_number: round.number,
    pit_count: round.total,
    upload_time: recording ? moment(recording.time) : '',
    surplus_asan_num: prizes,
    surplus_chicken_num: tickets,
    award_info:
      result && Number(opt_type) === LOOK
        ? {
            award_product_level: result.prize ? 'A赏' : '吃鸡票',
            award_star_name: result.team,
            image: result.prize?.image ?? '',
            store_name: result.prize?.name ?? '',
          }
        : undefined,
  }
})

answer(
  inputScheduleLotteryApi,
  ({ world, user }, { product_id, group_schedule_id, ka_mi, award_product_level, award_product_id }) => {
    const { box, group, round } = roundAt(world, group_schedule_id)
    staffed(world, user, box.mer_id)
    checkBox({ box, group }, product_id)
    // Tested before isSoldOut, so that a round with a result gets this message and not the one
    // about a missing opening.
    if (round.result) throw refuse(400, '本期结果已录入，不可修改')
    // Both are needed: the round has no draws left and its opening has been recorded.
    if (!isSoldOut(round) || !round.recording) throw refuse(400, '本期还未直播开卡')
    // `ka_mi` is a single team here, not a joined key such as "A/B".
    if (!group.teams.includes(ka_mi)) throw refuse(400, '获奖卡密不存在')
    // Level and id must both say ticket. A ticket level with the id of a prize isn't a ticket, and
    // then fails the check of the level below.
    const isTicket = award_product_level === '吃鸡票' && Number(award_product_id) === AWARD.ticket
    // Looks only among the prizes of the rounds: for product 3001 that admits 300111 to 300113,
    // while 300101, a prize of the final draw, is not found.
    const prize = box.prizes.find(({ product_id }) => product_id === Number(award_product_id))
    if (!isTicket && (!prize || award_product_level !== 'A赏')) throw refuse(400, '请选择A赏奖品')
    // Tickets and prizes are counted apart, so a group that has run out of one can still give the
    // other.
    const left = surplus(box, group)
    if (!(isTicket ? left.tickets : left.prizes)) throw refuse(400, `本组${award_product_level}已全部发放`)
    // Leaving the prize undefined is what makes the winners get tickets.
    drawRound(world, { box, group }, round, ka_mi, isTicket ? undefined : prize)
  },
)

answer(chickenGroupVideoInfoApi, ({ world, user }, id, { opt_type }) => {
  const { box, group } = ownGroup(world, user, id)
  // `join_time` is the latest joining among the tickets; with none Math.max would give -Infinity,
  // hence the empty text. `ka_mi_count` is calculated because tickets have no keys before the
  // final draw: two tickets at three keys each count as 6.
  return {
    fleet_name: box.name,
    group_number: group.number,
    join_time: group.tickets.length ? moment(Math.max(...group.tickets.map(({ joined }) => joined))) : '',
    chicken_user_list: byPerson(group.tickets).map((tickets) => ({
      user: { nickname: tickets[0]!.nickname },
      ka_mi_count: tickets.length * keysPerTicket(box),
      team_info: Number(opt_type) === LOOK ? teamInfo(tickets.flatMap(({ keys }) => keys)) : undefined,
    })),
  }
})

answer(drawKaMiApi, ({ world, user }, { fleet_group_id, product_id }) => {
  const place = ownGroup(world, user, fleet_group_id)
  checkBox(place, product_id)
  // Tested first for the sake of its own message; after it, every status but waiting gets the one
  // about holders who haven't confirmed.
  if (place.group.status === GROUP_STATUS.opened) throw refuse(400, '本组吃鸡卡密已公布')
  if (place.group.status !== GROUP_STATUS.waiting) throw refuse(400, '还有吃鸡票持有者未确认参与')
  drawFinal(world, place)
})
