import { getStarClubHomeInfo, type StarClubHomeInfo, startGameRequest } from '../../src/api/club.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { slice } from '../core/world.ts'

/** Who has joined the star club; its games come with their screens. */
const members = slice('members', (): Record<number, true> => ({}))

answer(getStarClubHomeInfo, { guest: true }, ({ world, user }) => {
  const start_status = Number(Boolean(user && members(world)[user.uid]))
  return { data: { start_status, player_num: 0, train_status: 0 } as StarClubHomeInfo }
})

answer(startGameRequest, ({ world, user }) => {
  if (members(world)[user.uid]) throw refuse(400, '游戏已经开始')
  members(world)[user.uid] = true
})
