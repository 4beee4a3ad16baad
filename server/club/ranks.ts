/*
 * Works out the ranking of a week or a month from the ledger on each call, without storing it.
 * `standings` adds up the players that each user gained in the period, mixes in listed rivals with
 * a growth of their own and keeps the first twenty with any growth. The list, a user's present
 * place and his place in the finished week all come from it and so agree.
 */
import { getRankLst } from '../../src/api/club.ts'
import { answer } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { ledger, sum } from '../core/money.ts'
import { users } from '../core/users.ts'
import { hash, type World } from '../core/world.ts'
import { isIn, monthOf, type Period, weekOf } from './periods.ts'

/** Who has won the most players in a week or a month. */
interface Standing {
  /**
   * Missing for the rivals from `OTHERS`, so a search by uid doesn't hit them.
   */
  uid?: number
  nickname: string
  avatar: string
  /** In hundredths. */
  growth: number
}

const MONTH = 2
/** So many places there are. */
const PLACES = 20

/** Members whom nobody plays here: each period has its own growth for them. */
// biome-ignore format: a list
const OTHERS = [
  '晨跑的老陈', '小鱼', '北极星拆卡', '卡砖收藏家', '夜航船', '阿柚', '三分线外一步', '木棉', '第六人', '半场休息的猫',
  '南巷', '七号', '海盐味的夏天', '长镜头', '老周', '薄荷糖', '灯塔', '风驰', '云岭小苍鹭', '二十四秒', '橙汁不加冰', '雪线',
]

/**
 * The start of the period is part of the hashed text, so a rival's growth stays the same
 * throughout a period and is drawn anew for the next. It grows with the length: a remainder of 500
 * makes 560 in a week and 2240 in a month of 28 days.
 */
function others(period: Period): Standing[] {
  const weeks = (period.until - period.from) / (7 * 86_400_000)
  return OTHERS.map((nickname) => ({
    nickname,
    avatar: picture('avatar', nickname),
    growth: Math.round(weeks * (60 + (hash(`${nickname}${period.from}`) % 1900))),
  }))
}

/**
 * Only amounts above 0 count, so players lost in the same period don't lower the growth.
 */
const growthOf = (world: World, uid: number, period: Period): number =>
  sum(
    ledger(world)
      .filter((one) => one.uid === uid && one.currency === 'players' && one.amount > 0 && isIn(period, one.time))
      .map(({ amount }) => amount),
  )

/**
 * Users are put before the rivals, and as sorting is stable, a user comes first when both have the
 * same growth.
 */
function standings(world: World, period: Period): Standing[] {
  const members = Object.values(users(world)).map(({ uid, nickname, avatar }) => {
    return { uid, nickname, avatar, growth: growthOf(world, uid, period) }
  })
  return [...members, ...others(period)]
    .filter(({ growth }) => growth > 0)
    .sort((a, b) => b.growth - a.growth)
    .slice(0, PLACES)
}

const players = (growth: number) => (growth / 100).toFixed(2)
const row = ({ nickname, avatar, growth }: Standing, at: number) => ({
  rank: at + 1,
  nickname,
  avatar,
  player_num: players(growth),
})

/**
 * Gives the function and not the period, so that the caller can also ask for the one before.
 * Whatever isn't 2 means the week.
 */
const periodOf = (type: unknown) => (Number(type) === MONTH ? monthOf : weekOf)

/** The user's place, from 1; 0 without one. */
export const placeOf = (world: World, uid: number, type: 1 | 2): number =>
  standings(world, periodOf(type)(world)).findIndex((one) => one.uid === uid) + 1

/** The same in the week that is over, which doesn't change any more; `week` names it. */
export function lastPlaceOf(world: World, uid: number) {
  const week = weekOf(world, 1)
  return { week: week.from, place: standings(world, week).findIndex((one) => one.uid === uid) + 1 }
}

answer(getRankLst, ({ world, user }, { type, ...query }) => {
  const period = periodOf(type)
  const all = standings(world, period(world))
  const rank = all.findIndex(({ uid }) => uid === user.uid) + 1
  // Added up apart from the list, since a user below the twentieth place has no row there. The gap
  // shown is what he needs to pass the last row: with 560 there and 500 of his own, 560 - 500 + 1
  // = 61, or 0.61 players.
  const own = growthOf(world, user.uid, period(world))
  const name = Number(type) === MONTH ? '月榜' : '周榜'
  return {
    rank_list: paged(all.map(row), query, 15),
    last_rank_list: standings(world, period(world, 1)).slice(0, 3).map(row),
    award_image: picture('banner', `${name}奖励-前三名得签字卡 前二十名得球星值`),
    award_publicity_image: [picture('card', `${name}冠军 签字卡`), picture('box', `${name}前三名 典藏盒`)],
    my_info: {
      nickname: user.nickname,
      avatar: user.avatar,
      player_num: players(own),
      rank_status: rank ? (3 as const) : all.length ? (1 as const) : (2 as const),
      rank,
      difference_rank_num: players(Math.max(0, (all.at(-1)?.growth ?? 0) - own + 1)),
    },
  }
})
