import { computed, ref } from 'vue'
import { isRefusal } from '@/api/request'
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
import { useDeed } from '@/composables/useDeed'
import { usePagedList } from '@/composables/usePagedList'
import { useRecord } from '@/composables/useRecord'
import { useSend } from '@/composables/useSend'
import { modal, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { requireLogin } from '@/services/session'
import { isOn } from '@/utils/values'
import { actionsOf } from './actions'
import { askWechatId, copyWechatId } from './wechat'

/** A listing, who wants it, and what its publisher and the others can do. */
export function useListing() {
  const { product_business_id = '' } = usePage().query
  const id = { product_business_id }

  const preview = previewOf<TradeListing>('listing', product_business_id)
  /** The server doesn't know it: asking again changes nothing. */
  const isUnknown = ref(false)
  const { record, problem, load, renew } = useRecord(async () => {
    const answer = await getPublishProductDetail.answer(id)
    isUnknown.value = isRefusal(answer)
    if (answer?.status !== 200) throw answer
    return answer.data
  }, Boolean(preview))
  const listing = computed(() => record.value ?? preview)
  const actions = computed(() => record.value && actionsOf(record.value))
  const change = (news: Partial<TradeListing>) => {
    if (record.value) record.value = { ...record.value, ...news }
  }

  const wants = usePagedList<TradeOffer>({
    limit: 20,
    load: async (page, limit) => (await getProductOfferUserList({ ...id, page, limit })).data,
  })
  /** Somebody who came while the list was read on stands in two pages of it. */
  const people = computed(() => [...new Map(wants.rows.value.map((want) => [want.business_offer_id, want])).values()])
  /** Both, or their counts would differ. */
  const refresh = () => Promise.all([load(), wants.reload()])
  if (requireLogin()) void refresh()

  const detail = async () => (await getPublishProductDetail(id)).data
  /** Somebody else may have been quicker: the page then shows what the server knows. */
  const deed = {
    mask: '请稍等',
    unknown: { text: '网络异常，请稍后查看结果' },
    renew: () => Promise.all([renew(), wants.renew()]),
  }

  const { run: send } = useDeed({
    ...deed,
    about: (type: 'offer' | 'cancel') => `${type} for ${product_business_id}`,
    send: (type) => offerProductBusiness.answer({ ...id, type }),
    proof: { isDone: async (_, type) => Number((await detail()).user_status) > 0 === (type === 'offer') },
    success: (answer) => answer?.message || '请求成功',
    async refused({ message }) {
      if (!message.includes('微信号未录入')) return false
      await toast(message, { duration: 800 }) // it would lie over the question
      void askWechatId('请填写微信号，以便卖家联系', '前往')
      return true
    },
  })
  async function cancel() {
    if (await modal({ title: '提示', content: '是否取消想要这个商品？' })) await send('cancel')
  }

  const { run: takeDown } = useDeed({
    ...deed,
    about: () => `withdraw ${product_business_id}`,
    send: () => downPublishProduct.answer(id),
    proof: { isDone: async () => !actionsOf(await detail()).isOnSale },
    success: '撤销成功',
  })
  async function withdraw() {
    if (await modal({ title: '提示', content: '是否撤销此交易？' })) await takeDown()
  }

  const { run: agree } = useDeed({
    ...deed,
    about: ({ business_offer_id }: TradeOffer) => `agree with ${business_offer_id}`,
    send: ({ business_offer_id }) => reachIntention.answer({ business_offer_id }),
    success: '已确认',
    done({ business_offer_id }) {
      wants.rows.value = wants.rows.value.map((want) =>
        want.business_offer_id === business_offer_id ? { ...want, is_reach_intention: 1 } : want,
      )
    },
  })

  const { run: keep } = useSend(
    async () => {
      const isKept = isOn(record.value?.is_collect)
      const { message } = await collectProductBusiness({ ...id, type: isKept ? 'cancel' : 'collect' })
      change({ is_collect: isKept ? 0 : 1 })
      void toast(message || (isKept ? '取消收藏成功' : '收藏成功'))
    },
    { mask: deed.mask },
  )
  const { run: copySeller } = useSend(
    async () => copyWechatId((await copySellUserWeichatId(product_business_id)).message, '已复制微信号'),
    { mask: deed.mask },
  )
  const { run: copyBuyer } = useSend(
    async ({ business_offer_id }: TradeOffer) =>
      copyWechatId((await copyOfferUserWeichatId(business_offer_id)).message, '复制成功'),
    { mask: deed.mask },
  )

  return {
    listing,
    problem,
    isUnknown,
    load,
    refresh,
    actions,
    wants,
    people,
    want: () => send('offer'),
    cancel,
    keep,
    withdraw,
    agree,
    copySeller,
    copyBuyer,
  }
}
