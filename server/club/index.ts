import { startGameRequest } from '../../src/api/club.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { PHONES, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** What the star club knows of a user. Players can be won before joining, and count in hundredths. */
export interface Member {
  joined?: true
  players: number
}

const AT_ONCE = 1
const SEEDED = { secondBuyer: 6, thirdBuyer: 24.6, fourthBuyer: 3.4, merchant: 11, editor: 1, secondEditor: 0 }

export const members = slice('members', (world): Record<number, Member> => {
  const seeded = Object.entries(SEEDED).map(([who, players]) => {
    const { uid } = userOfPhone(world, PHONES[who as keyof typeof SEEDED])!
    return [uid, { joined: true, players }]
  })
  return Object.fromEntries(seeded)
})

export const hasJoined = (world: World, uid = 0) => Boolean(members(world)[uid]?.joined)
export const playersOf = (world: World, uid = 0) => members(world)[uid]?.players ?? 0

/** Gives players, or takes them with an amount below 0. */
export function addPlayers(world: World, uid: number, amount: number): void {
  const players = Math.round((playersOf(world, uid) + amount) * 100) / 100
  members(world)[uid] = { ...members(world)[uid], players: Math.max(0, players) }
}

answer(startGameRequest, ({ world, user: { uid } }) => {
  if (hasJoined(world, uid)) throw refuse(400, '游戏已经开始')
  addPlayers(world, uid, AT_ONCE)
  members(world)[uid]!.joined = true
})
