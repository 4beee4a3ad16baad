// @vitest-environment node
import { expect, test } from 'vitest'
import { resetWorld } from '../../server/core/world.ts'
import { getWarehouseApi, sendGift } from '../../src/api/warehouse.ts'
import { browser } from './browser.ts'

// Tries to give away impossible amounts of an owned item, then all of it.
test('only what somebody owns can be given away', async () => {
  resetWorld('gifts')
  const person = browser('gifts')
  await person.logIn('13800000000')
  const [item] = (await person.call(getWarehouseApi)).data
  const give = async (num: number) =>
    (await person.call(sendGift, item!.product_id, { store_id: item!.id, num })).status
  // The refused attempts come first: they must leave the count untouched, or giving the full
  // amount afterwards would fail.
  for (const num of [-1, 0, 0.5, item!.num + 1]) expect(await give(num), String(num)).toBe(400)
  expect(await give(item!.num)).toBe(200)
})
