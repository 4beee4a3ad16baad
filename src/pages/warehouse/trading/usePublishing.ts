import { computed, reactive, ref } from 'vue'
import { publishProduct, searchProductList, type TradableGoods } from '@/api/trading'
import { isUnanswered } from '@/components/checkout/answers'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { backTo, redirectPage, topPage, usePage } from '@/platform/pages'
import { keepPreview, previewOf } from '@/services/preview'
import { isLogin } from '@/store/app'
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
  /** What had been written when the login ended is there again after the next one. */
  const form = reactive({ ...(previewOf<typeof empty>('offer', goods?.group_order_id) ?? empty) })
  const agrees = ref(false)
  const isComplete = computed(() => agrees.value && form.product_type !== '' && form.product_title !== '')

  let isUncertain = false
  /** Where only the reply was lost, the server has the listing: a second one would be refused, or stand there twice. */
  async function submit(goods: TradableGoods) {
    try {
      return (await publishProduct({ group_order_id: goods.group_order_id, ...form })).message
    } catch (error) {
      if (!isLogin.value) keepPreview('offer', goods.group_order_id, { ...form })
      isUncertain ||= isUnanswered(error)
      if (isUncertain && (await isOffered(goods).catch(() => false))) return ''
      throw error
    }
  }

  const { busy, run: publish } = useSend(
    async () => {
      void toast((await submit(goods!)) || '发布成功')
      await pause(PAUSE)
      if (topPage.value === page) void ((await backTo(LISTINGS)) || redirectPage(LISTINGS))
    },
    {
      mask: '请稍等',
      problem: () => (form.product_title.length < SHORTEST ? `商品名称最少${SHORTEST}个字` : undefined),
    },
  )
  return { form, agrees, isComplete, busy, publish }
}
