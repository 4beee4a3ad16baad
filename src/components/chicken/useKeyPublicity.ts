import { ref, shallowRef } from 'vue'
import {
  type ChickenDraw,
  type ChickenGroup,
  type ChickenRound,
  getChickenFleetGroupApi,
  kunhistory,
  kunhistorydetail,
} from '@/api/chicken'
import type { Id } from '@/api/endpoint'
import { newestOnly } from '@/utils/newest'
import { failureText, isGiven, sameId } from '@/utils/values'

/** The rounds of one group, or the final draws of all groups. */
export type Tab = 1 | 2
export type GroupNumber = () => Id | undefined | Promise<Id | undefined>
export type Chip = Partial<ChickenRound> & Partial<ChickenGroup>

/** Who drew which keys, in the given group; else in the one of that number, else in the first. */
export function useKeyPublicity(productId: Id, givenGroup: Id, groupNumber: GroupNumber = () => undefined) {
  const tab = ref<Tab>(1)
  const chips = shallowRef<Chip[]>([])
  const chosen = ref<Id>()
  /** Undefined until they are there: those of another round would tell the wrong winners. */
  const draws = shallowRef<ChickenDraw[]>()
  const problem = ref('')
  let group = givenGroup
  let retry = () => {}
  const begin = newestOnly()

  const idOf = (chip: Chip) => (tab.value === 1 ? chip.group_schedule_id : chip.fleet_group_id)

  /** Replies that come late, for a tab or a chip that was left, change nothing. */
  async function load<T>(ask: () => Promise<T[]>, take: (rows: T[]) => void) {
    const isNewest = begin()
    draws.value = undefined
    problem.value = ''
    retry = () => void load(ask, take)
    try {
      const rows = await ask()
      if (isNewest()) take(rows)
    } catch (error) {
      if (isNewest()) problem.value = failureText(error)
    }
  }

  function choose(chip: Chip) {
    const isCancelled = isGiven(chip.schedule_is_cancel)
    const id = isCancelled ? chip.group_schedule_id : idOf(chip)
    chosen.value = id
    const ask = async () =>
      isCancelled || id === undefined ? [] : (await kunhistorydetail(id, { opt_type: tab.value })).data
    void load(ask, (rows) => {
      draws.value = rows
    })
  }

  async function findGroup(): Promise<Id> {
    const [{ data }, number] = await Promise.all([getChickenFleetGroupApi({ product_id: productId }), groupNumber()])
    const found = data.find(({ group_number }) => sameId(group_number, number)) ?? data[0]
    return found?.fleet_group_id ?? 0
  }

  async function history(wanted: Tab): Promise<Chip[]> {
    if (!isGiven(group)) group = await findGroup()
    if (!isGiven(group)) return []
    return (await kunhistory(wanted === 1 ? group : productId, { opt_type: wanted })).data
  }

  function select(wanted: Tab) {
    tab.value = wanted
    chips.value = []
    void load(
      () => history(wanted),
      (rows) => {
        chips.value = rows
        if (rows[0]) choose(rows[0])
        else draws.value = []
      },
    )
  }
  select(1)
  return { tab, chips, chosen, draws, problem, retry: () => retry(), idOf, select, choose }
}
