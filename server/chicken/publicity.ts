/*
 * Answers what anybody may see of groups, rounds and final draws, and lists a user's own keys in
 * one group. The history calls read `id` differently depending on `opt_type`, and the detail call
 * splits a group or a round by person. Groups and rounds are stored oldest first and reversed on
 * the way out, so the newest leads.
 */
import { getChickenFleetGroupApi, kunhistory, kunhistorydetail, showMyCarmi } from '../../src/api/chicken.ts'
import { GROUP_STATUS, ROUND_STATUS } from '../../src/api/codes.ts'
import { on } from '../breaks/views.ts'
import { answer } from '../core/endpoints.ts'
import { byPerson, groupRecord, levelOf, roundRecord, shown } from './pages.ts'
import type { Prize } from './records.ts'
import { boxOf, findGroup, findRound, groupAt } from './state.ts'

/** Who drew which keys, in the rounds and in the final draws. */

const GUEST = { guest: true } as const

answer(getChickenFleetGroupApi, GUEST, ({ world }, { product_id }) => {
  const box = boxOf(world, product_id)
  return box ? box.groups.map((group) => groupRecord(box, group)).reverse() : []
})

// With `opt_type` 2 `id` is a product, and its groups that wait for the final draw or have had it
// are listed. Otherwise `id` is a group, and its rounds are listed without the coming ones. An
// unknown id gives an empty list.
answer(kunhistory, GUEST, ({ world }, id, { opt_type }) => {
  if (Number(opt_type) === 2) {
    const box = boxOf(world, id)
    const over =
      box?.groups.filter(({ status }) => status === GROUP_STATUS.opened || status === GROUP_STATUS.waiting) ?? []
    return over.map((group) => groupRecord(box!, group)).reverse()
  }
  const place = findGroup(world, id)
  if (!place) return []
  const { box, group } = place
  const begun = group.rounds.filter(({ status }) => status !== ROUND_STATUS.coming)
  return begun.map((round) => roundRecord(box, group, round)).reverse()
})

export const teamInfo = (keys: { team: string; prize?: Prize }[]) =>
  keys.map(({ team, prize }) => ({ chicken_team_name: team, is_prize: on(prize) }))

answer(kunhistorydetail, GUEST, ({ world }, id, { opt_type }) => {
  // Here 2 makes `id` a group, not a product as in kunhistory. The keys of all tickets of a person
  // are merged, and one with a prize is enough for `is_chicken`.
  if (Number(opt_type) === 2) {
    return byPerson(findGroup(world, id)?.group.tickets ?? []).map((tickets) => {
      const keys = tickets.flatMap((ticket) => ticket.keys)
      return { user: shown(tickets[0]!), is_chicken: on(keys.some(({ prize }) => prize)), team_info: teamInfo(keys) }
    })
  }
  const round = findRound(world, id)?.round
  if (!round) return []
  return byPerson(round.draws).map((draws) => ({
    user: shown(draws[0]!),
    schedule_status: round.status,
    award_product_level: levelOf(round, draws),
    ka_mi: draws.map(({ key }) => key),
    prize_team_name: round.result?.team ?? '',
  }))
})

// Unlike the public lists, this refuses an unknown group, through groupAt.
answer(showMyCarmi, ({ world, user }, id) => {
  const { box, group } = groupAt(world, id)
  // The round stays beside the user's draws, because rounds without any are dropped afterwards
  // while levelOf and roundRecord still need the whole round.
  const mine = group.rounds.map((round) => ({ round, draws: round.draws.filter(({ uid }) => uid === user.uid) }))
  return mine
    .filter(({ draws }) => draws.length)
    .map(({ round, draws }) => ({
      ...roundRecord(box, group, round),
      award_product_level: levelOf(round, draws),
      team_info: draws.map(({ key }) => key),
      prize_team_name: round.result?.team ?? '',
    }))
    .reverse()
})
