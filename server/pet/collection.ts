/*
 * Turns a table of cheer squads into records and draws one by weight. The table's order matters:
 * ids, places within a level and the steps of the draw all follow from it.
 */
import type { PetLevel } from '../../src/api/draws.ts'
import { picture } from '../core/lists.ts'
import { sum } from '../core/money.ts'
import type { World } from '../core/world.ts'

/** The cheer squads that a blessing can bring. */
export interface Squad {
  id: number
  pet_name: string
  pet_level: PetLevel
  /**
   * Place within its level, from 0: 铁壁犀, the third SR, has 2.
   */
  pet_sort: number
  /** The chances of all of them make 1. */
  weight_rate: number
  cheer_value: number
  pet_prayer: string
  image: string
}

// biome-ignore format: a table
const SQUADS: [level: PetLevel, name: string, percent: number, cheer: number, prayer: string][] = [
  ['SSR', '金焰狮王', 1, 99, '逢抽必中'],
  ['SSR', '月华灵狐', 2, 96, '好运连连，好事成双'],
  ['SR', '雷鸣鹰', 3, 88, '一发入魂'],
  ['SR', '极光鹿', 4, 85, '签字切片都归我'],
  ['SR', '铁壁犀', 5, 81, '稳稳的幸福'],
  ['S', '追风豹', 6, 76, '手气爆棚'],
  ['S', '晨露兔', 7, 72, '开门见喜'],
  ['S', '磐石熊', 7, 70, '心想事成'],
  ['A', '橘座猫', 8, 64, '喵到成功'],
  ['A', '闪电犬', 10, 61, '旺旺旺旺'],
  ['A', '雪团企鹅', 10, 58, '慢慢来会更好的'],
  ['B', '竹叶熊猫', 12, 45, '平安喜乐'],
  ['B', '麦芒仓鼠', 12, 42, '小有收获'],
  ['B', '荷塘蛙', 13, 38, '呱呱叫好'],
]

/**
 * Ids count up from 901 by row, so a row put in between would shift those that users' collections
 * refer to.
 */
export const squads: Squad[] = SQUADS.map(([pet_level, pet_name, percent, cheer_value, pet_prayer], at) => ({
  id: 901 + at,
  pet_name,
  pet_level,
  cheer_value,
  pet_prayer,
  pet_sort: SQUADS.slice(0, at).filter(([level]) => level === pet_level).length,
  weight_rate: percent / 100,
  image: picture('pet', pet_name),
}))

export const squadOf = (id: number): Squad | undefined => squads.find((squad) => squad.id === id)

/**
 * Takes the first squad whose running total exceeds the number: 0.025 passes 0.01 and 0.03 and
 * stops at 0.06, 雷鸣鹰. The fallback covers totals that rounding leaves just below 1.
 */
export function chance(world: World): Squad {
  const number = world.random()
  return (
    squads.find((_, at) => number < sum(squads.slice(0, at + 1).map(({ weight_rate }) => weight_rate))) ?? squads[0]!
  )
}
