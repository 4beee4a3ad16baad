/*
 * Keeps three starting boxes in short form and expands each into a full ChickenBox. boxOfPlan
 * works out ids, pictures and prices and asks prizeOf for the prizes, but leaves `groups` empty.
 * `over` and `left` are stripped on the way, so whoever creates the groups has to read them from
 * the plan itself.
 */
import { DRAW_TYPE, PRODUCT_TYPE } from '../../src/api/codes.ts'
import { picture } from '../core/lists.ts'
import { OFFICIAL_SHOP, SHOP_IDS, STAFFED_SHOP } from '../core/merchants.ts'
import { cents } from '../core/money.ts'
import { players } from '../core/names.ts'
import type { ChickenBox, Prize } from './records.ts'

/** The boxes that the world starts with. Everything here is made up. */

interface Plan extends Pick<ChickenBox, 'name' | 'mer_id' | 'drawType' | 'draws' | 'rounds' | 'firstPrice' | 'limit'> {
  /**
   * In whole units: 49 becomes 4900 cents in boxOfPlan. `firstPrice` is copied as it stands, so it
   * has to be in cents already.
   */
  price: number
  /** Rounds of the group on sale that are over, and draws that the one on sale has left. */
  over: number
  left: number
}

export const PLANS: Plan[] = [
  {
    name: '吃鸡福盒 · 晶耀 Lumina 冠军夜',
    mer_id: STAFFED_SHOP,
    drawType: DRAW_TYPE.live,
    price: 49,
    draws: 12,
    rounds: 4,
    over: 2,
    left: 5,
  },
  {
    name: '吃鸡福盒 · 十强争霸',
    mer_id: OFFICIAL_SHOP,
    drawType: DRAW_TYPE.atOnce,
    price: 35,
    draws: 20,
    rounds: 10,
    over: 8,
    left: 13,
    firstPrice: 990,
  },
  {
    name: '吃鸡福盒 · 决赛圈 签字球衣与限编切片全系列收藏纪念版',
    mer_id: SHOP_IDS[3]!,
    drawType: DRAW_TYPE.atOnce,
    price: 88,
    draws: 8,
    rounds: 2,
    over: 0,
    left: 6,
    limit: 4,
  },
]

/**
 * The index in PLANS is added to this, so moving a plan changes its product, group and round ids.
 */
export const FIRST_PRODUCT = 3001

/**
 * Two digits of the id are left for `at`: product 3001 gets 300101 and 300102 for the final draw
 * and 300111 to 300113 for the rounds, so the two lists share no id.
 */
export function prizeOf(product: number, at: number, finish: string, points: number): Prize {
  const player = players[(product * 31 + at * 7) % players.length]!
  const name = `${player.name} ${player.team.name} ${finish}`
  return { product_id: product * 100 + at, name, image: picture('card', name), points }
}

export function boxOfPlan({ over: _, left: __, ...plan }: Plan, index: number): ChickenBox {
  const product_id = FIRST_PRODUCT + index
  return {
    ...plan,
    product_id,
    product_type: PRODUCT_TYPE.chickenBox,
    image: picture('box', plan.name),
    price: cents(plan.price),
    finals: [prizeOf(product_id, 1, '签字切片 1/1', 0), prizeOf(product_id, 2, '金折射 /10', 4800)],
    prizes: ['紫折射 /99', '蓝折射 /199', '银折射'].map((finish, at) => prizeOf(product_id, 11 + at, finish, 300)),
    groups: [],
  }
}
