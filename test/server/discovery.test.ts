// @vitest-environment node
import { expect, test } from 'vitest'
import { breaks } from '../../server/breaks/state.ts'
import { resetWorld } from '../../server/core/world.ts'
import { analyzesPassphrase, generateBoardWord } from '../../src/api/breaks.ts'
import { requestSearchData } from '../../src/api/home.ts'
import { getLiveHomeLstData } from '../../src/api/live.ts'
import { messageHome } from '../../src/api/service.ts'
import { browser } from './browser.ts'

const world = resetWorld('discovery')!
const { call } = browser('discovery')
const find = async (keyword: string) =>
  (await call(requestSearchData, { type: '5', keyword, is_more_data: 1, page: 1, limit: 100 })).data

test('a search knows what is in a box, in any order and whatever the capitals', async () => {
  const [product] = breaks(world)
  const { player, kind } = product!.keys[0]!
  const team = product!.teams[0]!.name
  for (const question of [player, `${kind} ${player}`, `${team}  ${product!.name.slice(0, 4).toUpperCase()}`]) {
    expect((await find(question)).map(({ product_id }) => product_id)).toContain(product!.product_id)
  }
  expect((await find('daybreak')).length).toBeGreaterThan(0)
  expect(await find('没有这样的卡')).toEqual([])
  expect(await find(' ')).toEqual([])
})

test('what a guest sees on the home tab can be played, and nothing waits to be read', async () => {
  const { list } = (await call(getLiveHomeLstData)).data
  expect(list.filter(({ living, video_url }) => !living && !video_url)).toEqual([])
  expect(list.some(({ video_url }) => video_url)).toBe(true)
  const { system, active } = (await call(messageHome)).data
  expect([system?.unread_num, active?.unread_num]).toEqual([0, 0])
})

test("a chicken box's passphrase tells its price and what is left", async () => {
  const { message } = await call(generateBoardWord, 3001)
  const found = (await call(analyzesPassphrase, { wordValue: message })).data
  expect(found).toMatchObject({ product_id: 3001, price: '49.00', surplus_num: 5, total_num: 12 })
})
