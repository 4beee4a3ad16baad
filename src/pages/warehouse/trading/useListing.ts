import { computed } from 'vue'
import {
  collectProductBusiness,
  copyOfferUserWeichatId,
  copySellUserWeichatId,
  downPublishProduct,
  getProductOfferUserList,
  getPublishProductDetail,
  offerProductBusiness,
  reachIntention,
  type TradeListing,
  type TradeOffer,
} from '@/api/trading'
import { usePagedList } from '@/composables/usePagedList'
import { useRecord } from '@/composables/useRecord'
import { useSend } from '@/composables/useSend'
import { modal, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { requireLogin } from '@/services/session'
import { failureText, isOn } from '@/utils/values'
import { actionsOf } from './actions'
import { askWechatId, copyWechatId } from './wechat'

const WAIT = { mask: '请稍等' }

/** A listing, who wants it, and what its publisher and the others can do. */
export function useListing() {
  const { product_business_id = '' } = usePage().query
  const id = { product_business_id }

  const preview = previewOf<TradeListing>('listing', product_business_id)
  const { record, problem, load } = useRecord(async () => (await getPublishProductDetail(id)).data, Boolean(preview))
  const listing = computed(() => record.value ?? preview)
  const actions = computed(() => record.value && actionsOf(record.value))

  const wants = usePagedList<TradeOffer>({
    limit: 20,
    load: async (page, limit) => (await getProductOfferUserList({ ...id, page, limit })).data,
  })
  /** Both, or their counts would differ. */
  const refresh = () => Promise.all([load(), wants.reload()])
  if (requireLogin()) void refresh()

  const { run: send } = useSend(async (type: 'offer' | 'cancel') => {
    try {
      void toast((await offerProductBusiness({ ...id, type })).message || '请求成功')
      await refresh()
    } catch (error) {
      const problem = failureText(error)
      if (!problem.includes('微信号未录入')) throw error
      await toast(problem, { duration: 800 }) // it would lie over the question
      void askWechatId('请填写微信号，以便卖家联系', '前往')
    }
  }, WAIT)
  async function cancel() {
    if (await modal({ title: '提示', content: '是否取消想要这个商品？' })) await send('cancel')
  }

  const { run: keep } = useSend(async () => {
    const isKept = isOn(record.value?.is_collect)
    const { message } = await collectProductBusiness({ ...id, type: isKept ? 'cancel' : 'collect' })
    if (record.value) record.value = { ...record.value, is_collect: isKept ? 0 : 1 }
    void toast(message || (isKept ? '取消收藏成功' : '收藏成功'))
  })

  const { run: takeDown } = useSend(async () => {
    await downPublishProduct(id)
    await load()
  }, WAIT)
  async function withdraw() {
    if (await modal({ title: '提示', content: '是否撤销此交易？' })) await takeDown()
  }

  const { run: agree } = useSend(async ({ business_offer_id }: TradeOffer) => {
    await reachIntention({ business_offer_id })
    wants.rows.value = wants.rows.value.map((want) =>
      want.business_offer_id === business_offer_id ? { ...want, is_reach_intention: 1 } : want,
    )
  }, WAIT)

  const { run: copySeller } = useSend(async () => {
    await copyWechatId((await copySellUserWeichatId(product_business_id)).message, '已复制微信号')
  }, WAIT)
  const { run: copyBuyer } = useSend(async ({ business_offer_id }: TradeOffer) => {
    await copyWechatId((await copyOfferUserWeichatId(business_offer_id)).message, '复制成功')
  }, WAIT)

  return {
    ...{ listing, problem, load, refresh, actions, wants },
    ...{ want: () => send('offer'), cancel, keep, withdraw, agree, copySeller, copyBuyer },
  }
}
