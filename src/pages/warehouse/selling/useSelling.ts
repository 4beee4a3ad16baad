import { computed, ref } from 'vue'
import { getUserInfo } from '@/api/account'
import { getconfig } from '@/api/app'
import { PRODUCT_TYPE } from '@/api/codes'
import type { Amount } from '@/api/endpoint'
import { getStoreList, sellStoreItem, sellStoreItemAll, type WarehouseItem } from '@/api/warehouse'
import { useDeed } from '@/composables/useDeed'
import { usePagedList } from '@/composables/usePagedList'
import { onShow } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { isGiven, isOn } from '@/utils/values'
import { goodsProof, onLeaving, selling, tellsLeaving, UNKNOWN } from '../leaving'
import { FIRST_RATE, isPrize, pieceWorth, total } from '../worth'

const canSell = ({ product }: WarehouseItem) =>
  !isGiven(product.is_manghe) &&
  !isGiven(product.is_prop) &&
  !isOn(product.not_sell) &&
  Number(product.product_type) !== PRODUCT_TYPE.groupBuying

/** A typed count, to the nearest whole one. */
export const countOf = (text: string) => Math.round(Number(text))

/** What is wrong with a typed count, in words for the user. */
export function countProblem(count: number, { num }: WarehouseItem): string | undefined {
  if (Number.isNaN(count)) return '对不起,请输入正确的数量'
  if (count <= 0) return '对不起,数量需大于0'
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
  /** Undefined until the server has told them. */
  const beans = ref<Amount>()
  const list = usePagedList<Lot>({
    limit: Number.POSITIVE_INFINITY, // the server sends it whole
    async load() {
      rate.value = Number((await getconfig()).data.qudou_rate) || rate.value
      const { data } = await getStoreList()
      return data.filter(canSell).map((item) => ({ item, isChosen: false, count: 1 }))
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
  const renew = () => Promise.all([loadBeans(), list.renew()])
  onShow(() => requireLogin() && refresh())

  const worthOf = ({ product }: WarehouseItem) => pieceWorth(product, rate.value)
  /** Unknown until the list has come. */
  const stock = computed(() =>
    lots.value.length || list.ended.value ? total(lots.value.map(({ item }) => Number(item.num))) : undefined,
  )
  const chosen = computed(() => lots.value.filter(({ isChosen }) => isChosen))
  const areAllChosen = computed(() => lots.value.length > 0 && chosen.value.length === lots.value.length)
  const worth = computed(() => total(chosen.value.map(({ item, count }) => worthOf(item) * (count || 0))))

  function chooseAll() {
    const isChosen = !areAllChosen.value
    lots.value = lots.value.map((lot) => ({ ...lot, isChosen }))
  }

  onLeaving(renew)
  const sale = { mask: '兑换趣豆中', ends: tellsLeaving(), success: '兑换趣豆成功', unknown: UNKNOWN, renew }
  const { run: sellLots } = useDeed({
    ...sale,
    about: (_: Lot[]) => 'sell chosen goods',
    problem(sold) {
      if (!sold.length) return '没有可兑换趣豆碎片'
      return sold.map(({ count, item }) => countProblem(count, item)).find(Boolean)
    },
    proof: goodsProof((sold: Lot[]) => ({
      ids: sold.map(({ item }) => item.product_id),
      num: total(sold.map(({ count }) => count)),
    })),
    send: (sold) =>
      sellStoreItemAll.answer({
        ids: sold.map(({ item }) => item.product_id).join(),
        nums: sold.map(({ count }) => count).join(),
      }),
  })
  /** Those that are chosen now: new rows may come before they are sent. */
  const sellChosen = () => sellLots(chosen.value)
  const { run: sell } = useDeed({
    ...sale,
    about: ({ product_id }: WarehouseItem, _: number) => selling(product_id),
    proof: goodsProof(({ product_id }: WarehouseItem, num: number) => ({ ids: [product_id], num })),
    send({ product, product_id: id }, num) {
      const product_key = isPrize(product.product_key) ? product.product_key : 'no'
      return sellStoreItem(id, { id, num, product_key })
    },
  })

  return { list, lots, beans, stock, chosen, areAllChosen, worth, worthOf, change, chooseAll, sellChosen, sell }
}
