/*
 * Turns the goods and quantity held in `detail` into one `action`: a title, and where possible an
 * amount and something to run. Running it passes the login check and then hands over to the deed,
 * whose proof gets a fresh balance from the server and the cost. `isDone` becomes true once the
 * deed shows its success.
 */
import { computed, ref } from 'vue'
import { starBuyStoreItem } from '@/api/checkout'
import { getProductDetail } from '@/api/mall'
import { useArrivalNotice } from '@/components/goods/useArrivalNotice'
import type { GoodsDetail } from '@/components/goods/useGoodsDetail'
import { purseProof } from '@/composables/purseProof'
import { useDeed } from '@/composables/useDeed'
import { requireLogin } from '@/services/session'
import { times } from '@/utils/money'

const ON_SALE = 2

/** Exchanges star value for one of these goods. */
export function useStarExchange(detail: GoodsDetail) {
  const { id, item, sku, load, report } = detail
  const notice = useArrivalNotice(detail)
  const isDone = ref(false)
  const cost = computed(() => times(item.value?.star_value ?? 0, sku.count))

  const purse = async () => (await getProductDetail(id)).data.my_star_point
  const { run: exchange } = useDeed({
    about: () => `star goods ${id}`,
    mask: '兑换中',
    problem() {
      const own = item.value?.my_star_point
      // A balance that is not loaded blocks nothing here. At 300 a piece, two cost 600: a balance
      // of 500 is refused, 600 passes.
      if (own !== undefined && cost.value > Number(own)) return '您当前剩余的球星值不足'
      return sku.count > sku.stock ? '库存不足' : undefined
    },
    proof: purseProof(purse, () => cost.value),
    send: () => starBuyStoreItem.answer({ product_id: id, num: sku.count }),
    success: '兑换成功',
    show() {
      report('sale_to_virtual', { mark: '兑换' })
      isDone.value = true
    },
    unknown: { text: '网络异常，请到仓库查看兑换结果' },
    renew: load,
  })

  const action = computed((): { title: string; amount?: number; act?: () => unknown } => {
    // Empty stock comes before the sale status.
    if (!sku.stock) return notice.value ?? { title: '商品已兑完' }
    const isOnSale = Number(item.value?.up_status) === ON_SALE
    // Off sale, title and amount stay but `act` is undefined.
    const act = isOnSale ? () => requireLogin() && exchange() : undefined
    return { title: '球星值兑换', amount: cost.value, act }
  })
  return { action, isDone }
}
