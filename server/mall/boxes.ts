import { openOwnManghe } from '../../src/api/activities.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { entriesOf, store } from '../core/holdings.ts'
import { isOfficial } from '../core/merchants.ts'
import type { World } from '../core/world.ts'
import { type Goods, mallGoods } from './goods.ts'
import { warehouseProduct } from './views.ts'

/** What a blind box may hold, the best first: chances in tenths of a percent, worth in cents from `from` on. */
const LEVELS = [
  { name: '隐藏款', probability: 5, rarity: 4, from: 20000 },
  { name: '稀有款', probability: 125, rarity: 2, from: 5000 },
  { name: '普通款', probability: 870, rarity: 0, from: 0 },
]
export const boxRates = LEVELS.map(({ name, probability }) => ({ name, probability }))

function draw(world: World): { goods: Goods; rarity: number } {
  let chance = world.random() * 1000
  const at = LEVELS.findIndex(({ probability }) => {
    chance -= probability
    return chance < 0
  })
  const { rarity, from } = LEVELS[at]!
  const below = LEVELS[at - 1]?.from ?? Number.POSITIVE_INFINITY
  const pool = mallGoods(world).filter(
    (goods) =>
      isOfficial(goods) && !goods.pieces && !goods.options.length && goods.price >= from && goods.price < below,
  )
  return { goods: pool[Math.floor(world.random() * pool.length)]!, rarity }
}

/** Opened as soon as it is paid: its contents lie in the warehouse in its place, and the buyer is shown them once. */
export function openBoxes(world: World, uid: number, num: number): void {
  for (let box = 0; box < num; box++) {
    const { goods, rarity } = draw(world)
    store(world, uid, warehouseProduct(world, goods)).box_level = rarity
  }
}

answer(openOwnManghe, ({ world, user }, id) => {
  const found = entriesOf(world, user.uid).find((entry) => entry.id === Number(id))
  if (!found) throw refuse(400, '该商品已不在仓库中')
  found.box_level = undefined
  return {}
})
