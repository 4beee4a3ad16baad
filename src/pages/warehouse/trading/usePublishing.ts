import { computed, ref } from 'vue'
import { publishProduct, searchProductList, type TradableGoods } from '@/api/trading'
import { useDeed } from '@/composables/useDeed'
import { useDraft } from '@/composables/useDraft'
import { backTo, redirectPage, topPage, usePage } from '@/platform/pages'
import { pause } from '@/utils/time'
import { sameId } from '@/utils/values'

export const [LONGEST, LONGEST_DESC] = [50, 200]
const SHORTEST = 5
const ROWS = 20
const LISTINGS = 'pages/users/tradingMarket/my_publish_trading'
const PAUSE = 500 // so that the notice is seen before the page goes

/** What has been offered can't be offered again. */
async function isOffered({ group_order_id, store_name }: TradableGoods) {
  const { data } = await searchProductList({ store_name, page: 1, limit: ROWS })
  return data.length < ROWS && !data.some((row) => sameId(row.group_order_id, group_order_id))
}

/** The form that offers these goods to the market, and its way back to the user's listings. */
export function usePublishing(goods?: TradableGoods | null) {
  const page = usePage()
  const empty = { product_title: (goods?.store_name ?? '').slice(0, LONGEST), product_desc: '', product_type: '' }
  const { form, forget } = useDraft(`offer ${goods?.group_order_id}`, empty)
  const agrees = ref(false)
  const isComplete = computed(() => agrees.value && form.product_type !== '' && form.product_title !== '')

  const { busy, run: publish } = useDeed({
    about: () => `offer ${goods!.group_order_id}`,
    mask: '请稍等',
    problem: () => (form.product_title.length < SHORTEST ? `商品名称最少${SHORTEST}个字` : undefined),
    send: () => publishProduct.answer({ group_order_id: goods!.group_order_id, ...form }),
    proof: { isDone: () => isOffered(goods!) },
    ends: forget,
    success: (answer) => answer?.message || '发布成功',
    async done() {
      await pause(PAUSE)
      if (topPage.value === page) void ((await backTo(LISTINGS)) || redirectPage(LISTINGS))
    },
    unknown: { text: '网络异常，请到我的发布中查看' },
  })
  return { form, agrees, isComplete, busy, publish }
}
