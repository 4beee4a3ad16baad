/*
 * Keeps the uids of those who have joined and greets each newcomer once with a gift of players;
 * entering a room and starting a training both ask `hasJoined` first.
 */
import { startGameRequest } from '../../src/api/club.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { earn } from '../core/money.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/**
 * In hundredths of a player, so one whole player.
 */
const WELCOME = 100

/** Who has joined the star club. */
const members = slice(
  'members',
  (world): Record<number, true> =>
    Object.fromEntries([PHONES.buyer, PHONES.secondBuyer].map((phone) => [userOfPhone(world, phone)!.uid, true])),
)
export const hasJoined = (world: World, uid: number) => uid in members(world)

answer(startGameRequest, ({ world, user }) => {
  if (hasJoined(world, user.uid)) throw refuse(400, '游戏已经开始')
  members(world)[user.uid] = true
  earn(world, user, 'players', WELCOME, '加入球星俱乐部')
})
