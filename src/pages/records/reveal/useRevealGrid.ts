import { computed, nextTick, type Ref, ref, watch } from 'vue'
import { rubbingOpenCardInfo, rubbingOpenCardTeamInfo } from '@/api/chicken'
import type { CardKey } from '@/api/openCard'
import { usePagedList } from '@/composables/usePagedList'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { failureText } from '@/utils/values'
import { isTeamCard } from './revealKey'

const AHEAD = 300 // px before the end at which the next page is asked for

/** All keys of an order for a scrolling `area`: its team cards together, the others one by one. */
export function useRevealGrid(area: Ref<HTMLElement | null>) {
  const { num = '0', product_id = '', pay_type = '', order_id = '', type: kind } = usePage().query
  const isLuckyBox = kind === '1'
  const type = isLuckyBox ? 1 : 0
  const order = { product_id, num, pay_type, order_id }

  const { rows, state, ended, reload, loadMore } = usePagedList<CardKey>({
    ends: 'empty',
    load: async (page, limit) => (await rubbingOpenCardInfo({ ...order, page, limit }, type)).data.carmi_list ?? [],
  })
  const teams = ref<CardKey[]>([])
  const teamCount = ref(0)

  const failed = (error: unknown) => void toast(failureText(error))
  function load() {
    reload().catch(failed)
    rubbingOpenCardTeamInfo(order, type)
      .then(({ data }) => {
        teams.value = data.carmi_list ?? []
        teamCount.value = Number(data.carmi_num) || 0
      })
      .catch(failed)
  }
  load()

  function loadNear() {
    if (!area.value || state.value !== 'ready') return
    const { scrollTop, clientHeight, scrollHeight } = area.value
    if (scrollTop + clientHeight > scrollHeight - AHEAD) void loadMore()
  }
  // A page full of team cards adds no tile, and an area that isn't full can't be scrolled.
  watch(state, () => nextTick(loadNear))

  return {
    isLuckyBox,
    teams,
    teamCount,
    singles: computed(() => rows.value.filter((key) => !isTeamCard(key))),
    state,
    ended,
    loadNear,
    retry: () => (rows.value.length ? loadMore() : load()),
  }
}
