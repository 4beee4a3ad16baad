import { computed, shallowRef } from 'vue'
import { getconfig } from '@/api/app'
import { addToCart } from '@/api/checkout'
import { REFUSED } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { getProductSku, type WarehouseItem } from '@/api/warehouse'
import { leadOn } from '@/components/checkout/refusals'
import { useLater } from '@/composables/useLater'
import { useSend } from '@/composables/useSend'
import { modal, toast, whileLoading } from '@/platform/dialogs'
import { useGoOn } from '@/platform/pages'
import { failureText, isGiven, isOn } from '@/utils/values'
import { onLeaving } from '../leaving'
import { total } from '../worth'
import type { Ask } from './useAsk'
import { MERCHANTS, OFFICIAL, type useWarehouse } from './useWarehouse'

interface Pick {
  num: number
  /** Names the variant. */
  unique: string
}
const RECORDS = 'pages/users/order_list/index'

export const canPickUp = ({ product }: WarehouseItem) => isOn(product.is_show) && !isGiven(product.is_prop)
const hasVariants = ({ product }: WarehouseItem) => Boolean(product.attr?.length)

/** What is chosen to be sent home. It lasts until the rows are loaded anew. */
export function usePickup({ store, list, reload }: ReturnType<typeof useWarehouse>, { ask }: Ask) {
  const later = useLater()
  const goOn = useGoOn()
  const picks = shallowRef<ReadonlyMap<Id, Pick>>(new Map())
  const count = computed(() => total([...picks.value.values()].map(({ num }) => num)))
  const chosen = () => list.rows.value.filter(({ id }) => picks.value.has(id))

  function pick({ id }: WarehouseItem, choice?: Pick) {
    const all = new Map(picks.value)
    if (choice) all.set(id, choice)
    else all.delete(id)
    picks.value = all
  }
  const drop = () => {
    picks.value = new Map()
  }
  /** Rows that are loaded anew drop what was chosen before they were asked for; a later choice stays while it can be had. */
  function renewing() {
    const before = picks.value
    return (rows: WarehouseItem[]) => {
      const held = new Map(rows.map(({ id, num }) => [id, Number(num)]))
      const isKept = (id: Id, pick: Pick) => pick !== before.get(id) && pick.num <= (held.get(id) ?? 0)
      picks.value = new Map([...picks.value].filter(([id, pick]) => isKept(id, pick)))
    }
  }

  const { run: choose } = useSend(
    async (item: WarehouseItem) => {
      if (store.value === MERCHANTS && chosen().some(({ id }) => id !== item.id)) {
        return void toast('已选其他商品，请先完成或取消选择')
      }
      const choice = await choiceOf(item)
      if (choice) pick(item, choice)
    },
    { fallback: '请求网络失败，请稍后重试' },
  )

  async function choiceOf(item: WarehouseItem): Promise<Pick | undefined> {
    const { num, take_num_limit, product } = item
    const { data: goods } = await whileLoading(() => getProductSku(item.product_id), '请稍等')
    const [spec = ''] = Object.keys(goods.sku)
    if (hasVariants(item)) {
      const values = spec.split(',')
      const attr = goods.attr.map(({ attr_name, attr_value }, at) => ({
        attr_name,
        attr_value: attr_value.map((value) => ({ ...value, check: value.attr === values[at] })),
      }))
      return ask({ face: 'kind', goods: { ...goods, attr }, spec, most: num })
    }
    const { stock = 0, unique = '' } = goods.sku[''] ?? {}
    if (num > 1) {
      const most = Math.min(num, Number(take_num_limit) || num)
      const picture = product.image
      const known = picks.value.get(item.id)?.num
      const choice = await ask({ title: '加入提货', picture, most, stock: Number(stock), count: known ?? 1 })
      return choice && { num: choice.num, unique }
    }
    if (Number(stock) >= 1) return { num: 1, unique }
    void toast('该商品库存不足')
    return undefined
  }

  /** A tap on what is chosen: the official store takes it out, the merchants' changes how many. */
  async function change(item: WarehouseItem) {
    if (store.value === MERCHANTS) return choose(item)
    if (await modal({ title: '是否移出提货？' })) pick(item)
  }
  function cancel() {
    drop()
    void toast('已取消选中商品')
  }
  /** All but what needs a word of its own. */
  function chooseAll() {
    const all = new Map(picks.value)
    for (const item of list.rows.value) {
      if (!canPickUp(item) || hasVariants(item)) continue
      all.set(item.id, { num: Number(item.num), unique: item.product.sku?.['']?.unique ?? '' })
    }
    picks.value = all
  }

  const { run: confirm } = useSend(async () => {
    if (!count.value) return
    const isOfficial = store.value === OFFICIAL
    const { mall_system_tip: tips } = (await whileLoading(() => getconfig())).data
    const text = isOfficial ? tips.GFFHTIP : tips.FHTIP
    if (await ask({ face: 'notice', title: '发货须知', text })) await order()
  })

  async function order() {
    const items = chosen()
    const lines = items.map(lineOf)
    try {
      const replies = await whileLoading(() => Promise.all(lines.map(send)), '请稍等')
      const carts = replies.flatMap(({ status, data }) => (Number(status) === 200 && data?.cart_id) || [])
      if (carts.length === items.length) {
        return void goOn('pages/users/warehouse/submit_order', { pageType: store.value, cartIds: carts.join() })
      }
      for (const [at, { status }] of replies.entries()) if (Number(status) === REFUSED.notPickable) pick(items[at]!)
      lookAgain()
      const refusal = replies.find(({ status, data }) => Number(status) !== 200 || !data?.cart_id)!
      if (!(await leadOn(refusal, { records: RECORDS }))) {
        void toast(Number(refusal.status) === 200 ? failureText('') : failureText(refusal))
      }
    } catch (error) {
      later(500, reload)
      throw error
    }
  }
  /** Ten at a time: hundreds of requests in the same instant would freeze the phone. */
  async function send(line: ReturnType<typeof lineOf>, at: number) {
    await new Promise<void>((begin) => later(Math.floor(at / 10) * 50, begin))
    return addToCart(line)
  }
  /** What was taken elsewhere meanwhile goes from the list; what is still there stays chosen. */
  function lookAgain() {
    void list.reload()
    picks.value = new Map([...picks.value].map(([id, pick]) => [id, { ...pick }])) // as if chosen again
  }
  onLeaving(lookAgain)
  function lineOf({ id, product_id, product }: WarehouseItem) {
    const { num, unique } = picks.value.get(id)!
    const goods = { product_id, store_id: id, product_type: product.product_type, product_key: 'no' }
    return { ...goods, is_new: 1, cart_num: num, product_attr_unique: unique } as const
  }

  return { picks, count, drop, renewing, choose, change, cancel, chooseAll, confirm }
}
