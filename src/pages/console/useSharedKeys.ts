import { ref } from 'vue'
import type { CardKey } from '@/api/breaks'
import { getKaMiSelectApi, updateUserSecretApi } from '@/api/console'
import type { Id, Switch } from '@/api/endpoint'
import { usePagedList } from '@/composables/usePagedList'
import { modal, toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { isOn, sameId } from '@/utils/values'
import type { KeyFilter, KeySource } from './keyLists'
import type { Entry } from './useEntry'

interface Hold {
  is_me: Switch
  is_select: Switch
}
type SharedKey = CardKey & Hold

const holderOf = ({ is_me, is_select }: Hold) => (isOn(is_select) ? (isOn(is_me) ? 'me' : 'other') : undefined)

/** Several editors share out the winning keys: who holds which is the server's word, read anew each time the page shows. */
export function useSharedKeys({ product_id, type }: Entry, filter: KeyFilter): KeySource {
  const count = ref(0)
  /** What the list is asked for. */
  const shown = () => ({ is_select: filter.onlyChosen() ? 1 : 0, ...filter.query() }) as const
  async function load(page: number, limit: number, query: ReturnType<typeof shown> = shown()) {
    const { data } = await getKaMiSelectApi({ ...query, type, product_id, page, limit })
    // Without rows it says nothing of the number, unless they would be the first of all chosen ones.
    const isWhole = query.is_select && page === 1 && !query.keyword
    if (data.list.length || isWhole) count.value = Number(data.select_num) || 0
    return data.list
  }
  const list = usePagedList<SharedKey>({ limit: 20, load })
  onShow(list.renew)

  async function change(key: CardKey) {
    const { secret_id, secret_name: store_name = '', ...hold } = key as SharedKey
    const holder = holderOf(hold)
    if (holder === 'other') {
      const question = { content: '该卡密已由他人选中，是否要将其取消？', cancelText: '否', confirmText: '是' }
      if (!(await modal(question))) return
    }
    const opt_type = holder ? 2 : 1
    const { data } = await updateUserSecretApi({ secret_id, store_name, opt_type, type, product_id })
    const { is_me, is_select, select_num } = data
    count.value = Number(select_num) || 0
    list.rows.value = list.rows.value.map((row) =>
      sameId(row.secret_id, secret_id) ? { ...row, is_me, is_select } : row,
    )
    if (list.state.value === 'loading') void list.renew() // what is on its way doesn't know it yet
    const now = holderOf(data)
    if (now === 'other') void toast('卡密已被他人选中')
    else if (now === 'me') void toast('您已选中该卡密')
    else if (!isOn(is_me)) void toast('已同步')
  }
  /** Several keys can be ticked in a row; each takes one tap at a time. */
  const busy = new Set<Id>()
  async function toggle(key: CardKey) {
    if (busy.has(key.secret_id)) return
    busy.add(key.secret_id)
    await change(key)
      .catch(tellFailure)
      .finally(() => busy.delete(key.secret_id))
  }

  return {
    list,
    rows: list.rows,
    count,
    holder: (key) => holderOf(key as SharedKey),
    toggle,
    restart: () => void list.restart(),
    /** Others may have taken the keys away meanwhile. */
    async isReady() {
      const before = count.value
      const chosen = { is_select: 1, keyword: '', is_xianbian: 0 } as const // whatever the list shows
      if (!(await load(1, 20, chosen).catch(() => undefined))) return false
      if (count.value) return true
      if (before) void list.reload()
      void toast(before ? '您所选择的卡密被他人取消' : '需选择卡密')
      return false
    },
  }
}
