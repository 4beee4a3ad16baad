/*
 * Checks which boxes a user can choose for his tickets that have none yet. `show` writes a period
 * into the shared `period` ref, as a load of the page would; `toggle` and `chance` then change
 * `chosen`. Where the reaction to a load is tested, `nextTick` lets the watchers run first.
 */
import { beforeEach, expect, test } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import type { TeamBreak } from '@/api/teams'
import { type Boxes, useBoxes } from '@/pages/teams/useBoxes'
import { commit } from '@/store/app'

const ME = 7
const period = shallowRef<Partial<TeamBreak>>({})
let boxes: Boxes

/** Six boxes: others have 1 and 2, the user has 3 and so many tickets without a box. The server writes texts as well. */
const show = (waiting: number, others = [1, 2], schedule_id = 12) => {
  const ticket = (user_id: unknown, select_number: unknown) =>
    ({ user_id, select_number }) as { user_id: number; select_number: number }
  const taken = others.map((box) => ticket(String(ME + 1), String(box)))
  const waits = Array.from({ length: waiting }, () => ticket(String(ME), '0'))
  period.value = { schedule_id, total_num: 6, fleetProductBuyList: [...taken, ticket(ME, 3), ...waits] }
}

beforeEach(() => {
  commit.SETUID(ME)
  show(0)
  // The scope stands in for a component, which would otherwise own the watchers.
  boxes = effectScope().run(() => useBoxes(period))!
})

// Boxes 4, 5 and 6 are free. With two tickets waiting, the taps 1, 3, 7, 5 leave just 5: 1 is
// another's, 3 is his own, and 7 lies beyond the total of 6.
test.each([
  { of: 'nothing to choose', waiting: 0, taps: [4, 5], chosen: [] },
  { of: 'one box: a new tap moves it', waiting: 1, taps: [4, 6], chosen: [6] },
  { of: 'taken boxes and own ones', waiting: 2, taps: [1, 3, 7, 5], chosen: [5] },
  { of: 'one too many', waiting: 2, taps: [4, 5, 6], chosen: [4, 5] },
  { of: 'a second tap takes a box back', waiting: 2, taps: [4, 5, 4, 6], chosen: [5, 6] },
])('taps: $of', ({ waiting, taps, chosen }) => {
  show(waiting)
  taps.forEach(boxes.toggle)
  expect(boxes.chosen.value).toEqual(chosen)
})

test('chance takes free boxes, then none, and begins anew after a change', () => {
  show(2)
  boxes.chance()
  expect(new Set(boxes.chosen.value).size).toBe(2)
  for (const box of boxes.chosen.value) expect([4, 5, 6]).toContain(box)
  boxes.chance()
  expect(boxes.chosen.value).toEqual([])
  boxes.chance()
  // Taking one box back makes the choice a changed one, so the next `chance` draws two again
  // instead of clearing.
  boxes.toggle(boxes.chosen.value[0]!)
  boxes.chance()
  expect(boxes.chosen.value).toHaveLength(2)
  show(2, [1, 2, 4, 5])
  boxes.chance()
  boxes.chance()
  // One free box is left for two waiting tickets, so a draw may give fewer boxes than there are
  // tickets.
  expect(boxes.chosen.value).toEqual([6])
})

test('a reload keeps the choice but for boxes that others took, and a new period ends it', async () => {
  show(2)
  await nextTick()
  boxes.toggle(4)
  boxes.toggle(5)
  show(2)
  await nextTick()
  expect(boxes.chosen.value).toEqual([4, 5])
  // Another user now has 4, so it leaves the choice while 5 stays.
  show(2, [1, 2, 4])
  await nextTick()
  expect(boxes.chosen.value).toEqual([5])
  // Boxes 4 and 5 are free here, yet the choice ends, because the period is 13 instead of 12.
  show(2, [], 13)
  await nextTick()
  expect(boxes.chosen.value).toEqual([])
})
