/*
 * Feeds a grid with the keys of an order, page by page. The first page also brings the team cards,
 * which are kept apart with their count, and singles leaves them out of the rows.
 */
import { computed, ref } from 'vue'
import { rubbingOpenCardInfo, rubbingOpenCardTeamInfo } from '@/api/chicken'
import type { CardKey } from '@/api/openCard'
import { usePagedList } from '@/composables/usePagedList'
import { usePage } from '@/platform/pages'
import { isTeamCard } from './revealKey'

/** All keys of an order: its team cards together, the others one by one. */
export function useRevealGrid() {
  const { num = '0', product_id = '', pay_type = '', order_id = '', type: kind } = usePage().query
  const isLuckyBox = kind === '1'
  const type = isLuckyBox ? 1 : 0
  const order = { product_id, num, pay_type, order_id }
  const teams = ref<CardKey[]>([])
  const teamCount = ref(0)

  const list = usePagedList<CardKey>({
    ends: 'empty',
    load: async (page, limit) => {
      // Both requests must succeed, so a first page never arrives without its team cards.
      const [keys, together] = await Promise.all([
        rubbingOpenCardInfo({ ...order, page, limit }, type),
        page === 1 ? rubbingOpenCardTeamInfo(order, type) : undefined,
      ])
      if (together) {
        teams.value = together.data.carmi_list ?? []
        teamCount.value = Number(together.data.carmi_num) || 0
      }
      // Team cards stay in the returned page, so the list sees its full length; singles drops them
      // later.
      return keys.data.carmi_list ?? []
    },
  })
  void list.reload()

  return {
    isLuckyBox,
    teams,
    teamCount,
    list,
    singles: computed(() => list.rows.value.filter((key) => !isTeamCard(key))),
  }
}
