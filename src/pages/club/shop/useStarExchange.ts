import { computed, ref } from 'vue'
import { starBuyStoreItem } from '@/api/checkout'
import { useArrivalNotice } from '@/components/goods/useArrivalNotice'
import type { GoodsDetail } from '@/components/goods/useGoodsDetail'
import { useSend } from '@/composables/useSend'
import { requireLogin } from '@/services/session'
import { times } from '@/utils/money'

const ON_SALE = 2

/** Exchanges star value for one of these goods. */
export function useStarExchange(detail: GoodsDetail) {
  const { id, item, sku, load, report } = detail
  const notice = useArrivalNotice(detail)
  const isDone = ref(false)
  const cost = computed(() => times(item.value?.star_value ?? 0, sku.count))

  const { run: exchange } = useSend(
    async () => {
      try {
        await starBuyStoreItem({ product_id: id, num: sku.count })
        report('sale_to_virtual', { mark: '兑换' })
        isDone.value = true
      } finally {
        void load() // also when only the reply was lost: the purse tells
      }
    },
    {
      mask: '兑换中',
      problem() {
        if (cost.value > Number(item.value?.my_star_point ?? 0)) return '您当前剩余的球星值不足'
        return sku.count > sku.stock ? '库存不足' : undefined
      },
    },
  )

  const action = computed((): { title: string; amount?: number; act?: () => unknown } => {
    if (!sku.stock) return notice.value ?? { title: '商品已兑完' }
    const isOnSale = Number(item.value?.up_status) === ON_SALE
    const act = isOnSale ? () => requireLogin() && exchange() : undefined
    return { title: '球星值兑换', amount: cost.value, act }
  })
  return { action, isDone }
}
