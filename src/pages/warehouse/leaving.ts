import type { Id } from '@/api/endpoint'
import { getStoreList, type WarehouseItem } from '@/api/warehouse'
import { emitEvent, onEvent } from '@/platform/events'
import { backTo, redirectPage, usePage } from '@/platform/pages'
import { openWarehouse, WAREHOUSE } from '@/services/openers'
import { MINUTE } from '@/utils/time'
import { total } from './worth'

/** Back to the warehouse where the buyer has left it, or to a new one. */
export const leaveToWarehouse = async (mer_id?: Id) => (await backTo(WAREHOUSE)) || openWarehouse(mer_id, redirectPage)

export const UNKNOWN = { text: '网络异常，结果请以仓库中的物品为准' }

const countOf = (items: WarehouseItem[], names: string[]) =>
  total(items.filter(({ product_id }) => names.includes(String(product_id))).map(({ num }) => Number(num)))

/**
 * The proof of goods that leave the warehouse at once, so that nobody gives them away twice: how many there will be then.
 * The rows on the screen may be older than that, or only some of them.
 */
export const goodsProof = <A extends unknown[]>(what: (...args: A) => { ids: Id[]; num: number }) => ({
  lag: MINUTE,
  async mark(...args: A) {
    const { ids, num } = what(...args)
    const names = ids.map(String)
    return { names, rest: countOf((await getStoreList()).data, names) - num }
  },
  isDone: async ({ names, rest }: { names: string[]; rest: number }) =>
    countOf((await getStoreList()).data, names) === rest,
})

/** Names in every `useDeed` what gives such goods away: one at a time, whatever page does it. */
export const selling = (id: Id) => `sell ${id}`

const LEFT = 'goods_left'
/** A slow reply may find another list open than the one where it was asked for: each looks again, but for its own news. */
export function onLeaving(look: () => unknown) {
  const page = usePage().id
  onEvent<number>(LEFT, (from) => from !== page && void look())
}
/** Gives what tells the other pages that goods have left. */
export function tellsLeaving() {
  const page = usePage().id
  return () => emitEvent(LEFT, page)
}
