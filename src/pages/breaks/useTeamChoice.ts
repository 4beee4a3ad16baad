import { computed, ref, shallowRef, watch } from 'vue'
import { type CardBreak, getTeamClass, getTeamList, type TeamArea, type TeamSale } from '@/api/breaks'
import type { Id } from '@/api/endpoint'
import { type Change, plus } from '@/components/checkout/counts'
import { toast } from '@/platform/dialogs'
import { tellFailure } from '@/services/notices'
import { newestOnly } from '@/utils/newest'
import { isOn, sameId } from '@/utils/values'
import { teamCap } from './buyLimits'

export interface ChosenTeam extends TeamSale {
  count: number
}

export const leftOf = (team: TeamSale): number =>
  isOn(team.is_end) ? 0 : Math.max(0, Number(team.secret_total_num) - Number(team.secret_sell_num) || 0)

/** The choice after newer figures: nothing that is sold out stays in it, and no count is above what is left. */
export function settleTeams(chosen: ChosenTeam[], teams: TeamSale[]): ChosenTeam[] {
  return chosen.flatMap((old) => {
    const team = teams.find(({ team_id }) => sameId(team_id, old.team_id))
    if (!team) return [old]
    const count = Math.min(old.count, leftOf(team))
    return count > 0 ? [{ ...team, count }] : []
  })
}

/** The choice after a change of one team's count, bounded by what is left of it and by what the buyer may take in all. */
export function editTeams(
  chosen: ChosenTeam[],
  team: TeamSale,
  change: Change,
  item: Partial<CardBreak>,
  reward: number,
): { chosen: ChosenTeam[]; refusal?: string } {
  const max = leftOf(team)
  if (!max) return { chosen, refusal: '该球队已售罄' }
  const old = chosen.find(({ team_id }) => sameId(team_id, team.team_id))
  const { count, refusal } = change(old?.count ?? 0, {
    max,
    selected: total(chosen),
    limit: teamCap(item, reward),
    reward: reward > 0 ? reward : undefined,
  })
  if (count < 1) return { chosen, refusal }
  if (!old) return { chosen: [...chosen, { ...team, count }], refusal }
  return { chosen: chosen.map((entry) => (entry === old ? { ...entry, count } : entry)), refusal }
}

const total = (chosen: ChosenTeam[]) => chosen.reduce((sum, { count }) => sum + count, 0)

interface Props {
  product_id: string
  detail: Partial<CardBreak>
  reward_count: number
}

/** Teams and their counts: a tap takes a team, and what others buy meanwhile shows within seconds. */
export function useTeamChoice(props: Props) {
  const areas = shallowRef<TeamArea[]>([])
  const area = ref<Id>('')
  const teams = shallowRef<TeamSale[]>([])
  const chosen = ref<ChosenTeam[]>([])
  /** The team whose count is open. */
  const edited = ref<Id>()
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const countOf = (team: TeamSale) => chosen.value.find(({ team_id }) => sameId(team_id, team.team_id))?.count ?? 0

  const begin = newestOnly()
  async function loadTeams() {
    const isNewest = begin()
    const { data } = await getTeamList(props.product_id, area.value)
    if (!isNewest()) return
    teams.value = data
    state.value = 'ready'
    // Chosen teams of other areas sell out too.
    const isShown = (team: TeamSale) => data.some(({ team_id }) => sameId(team_id, team.team_id))
    const all = chosen.value.every(isShown)
      ? data
      : await getTeamList(props.product_id, '').then(
          (reply) => reply.data,
          () => data,
        )
    const before = total(chosen.value)
    chosen.value = settleTeams(chosen.value, all)
    if (total(chosen.value) < before) void toast('部分球队已被抢购，已更新您的选择')
  }
  async function showTeams() {
    state.value = 'loading'
    await loadTeams().catch((error) => {
      state.value = 'failed'
      tellFailure(error)
    })
  }
  const refresh = () => void (state.value === 'ready' && loadTeams().catch(() => {}))
  // The page's counters tell that somebody has bought.
  watch(() => [props.detail.surplus_num, props.detail.wait_pay_count].join(), refresh)

  function edit(team: TeamSale, change: Change) {
    const result = editTeams(chosen.value, team, change, props.detail, props.reward_count)
    chosen.value = result.chosen
    if (result.refusal) void toast(result.refusal)
  }

  return {
    areas,
    area,
    edited,
    teams,
    chosen,
    state,
    countOf,
    shares: computed(() => total(chosen.value)),
    edit,
    /** A second tap changes nothing: thumbs are quick, and the count stands beside it. */
    take(team: TeamSale) {
      edited.value = team.team_id
      if (!countOf(team)) edit(team, plus)
    },
    remove(team: TeamSale) {
      chosen.value = chosen.value.filter(({ team_id }) => !sameId(team_id, team.team_id))
    },
    chooseArea(type: Id) {
      area.value = type
      void showTeams()
    },
    open() {
      void showTeams()
      getTeamClass(props.product_id)
        .then(({ data }) => {
          areas.value = data
        })
        .catch(tellFailure)
    },
    refresh,
  }
}
