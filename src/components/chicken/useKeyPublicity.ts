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
import { tellFailure } from '@/services/notices'
import { isGiven } from '@/utils/values'

/** The rounds of one group, or the final draws of all groups. */
export type Tab = 1 | 2
export type Chip = Partial<ChickenRound> & Partial<ChickenGroup>

/** Who drew which keys. Replies that come late, for a tab or a chip that was left, change nothing. */
export function useKeyPublicity(productId: Id, givenGroup: Id) {
  const tab = ref<Tab>(1)
  const chips = shallowRef<Chip[]>([])
  const chosen = ref<Id>()
  const draws = shallowRef<ChickenDraw[]>([])
  let group = givenGroup
  let run = 0

  const idOf = (chip: Chip) => (tab.value === 1 ? chip.group_schedule_id : chip.fleet_group_id)

  async function choose(chip: Chip) {
    const mine = ++run
    const id = isGiven(chip.schedule_is_cancel) ? chip.group_schedule_id : idOf(chip)
    chosen.value = id
    if (isGiven(chip.schedule_is_cancel) || id === undefined) {
      draws.value = []
      return
    }
    const reply = await kunhistorydetail(id, { opt_type: tab.value }).catch(() => undefined)
    if (reply && mine === run) draws.value = reply.data ?? []
  }

  async function select(wanted: Tab) {
    const mine = ++run
    tab.value = wanted
    chips.value = []
    draws.value = []
    const reply = await kunhistory(wanted === 1 ? group : productId, { opt_type: wanted }).catch(() => undefined)
    if (!reply || mine !== run) return
    chips.value = reply.data ?? []
    if (chips.value[0]) await choose(chips.value[0])
  }

  async function load() {
    try {
      if (!isGiven(group))
        group = (await getChickenFleetGroupApi({ product_id: productId })).data?.[0]?.fleet_group_id ?? 0
      if (isGiven(group)) await select(1)
    } catch (error) {
      tellFailure(error)
    }
  }
  void load()
  return { tab, chips, chosen, draws, idOf, select, choose }
}
