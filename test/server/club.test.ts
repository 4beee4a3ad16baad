// @vitest-environment node
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { balance, earn, spend } from '../../server/core/money.ts'
import { PHONES, userOfPhone } from '../../server/core/users.ts'
import { resetWorld, worldOf } from '../../server/core/world.ts'
import { getJoinRecord, getStarClubHomeInfo, startGameRequest, startTrain, stopTrain } from '../../src/api/club.ts'
import { browser } from './browser.ts'

/**
 * Takes one member through the club's daily trainings and its manager game, on a clock that stands
 * still unless a test moves it. Joining with `startGameRequest` has to come first, as both
 * activities refuse whoever hasn't joined. The training is checked through the API alone, while
 * the game also needs the server's purse to set up and empty the balance.
 */
const WORLD = 'club'
const ann = browser(WORLD)
const pass = (ahead: number) => ann.post('/control/clock', { ahead })
const club = async () => (await ann.call(getStarClubHomeInfo)).data.data

// At a fixed hour, or now and then a minute or a day would end in between.
const NOON = new Date('2026-06-01T12:00:10+08:00')
afterAll(() => void vi.useRealTimers())
// Just `Date` is replaced, so real timers and network requests go on working. The time is set
// before the reset, so that the world begins at noon.
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: NOON })
  resetWorld(WORLD)
  await ann.logIn(PHONES.thirdBuyer)
})

test('a training is collected once, after its time, and a day has two', async () => {
  expect((await ann.call(startTrain)).status).toBe(400) // nobody has joined
  await ann.call(startGameRequest)
  // The sum before the training is kept, because the gain is checked as a difference.
  const before = await club()
  expect(before).toMatchObject({ start_status: 1, player_num: 1, train_status: 0 })

  await ann.call(startTrain)
  // Stopping too early collects nothing, and the training goes on.
  expect((await ann.call(stopTrain)).message).toBe('训练还未结束')
  await pass(60)
  expect(await club()).toMatchObject({ train_status: 1, train_remain_time: 0 })
  const { train_point, train_critical_point, continue_train } = (await ann.call(stopTrain)).data.data
  // 1 means that another training is left today. The second one answers 0 below, the status
  // becomes 2 and a third start is refused.
  expect(continue_train).toBe(1)
  const gain = Number(train_point) + Number(train_critical_point)
  expect(await club()).toMatchObject({ star_point_sum: Number(before.star_point_sum) + gain, star_point_today: gain })
  expect((await ann.call(stopTrain)).status).toBe(400)

  await ann.call(startTrain)
  await pass(120)
  expect((await ann.call(stopTrain)).data.data.continue_train).toBe(0)
  expect((await club()).train_status).toBe(2)
  expect((await ann.call(startTrain)).status).toBe(400)
  // A day later a training can be started again, and the points of today count from zero.
  await pass(86_400)
  expect(await club()).toMatchObject({ train_status: 0, star_point_today: 0 })
})

test('a round of the manager game ends in the records and in the purse', async () => {
  // Talks to the game's own address, which takes the token in the body. The default token is read
  // at each call, and a call without a room just asks for the state.
  const play = async (more: object, token = ann.token) => {
    const reply = await ann.request(`/outside/games/${WORLD}`, {
      method: 'POST',
      body: JSON.stringify({ token, ...more }),
    })
    return reply.json()
  }
  expect(await play({}, 'unknown')).toEqual({ problem: '请先登录' })
  expect((await play({ room: 3 })).problem).toBe('请先加入球星俱乐部')
  await ann.call(startGameRequest)
  expect((await play({ room: 7 })).problem).toBe('没有这个房间')

  const world = worldOf(WORLD)
  const user = userOfPhone(world, PHONES.thirdBuyer)!
  // The purse counts in hundredths: 900 are 9 players, and with the one from joining that makes
  // the 10 expected below.
  earn(world, user, 'players', 900, '测试')
  let players = 10
  const results = new Set<unknown>()
  // How a round ends isn't known beforehand, so rounds are played until both a win and a loss have
  // been seen.
  for (let round = 1; results.size < 2; round++) {
    expect(await play({ room: 3 })).toMatchObject({ room: 3, players })
    expect((await play({ room: 4 })).problem).toBe('本期已选择房间')
    await pass(round * 60)
    const { list, count } = (await ann.call(getJoinRecord, { type: 'player', page: 1, limit: 20 })).data
    expect(count).toBe(round)
    const { result, player_value } = list[0]!
    results.add(result)
    // A win adds 0.2 and a loss takes 1, so 10 becomes 10.2 or 9. Rounding to one decimal keeps
    // the error of binary fractions from adding up over the rounds.
    players = Math.round((players + (result ? 0.2 : -1)) * 10) / 10
    expect(player_value).toBe(result ? 0.2 : 1)
    expect((await play({})).players).toBe(players)
  }
  // Takes exactly what is left, so that the next choice of a room fails for want of players.
  spend(world, user, 'players', balance(user, 'players'), '测试')
  expect((await play({ room: 1 })).problem).toBe('球员不足')
  expect((await ann.call(getJoinRecord, { type: 'star', page: 1, limit: 20 })).data.count).toBe(0)
})
