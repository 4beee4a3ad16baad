/*
 * Checks which group's keys are asked for, depending on a given id and on a function that may name
 * the group's number.
 */
import { expect, test, vi } from 'vitest'
import { kunhistory } from '@/api/chicken'
import type { Id } from '@/api/endpoint'
import { type GroupNumber, useKeyPublicity } from '@/components/chicken/useKeyPublicity'

const groups = [
  { fleet_group_id: 300102, group_number: 2 },
  { fleet_group_id: 300101, group_number: 1 },
]
vi.mock('@/api/chicken', () => ({
  getChickenFleetGroupApi: async () => ({ data: groups }),
  kunhistory: vi.fn(async () => ({ data: [] })),
  kunhistorydetail: vi.fn(),
}))

// An id of 0 counts as none given. The text '1' still finds group_number 1, hence 300101; without
// a number the first group of the list is taken, 300102.
test.each<[string, Id, GroupNumber | undefined, Id]>([
  ['the given one', 77, () => 1, 77],
  ['the one that is opened live', 0, async () => '1', 300101],
  ['the newest, while nothing is opened', 0, async () => undefined, 300102],
  ['the newest, when nobody says which', 0, undefined, 300102],
])('of the groups, the keys of %s are shown', async (_, given, number, shown) => {
  vi.mocked(kunhistory).mockClear()
  useKeyPublicity(3001, given, number)
  // The groups and the number arrive through promises, so the call comes some time after
  // `useKeyPublicity` has returned.
  await vi.waitFor(() => expect(kunhistory).toHaveBeenLastCalledWith(shown, { opt_type: 1 }))
})
