/*
 * Runs the room game by the clock. Rounds are numbered minutes, and the coach's room follows from
 * arena and round alone, so only the entries are stored. `enterRoom` checks and appends an entry
 * without touching the purse; the `onTime` callback settles it when its round is over, setting
 * `escaped` and booking the win or loss. From then on the entry appears in `lastOf` and in the
 * user's records.
 */
import { type ArenaType, getBmgConfig, getCoachRecord, getJoinRecord } from '../../src/api/club.ts'
import { moment, onTime } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { balance, earn } from '../core/money.ts'
import { PHONES, type User, userOfPhone, users } from '../core/users.ts'
import { randomFrom, slice, type World } from '../core/world.ts'
import { hasJoined } from './index.ts'

/**
 * The manager game. In each round people hide in one of six rooms; at its end the evil coach of their arena looks into
 * one, and whoever is there loses what he has put in, while the others win a little.
 */
export const ROOMS = 6
/** What is put in and what can be won, as the purses count. */
export const STAKES = {
  player: { currency: 'players', put: 100, win: 20, unit: 100 },
  star: { currency: 'stars', put: 10, win: 2, unit: 1 },
} as const
const LENGTH = 60_000
/**
 * The minute in which round 0 begins: midnight UTC on the first of January 2026.
 */
const FIRST = Date.UTC(2026, 0) / LENGTH

/** Above 0: that arena is open. */
const arenas = slice('arenas', () => ({ player_switch: 1, star_switch: 1 }))

interface Entry {
  uid: number
  arena: ArenaType
  round: number
  room: number
  /** Unknown until the round has ended. */
  escaped?: boolean
}
const entries = slice('managerEntries', (world): Entry[] => {
  const { uid } = userOfPhone(world, PHONES.secondBuyer)!
  return Array.from({ length: 46 }, (_, at) => {
    const arena = at % 3 ? 'player' : 'star'
    // From 400 rounds ago in steps of seven up to 85 rounds ago, so all of them are over.
    const round = roundOf(world) - 400 + at * 7
    const room = 1 + Math.floor(world.random() * ROOMS)
    // With the result already set, the timer passes over these entries and they move no purse.
    return { uid, arena, round, room, escaped: room !== coachRoom(arena, round) }
  })
})

/**
 * Ninety seconds after the start this is round 1, which `endOf` lets end at the full second
 * minute.
 */
export const roundOf = (world: World) => Math.floor(world.now() / LENGTH) - FIRST
const endOf = (round: number) => (round + 1 + FIRST) * LENGTH
export const nextRound = (world: World) => endOf(roundOf(world))
/**
 * The text seeds the draw, so the same arena and round give the same room wherever it is asked
 * for: at settling, in the seeded entries and in the coach's record. Changing the text would
 * change past rounds too.
 */
const coachRoom = (arena: ArenaType, round: number) => 1 + Math.floor(randomFrom(`${arena} coach ${round}`)() * ROOMS)
export const openArenas = (world: World) =>
  (['player', 'star'] as const).filter((arena) => Number(arenas(world)[`${arena}_switch`]) > 0)

export function enterRoom(world: World, user: User, arena: ArenaType, room: number): void {
  if (!hasJoined(world, user.uid)) throw refuse(400, '请先加入球星俱乐部')
  if (!openArenas(world).includes(arena)) throw refuse(400, '该场次暂未开放')
  if (!Number.isInteger(room) || room < 1 || room > ROOMS) throw refuse(400, '没有这个房间')
  // One room per arena and round; the same user may still play in the other arena at the same
  // time.
  if (entryOf(world, user, arena)) throw refuse(400, '本期已选择房间')
  const { currency, put } = STAKES[arena]
  // The stake is only checked here and not taken, so the user can spend it before the round ends.
  if (balance(user, currency) < put) throw refuse(400, arena === 'star' ? '球星值不足' : '球员不足')
  entries(world).push({ uid: user.uid, arena, round: roundOf(world), room })
}

/** What the user does in the round that is on. */
export const entryOf = (world: World, user: User, arena: ArenaType) =>
  entries(world).find((entry) => entry.uid === user.uid && entry.arena === arena && entry.round === roundOf(world))

export const lastOf = (world: World, user: User, arena: ArenaType) => ended(world, user, arena)[0]
/**
 * Compared with undefined, because false is a settled result too, namely a loss.
 */
const ended = (world: World, { uid }: User, arena: ArenaType) =>
  entries(world)
    .filter((entry) => entry.uid === uid && entry.arena === arena && entry.escaped !== undefined)
    .reverse()

onTime((world) => {
  for (const entry of entries(world)) {
    // Skips what is settled, so that nobody is paid twice, and what belongs to the round still
    // running. Rounds that passed between two calls are caught up on here.
    if (entry.escaped !== undefined || entry.round >= roundOf(world)) continue
    entry.escaped = entry.room !== coachRoom(entry.arena, entry.round)
    const user = users(world)[entry.uid]!
    const { currency, put, win } = STAKES[entry.arena]
    // Takes no more than is left: with 60 of the 100 hundredths still there, 60 are taken and the
    // purse stands at 0.
    earn(world, user, currency, entry.escaped ? win : -Math.min(put, balance(user, currency)), '篮球经理')
  }
})

answer(getBmgConfig, ({ world }) => arenas(world))

answer(getJoinRecord, ({ world, user }, { type, ...query }) => {
  // Turns purse amounts into what is shown: 20 / 100 makes 0.2 players won, while stars are
  // divided by 1.
  const { put, win, unit } = STAKES[type]
  const rows = ended(world, user, type).map(({ escaped, round }) => ({
    result: Number(escaped),
    player_value: (escaped ? win : put) / unit,
    open_time: moment(endOf(round)),
  }))
  return { list: paged(rows, query, 20), count: rows.length }
})

answer(getCoachRecord, ({ world }, { type }) => {
  const roomIn = (round: number) => coachRoom(type, round)
  // Starts with the round before the present one, so the room of the running round isn't given
  // away. The latest comes first, and the first ten serve as the short list.
  const last = Array.from({ length: 100 }, (_, at) => roundOf(world) - 1 - at)
  const list = Array.from({ length: ROOMS }, (_, at) => ({
    room_seq: at + 1,
    kill_times: last.filter((round) => roomIn(round) === at + 1).length,
  }))
  return { list, sno_list: last.slice(0, 10).map((round) => ({ room_seq: roomIn(round), game_seq: round })) }
})
