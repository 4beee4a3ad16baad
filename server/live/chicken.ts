/*
 * Makes up one chicken box with two groups and five rounds, and finds boxes, groups and rounds by
 * their numbers. Teams are drawn with `world.random`, while people, levels and ids follow from
 * positions in the lists above. The finders all search the `chickenBoxes` slice and give undefined
 * for a number that isn't there.
 */
import { picture } from '../core/lists.ts'
import { STAFFED_SHOP } from '../core/merchants.ts'
import { teams } from '../core/names.ts'
import { slice, type World } from '../core/world.ts'
import { LIVE_FILM } from '../files/film.ts'
import type { ChickenBox, Group, Round } from './records.ts'

/** One chicken box with a group that is over and one under way, for the panels of its lives and recordings. */

const HOUR = 3_600_000
const NAMES = ['卡友老杨', '小鹿', '一张入魂', '湖人总冠军', '阿树收卡', '南', '晚风', '拆卡的小满']
const LEVELS = ['A赏', '吃鸡票', '未中卡', '未中卡', '吃鸡票', '未中卡']
const [FIRST_PRODUCT, FIRST_GROUP, FIRST_ROUND] = [3001, 401, 4011]

export const chickenBoxes = slice('chickenBoxes', (world): ChickenBox[] => {
  const team = () => teams[Math.floor(world.random() * teams.length)]!.name
  const key = () => `${team()}/${team()}`
  const person = (index: number) => {
    const nickname = NAMES[index % NAMES.length]!
    return { nickname, avatar: picture('avatar', nickname) }
  }
  // `id` runs on across both groups, `number` starts again in each: `round(4, 4, 1, 12)` becomes
  // schedule 4015, `round(0, 1, 3, 0)` becomes 4011. A higher `id` is also an hour later: 4011
  // sold out 20 hours ago and was recorded 18 hours ago, 4012 19 and 17.
  const round = (id: number, number: number, status: Round['status'], left: number): Round => ({
    group_schedule_id: FIRST_ROUND + id,
    number,
    status,
    total: 12,
    left,
    soldOut: world.now() - (20 - id) * HOUR,
    recording: status === 3 ? { url: LIVE_FILM, time: world.now() - (18 - id) * HOUR } : undefined,
    draws: LEVELS.map((level, index) => {
      const keys = [key(), key()]
      // Adding `id` lets each round begin with another person. What is won is the first team of
      // the first key, so "A/B" gives "A".
      return { ...person(index + id), level, keys, won: level === '未中卡' ? '' : keys[0]!.split('/')[0]! }
    }),
  })
  const finals = [0, 1, 2].map((index) => {
    // Only the first finalist wins, and his winning team stands first of his two; the others get
    // two drawn teams.
    const won = index ? '' : team()
    return { ...person(index), teams: [won || team(), team()], won }
  })
  const name = '吃鸡福盒 · 晶耀 Lumina 冠军夜'
  return [
    {
      product_id: FIRST_PRODUCT,
      product_type: 8,
      mer_id: STAFFED_SHOP,
      name,
      image: picture('box', name),
      prize: picture('card', '雾城灯塔 金折射'),
      groups: [
        {
          fleet_group_id: FIRST_GROUP + 1,
          number: 4,
          status: 2,
          rounds: [round(4, 4, 1, 12), round(3, 3, 2, 0), round(2, 2, 2, 0), round(1, 1, 3, 0)],
          finals: [],
        },
        { fleet_group_id: FIRST_GROUP, number: 3, status: 5, rounds: [round(0, 1, 3, 0)], finals },
      ],
    },
  ]
})

/**
 * `Number` lets the id come as text; a missing one becomes NaN, which equals nothing.
 */
export const boxOf = (world: World, id: unknown) =>
  chickenBoxes(world).find(({ product_id }) => product_id === Number(id))

export const groupOf = (world: World, id: unknown) =>
  chickenBoxes(world)
    .flatMap(({ groups }) => groups)
    .find(({ fleet_group_id }) => fleet_group_id === Number(id))

/**
 * Schedule ids don't repeat from one group to the next, so the first match is the only one.
 */
export function roundOf(world: World, id: unknown): { box: ChickenBox; group: Group; round: Round } | undefined {
  for (const box of chickenBoxes(world))
    for (const group of box.groups)
      for (const round of group.rounds) if (round.group_schedule_id === Number(id)) return { box, group, round }
  return undefined
}
