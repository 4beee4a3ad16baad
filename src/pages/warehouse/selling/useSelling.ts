import { computed, ref } from 'vue'
import { getUserInfo } from '@/api/account'
import { getconfig } from '@/api/app'
import type { Amount } from '@/api/endpoint'
import { getStoreList, sellStoreItem, sellStoreItemAll, type WarehouseItem } from '@/api/warehouse'
import { usePagedList } from '@/composables/usePagedList'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { isGiven, isOn } from '@/utils/values'
import { answered } from '../leaving'
import { FIRST_RATE, isPrize, pieceWorth, total } from '../worth'

const GROUP_BUY = 4
const canSell = ({ product }: WarehouseItem) =>
  !isGiven(product.is_manghe) &&
  !isGiven(product.is_prop) &&
  !isOn(product.not_sell) &&
  Number(product.product_type) !== GROUP_BUY

/** What is wrong with a typed count, in words for the user. */
export function countProblem(count: number, { num }: WarehouseItem): string | undefined {
  if (!count) return '对不起,数量需大于0'
  return count > Number(num) ? '对不起，库存数量不足！' : undefined
}

export interface Lot {
  item: WarehouseItem
  isChosen: boolean
  count: number
}

/** What can be given back for beans, one kind at a time or several at once. */
export function useSelling() {
  const rate = ref<Amount>(FIRST_RATE)
  const beans = ref<Amount>(0)
  const list = usePagedList<Lot>({
    limit: Number.POSITIVE_INFINITY, // the server sends it whole
    async load() {
      rate.value = Number((await getconfig()).data.qudou_rate) || rate.value
      const { data } = await getStoreList()
      return (data ?? []).filter(canSell).map((item) => ({ item, isChosen: false, count: 1 }))
    },
  })
  const lots = list.rows
  const change = (lot: Lot, to: Partial<Lot>) => {
    lots.value = lots.value.map((one) => (one === lot ? { ...one, ...to } : one))
  }

  async function loadBeans() {
    beans.value = (await getUserInfo()).data.total_point
  }
  const refresh = () => {
    void loadBeans().catch(() => {})
    return list.reload()
  }
  onShow(() => requireLogin() && refresh())

  const worthOf = ({ product }: WarehouseItem) => pieceWorth(product, rate.value)
  const stock = computed(() => total(lots.value.map(({ item }) => Number(item.num))))
  const chosen = computed(() => lots.value.filter(({ isChosen }) => isChosen))
  const areAllChosen = computed(() => lots.value.length > 0 && chosen.value.length === lots.value.length)
  const worth = computed(() => total(chosen.value.map(({ item, count }) => worthOf(item) * count)))

  function chooseAll() {
    const isChosen = !areAllChosen.value
    lots.value = lots.value.map((lot) => ({ ...lot, isChosen }))
  }

  async function send(task: () => Promise<unknown>) {
    if (await answered(task)) void toast('兑换趣豆成功')
    await refresh()
  }
  const { run: sellChosen } = useSend(
    async () => {
      const ids = chosen.value.map(({ item }) => item.product_id).join()
      const nums = chosen.value.map(({ count }) => count).join()
      await send(() => sellStoreItemAll({ ids, nums }))
    },
    {
      mask: '兑换趣豆中',
      problem() {
        if (!chosen.value.length) return '没有可兑换趣豆碎片'
        return chosen.value.map(({ count, item }) => countProblem(count, item)).find(Boolean)
      },
    },
  )
  const { run: sell } = useSend(
    async ({ product, product_id: id }: WarehouseItem, num: number) => {
      const product_key = isPrize(product.product_key) ? product.product_key : 'no'
      await send(() => sellStoreItem(id, { id, num, product_key }))
    },
    { mask: '兑换趣豆中' },
  )

  return { list, lots, beans, stock, chosen, areAllChosen, worth, worthOf, change, chooseAll, sellChosen, sell }
}
