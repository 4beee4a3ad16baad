import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { shuffled } from '../breaks/seed.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import { cents, sum } from '../core/money.ts'
import { players } from '../core/names.ts'
import { slice, type World } from '../core/world.ts'
import type { DrawOffer } from './sales.ts'

/** Pools of prizes in lettered levels. A draw takes one out; the level "空门" has nothing in it. */
export interface PoolPrize {
  /** -1: a blank. */
  product_id: number
  level: string
  name: string
  image: string
  /** What the warehouse gives for it; 0: it can't be exchanged. */
  points: number
  total: number
  left: number
}

export interface Pool extends Omit<DrawOffer, 'total' | 'left'> {
  prizes: PoolPrize[]
  /** So many draws earn one progress prize; 0: there is none. */
  progressRate: number
  progress: number
  hasBooks: boolean
  /** A picture over the button for a single draw. */
  bubble: string
  hasGift: boolean
}

interface Plan
  extends Partial<Pick<Pool, 'firstPrice' | 'limit' | 'luckyDiscount' | 'hasBooks' | 'bubble' | 'hasGift'>> {
  name: string
  price: number
  total: number
  left: number
  blanks?: number
  progress?: [made: number, rate: number]
  mer_id?: number
}

const PLANS: Plan[] = [
  { name: '一番赏 · 极昼新秀之星 A赏签字球衣', price: 39, total: 80, left: 47, progress: [7, 10], luckyDiscount: 300 },
  { name: '一番赏 · 金冠典藏 最后赏整箱原盒', price: 99, total: 60, left: 12, limit: 8, mer_id: SHOP_IDS[3] },
  { name: '一番赏 · 冠军嘉年华 抽抽有折射', price: 59, total: 70, left: 55, firstPrice: 990, bubble: 'lucky' },
  { name: '一番赏 · 签字球衣 五款任中其一', price: 188, total: 50, left: 31, blanks: 12, progress: [3, 5] },
  { name: '一番赏 · 复古传奇 元老签字回归', price: 29, total: 90, left: 66, hasBooks: true, luckyDiscount: 120 },
]

/** Level, kinds of prizes, so many of each, points for one, and what its cards are called. The last level takes the rest. */
const LEVELS: [level: string, kinds: number, each: number, points: number, finish: string][] = [
  ['A赏', 1, 1, 0, '签字切片 1/1'],
  ['B赏', 2, 1, 3000, '金折射 签字'],
  ['C赏', 2, 2, 900, '紫折射 /99'],
  ['D赏', 3, 3, 300, '蓝折射 /199'],
  ['E赏', 3, 5, 120, '银折射'],
  ['F赏', 4, 0, 40, '新秀卡 RC'],
]
const FIRST_POOL = 3501

function prizesOf(index: number, total: number): PoolPrize[] {
  const before = sum(LEVELS.map(([, kinds, each]) => kinds * each))
  const plans = LEVELS.flatMap(([level, kinds, each, points, finish]) =>
    Array.from({ length: kinds }, (_, kind) => {
      const rest = total - before
      const count = each || Math.floor(rest / kinds) + (kind < rest % kinds ? 1 : 0)
      return { level, points, finish, count }
    }),
  )
  return plans.map(({ level, points, finish, count }, at) => {
    const player = players[(index * 37 + at * 3) % players.length]!
    const name = `${player.name} ${player.team.name} ${finish}`
    const product_id = (FIRST_POOL + index) * 100 + at
    return { product_id, level, name, image: picture('card', name), points, total: count, left: count }
  })
}

const blank = (total: number): PoolPrize => ({
  product_id: -1,
  level: '空门',
  name: '',
  image: '',
  points: 0,
  total,
  left: total,
})

export const pools = slice('pools', (world): Record<number, Pool> => {
  const all = PLANS.map((plan, index): Pool => {
    const { name, price, total, left, blanks = 0, progress: [progress, progressRate] = [0, 0], ...more } = plan
    const pool: Pool = {
      product_id: FIRST_POOL + index,
      product_type: PRODUCT_TYPE.prizeDraw,
      schedule_id: 0,
      mer_id: OFFICIAL_SHOP,
      image: picture('box', name),
      price: cents(price),
      prizes: [...prizesOf(index, total - blanks), ...(blanks ? [blank(blanks)] : [])],
      name,
      progress,
      progressRate,
      hasBooks: false,
      bubble: '',
      hasGift: false,
      ...more,
    }
    for (const lot of shuffled(world.random, lotsOf(pool)).slice(0, total - left)) lot.left -= 1
    return pool
  })
  return Object.fromEntries(all.map((pool) => [pool.product_id, pool]))
})

/** One entry for each draw that is still in it. */
export const lotsOf = ({ prizes }: Pool): PoolPrize[] =>
  prizes.flatMap((prize) => Array<PoolPrize>(prize.left).fill(prize))

export const totalOf = ({ prizes }: Pool) => sum(prizes.map(({ total }) => total))
/** How likely it is to draw one of `count` lots out of `all`, in percent. */
export const chanceOf = (count: number, all: number) => (all ? (100 * count) / all : 0)
export const realPrizes = ({ prizes }: Pool) => prizes.filter(({ product_id }) => product_id > 0)

export const poolOf = (world: World, id: unknown): Pool | undefined => pools(world)[Number(id)]
export const prizeOf = (world: World, id: unknown) => {
  const pool = poolOf(world, Math.floor(Number(id) / 100))
  return pool?.prizes.find(({ product_id }) => product_id === Number(id))
}
