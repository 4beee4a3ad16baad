/*
 * Turns a user's players into stars through timed trainings, and gathers the club's home page.
 * `startTrain` sets `ends` in the day's record; once that time has passed, `stopTrain` clears it,
 * books the stars and lets `shareGain` pay the inviters. Both get the record from `todays`, which
 * also starts the count afresh on a new day. The home page reads the same state, together with
 * ranks, shares and the offer for binding an inviter.
 */
import { getPlayMethod, getStarClubHomeInfo, type StarClubHomeInfo, startTrain, stopTrain } from '../../src/api/club.ts'
import { day, secondsTo } from '../core/clock.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { picture } from '../core/lists.ts'
import { balance, earn, sum } from '../core/money.ts'
import type { User } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { hasJoined } from './index.ts'
import { BIND_AWARD, bondOf, invited, shareGain, shares } from './invitations.ts'
import { placeOf } from './ranks.ts'
import { TRAINING, trainingGains } from './records.ts'
import { nextRound } from './rounds.ts'
import { hasReward } from './tasks.ts'

/** How a training goes; `/control/set` changes it. */
export const trainingRules = slice('trainingRules', () => ({ seconds: 60, perDay: 2, perPlayer: 10 }))

/** `ends` while one is under way, or waits for its star values to be collected. */
interface Training {
  day: string
  /**
   * Trainings collected on this day; one that is started but not collected isn't counted yet.
   */
  done: number
  ends?: number
}
const trainings = slice('trainings', (): Record<number, Training> => ({}))

function todays(world: World, uid: number): Training {
  const known = trainings(world)[uid]
  const today = day(world.now())
  // A new day resets the count but carries `ends` over, so a training begun before midnight can
  // still be collected. It then counts towards the new day.
  if (!known || known.day !== today) trainings(world)[uid] = { day: today, done: 0, ends: known?.ends }
  // This is the stored record itself, which the callers change in place.
  return trainings(world)[uid]!
}

const METHOD = ['每天开启训练', '收取球星值', '邀请好友一起练'].map((name) => picture('head', `球星俱乐部玩法-${name}`))
const playersOf = (user: User) => balance(user, 'players') / 100
/**
 * Rounded down: 125 hundredths are 1.25 players, and at 10 stars each they bring 12.
 */
const gainOf = (world: World, user: User) => Math.floor(playersOf(user) * trainingRules(world).perPlayer)

/** What came in today, of the same rows that the records show. */
function todaysStars(world: World, uid: number, rows: { uid: number; time: number; amount: number }[]): number {
  const today = day(world.now())
  return sum(rows.filter((row) => row.uid === uid && day(row.time) === today).map(({ amount }) => amount))
}

/** Until when each user is offered players for binding an inviter. */
const offers = slice('bindOffers', (): Record<number, number> => ({}))
const OFFERED_FOR = 3 * 86_400_000

function offerOf(world: World, uid: number) {
  if (bondOf(world, uid)) return { invite_status: 3 }
  // The three days begin when the user first opens the home page without a bond. Later visits keep
  // that deadline, even when it has passed.
  offers(world)[uid] ??= world.now() + OFFERED_FOR
  const bind_remain_time = secondsTo(world, offers(world)[uid]!)
  return { invite_status: bind_remain_time ? 1 : 2, bind_remain_time, bind_award: BIND_AWARD / 100 }
}

answer(getStarClubHomeInfo, { guest: true }, ({ world, user }) => {
  // What a guest sees. For a user it is spread first, so the fields after it replace these values.
  const visitor = { start_status: 0, player_num: 0, train_status: 0, invite_status: 3, play_method: METHOD } as const
  if (!user) return { data: visitor as Partial<StarClubHomeInfo> }
  const { uid } = user
  const { seconds, perDay } = trainingRules(world)
  // As long as `ends` is set, `train_status` is 1, also when the time is up and the stars wait to
  // be collected.
  const { done, ends } = todays(world, uid)
  const record: Partial<StarClubHomeInfo> = {
    ...visitor,
    ...offerOf(world, uid),
    start_status: Number(hasJoined(world, uid)),
    player_num: playersOf(user),
    train_status: ends ? 1 : done < perDay ? 0 : 2,
    train_remain_time: ends ? secondsTo(world, ends) : 0,
    train_total_time: seconds,
    week_status: 1,
    month_status: 1,
    week_rank: placeOf(world, uid, 1),
    month_rank: placeOf(world, uid, 2),
    star_point_will: gainOf(world, user) * perDay,
    star_point_sum: balance(user, 'stars'),
    star_point_today: todaysStars(world, uid, trainingGains(world)),
    friend_point_today: todaysStars(world, uid, shares(world)),
  }
  return { data: record }
})

answer(getPlayMethod, { guest: true }, ({ world, user }) => ({
  data: {
    invite_num: invited(world, user?.uid).length,
    manager_time: secondsTo(world, nextRound(world)),
    is_exchangeable: Number(Boolean(user && hasReward(world, user.uid))),
  },
}))

answer(startTrain, ({ world, user }) => {
  if (!hasJoined(world, user.uid)) throw refuse(400, '请先点击开启活动参加哦~')
  if (playersOf(user) <= 0) throw refuse(400, '你已失去所有球员，可通过任务重新获得')
  const training = todays(world, user.uid)
  const { seconds, perDay } = trainingRules(world)
  // Holds for a finished training as well: its stars must be collected before the next one can
  // start.
  if (training.ends) throw refuse(400, '球员正在训练中')
  if (training.done >= perDay) throw refuse(400, '今日训练已完成，明天再来吧')
  training.ends = world.now() + seconds * 1000
  return { data: {} }
})

answer(stopTrain, ({ world, user }) => {
  const training = todays(world, user.uid)
  if (!training.ends) throw refuse(400, '当前没有可领取的球星值')
  if (training.ends > world.now()) throw refuse(400, '训练还未结束')
  // Counts the players held at collection, not at the start, so a win or loss in between changes
  // the gain.
  const train_point = gainOf(world, user)
  // About every second time there is a bonus of 30 per cent, rounded up: 12 stars bring 4 more, 16
  // in all.
  const train_critical_point = world.random() < 0.5 ? Math.ceil(train_point * 0.3) : 0
  // Ends the training, so that another call is refused and the stars can't be collected twice.
  training.ends = undefined
  training.done++
  const gain = train_point + train_critical_point
  earn(world, user, 'stars', gain, TRAINING)
  // Reckoned from the gain with its bonus and not taken from the user: of 16 stars the inviter
  // gets 1, and the one above him 0 after rounding down.
  shareGain(world, user, gain)
  // Asked after the count went up: with two a day it is 1 after the first training and 0 after the
  // second.
  const continue_train = Number(training.done < trainingRules(world).perDay)
  return { data: { train_point, train_critical_point, continue_train, player_num: playersOf(user) } }
})
