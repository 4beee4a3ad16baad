import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { shuffled } from '../breaks/seed.ts'
import { NICKNAMES } from '../breaks/shopwindow.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { cents, sum } from '../core/money.ts'
import { players } from '../core/names.ts'
import { PHONES, type User, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import type { PoolPrize } from '../draws/pools.ts'
import type { DrawOffer } from '../draws/sales.ts'

/** Team breaks: each runs period after period, and a period has as many numbered boxes as tickets. */
export interface Ticket {
  /** 0: one of the many others. */
  uid: number
  nickname: string
  avatar: string
  /** 0 until one is chosen. */
  box: number
  /** When chance chooses in the buyer's place. */
  until: number
  /** What the box held, once the period is drawn: a prize's `product_id`, -1 for nothing. */
  won?: number
}

export interface Period {
  schedule_id: number
  number: number
  ends: number
  state: 'open' | 'drawn' | 'cancelled'
  /** When the last box was taken; 0 before. */
  full: number
  /** When it was drawn or called off. */
  closed: number
  tickets: Ticket[]
  /** Who has been shown his prizes. */
  seen: number[]
}

export interface Team extends Omit<DrawOffer, 'schedule_id' | 'left'> {
  /** One entry for each kind; together they are as many as there are boxes. */
  prizes: PoolPrize[]
  /** The latest first: that one is on sale. */
  periods: [Period, ...Period[]]
}

interface Plan extends Partial<Pick<Team, 'firstPrice' | 'limit' | 'luckyDiscount' | 'mer_id'>> {
  name: string
  price: number
  total: number
  sold: number
  /** The levels of its prizes; the other boxes are empty. */
  levels: string
}

const PLANS: Plan[] = [
  { name: '小车队 · 星河 6 人车 满员即拆', price: 66, total: 6, sold: 3, levels: 'ABCDEF', mer_id: OFFICIAL_SHOP },
  { name: '小车队 · 焰火 10 人车 人人有编号卡', price: 45, total: 10, sold: 3, levels: 'ABCDDEEFFF', firstPrice: 990 },
  { name: '小车队 · 鎏金 4 人车 高端单盒五张', price: 499, total: 4, sold: 3, levels: 'AB', limit: 1 },
  { name: '小车队 · 脉冲 8 人车 全明星原箱', price: 58, total: 8, sold: 3, levels: 'ABCDE', limit: 4 },
  { name: '小车队 · 玄武 5 人车 切片专版', price: 268, total: 5, sold: 2, levels: 'ABC', luckyDiscount: 500 },
  {
    name: '小车队 · 极昼 Daybreak 24 人大车 新秀签字与球衣切片混装原箱 首发第一期',
    price: 19.9,
    total: 24,
    sold: 0,
    levels: 'ABBCCCDDDDEEEEEE',
  },
]

const FINISHES: Record<string, [finish: string, points: number]> = {
  A: ['签字切片 1/1', 0],
  B: ['金折射 签字', 2400],
  C: ['紫折射 /99', 800],
  D: ['蓝折射 /199', 260],
  E: ['银折射', 90],
  F: ['新秀卡 RC', 30],
}
const FIRST_TEAM = 3601
const HOUR = 3_600_000
/** A period that isn't full by then is paid back. */
export const PERIOD = 24 * HOUR

function prizesOf(team: number, total: number, levels: string): PoolPrize[] {
  const letters = [...new Set(levels)]
  const prizes = letters.map((letter, at): PoolPrize => {
    const player = players[(team * 29 + at * 7) % players.length]!
    const [finish, points] = FINISHES[letter]!
    const name = `${player.name} ${player.team.name} ${finish}`
    const count = levels.split(letter).length - 1
    const product_id = (FIRST_TEAM + team) * 100 + at
    return { product_id, level: `${letter}赏`, name, image: picture('card', name), points, total: count, left: count }
  })
  const blanks = total - sum(prizes.map(({ total: count }) => count))
  const blank = { product_id: -1, level: '空门', name: '', image: '', points: 0, total: blanks, left: blanks }
  return blanks ? [...prizes, blank] : prizes
}

export const prizeOf = ({ prizes }: Team, { won }: Ticket) => prizes.find(({ product_id }) => product_id === won)!
export const freeBoxes = ({ total }: Team, { tickets }: Period) =>
  Array.from({ length: total }, (_, index) => index + 1).filter((box) => !tickets.some((ticket) => ticket.box === box))

export const ticketOf = ({ uid, nickname, avatar }: User, until: number): Ticket => ({
  uid,
  nickname,
  avatar,
  until,
  box: 0,
})

/** One of the others buys, and takes any box. */
export function addOther(world: World, team: Team, period: Period): void {
  const nickname = NICKNAMES[Math.floor(world.random() * NICKNAMES.length)]!
  const [box = 0] = shuffled(world.random, freeBoxes(team, period))
  period.tickets.push({ uid: 0, nickname, avatar: picture('avatar', nickname), box, until: 0 })
}

/** Every box gets one of the prizes. */
export function fillBoxes(world: World, { prizes }: Team, period: Period, time: number): void {
  const lots = prizes.flatMap(({ product_id, total }) => Array<number>(total).fill(product_id))
  for (const [at, won] of shuffled(world.random, lots).entries()) period.tickets[at]!.won = won
  Object.assign(period, { state: 'drawn', closed: time })
}

export const newPeriod = (world: World, number: number, ends = world.now() + PERIOD): Period => ({
  schedule_id: world.id('period'),
  number,
  ends,
  state: 'open',
  full: 0,
  closed: 0,
  tickets: [],
  seen: [],
})

export const teams = slice('teams', (world): Record<number, Team> => {
  const all = PLANS.map(({ name, price, total, sold, levels, ...more }, index): Team => {
    const current = newPeriod(world, sold ? 12 + index * 7 : 1, world.now() + (5 + index * 3) * HOUR)
    const team: Team = {
      product_id: FIRST_TEAM + index,
      product_type: PRODUCT_TYPE.teamBreak,
      mer_id: SHOP_IDS[(index * 3 + 1) % SHOP_IDS.length]!,
      image: picture('box', name),
      price: cents(price),
      prizes: prizesOf(index, total, levels),
      periods: [current],
      name,
      total,
      ...more,
    }
    for (let ticket = 0; ticket < sold; ticket++) addOther(world, team, current)
    for (let ago = 1; ago <= 3 && sold; ago++) team.periods.push(earlier(world, team, current.number - ago, ago))
    return team
  })
  return Object.fromEntries(all.map((team) => [team.product_id, team]))
})

/** A period of before: some found too few people. The first buyer was in two of them. */
function earlier(world: World, team: Team, number: number, ago: number): Period {
  const time = world.now() - (ago * 17 + (team.product_id % 5)) * HOUR
  const period = newPeriod(world, number, time)
  const isCancelled = ago === 1 + (team.product_id % 4)
  for (let ticket = isCancelled ? 2 : 0; ticket < team.total; ticket++) addOther(world, team, period)
  const buyer = userOfPhone(world, PHONES.buyer)
  if (buyer && team.product_id === FIRST_TEAM + 3) {
    for (const ticket of period.tickets.slice(0, 3)) Object.assign(ticket, { ...ticketOf(buyer, 0), box: ticket.box })
    if (!isCancelled) period.seen.push(buyer.uid)
  }
  if (isCancelled) Object.assign(period, { state: 'cancelled', closed: time })
  else fillBoxes(world, team, period, time)
  return period
}

export const teamOf = (world: World, id: unknown): Team | undefined => teams(world)[Number(id)]
/** A team and one of its periods. */
export function periodOf(world: World, id: unknown): [Team, Period] | undefined {
  for (const team of Object.values(teams(world))) {
    const period = team.periods.find(({ schedule_id }) => schedule_id === Number(id))
    if (period) return [team, period]
  }
  return undefined
}
/** Every period that the user has tickets for, the latest first. */
export const periodsWith = (world: World, uid: number) =>
  Object.values(teams(world))
    .flatMap((team) => team.periods.map((period) => ({ team, period, own: ticketsOf(period, uid) })))
    .filter(({ own }) => own.length)
    .sort((a, b) => b.period.closed - a.period.closed)
export const ticketsOf = ({ tickets }: Period, uid = 0) => (uid ? tickets.filter((ticket) => ticket.uid === uid) : [])
