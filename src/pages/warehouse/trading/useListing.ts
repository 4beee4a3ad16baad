import { computed, ref } from 'vue'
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
import { isRefusal } from '@/components/checkout/answers'
import { usePagedList } from '@/composables/usePagedList'
import { useRecord } from '@/composables/useRecord'
import { useSend } from '@/composables/useSend'
import { modal, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { previewOf } from '@/services/preview'
import { requireLogin } from '@/services/session'
import { isLogin } from '@/store/app'
import { failureText, isOn } from '@/utils/values'
import { actionsOf } from './actions'
import { askWechatId, copyWechatId } from './wechat'

/** A listing, who wants it, and what its publisher and the others can do. */
export function useListing() {
  const { product_business_id = '' } = usePage().query
  const id = { product_business_id }

  const preview = previewOf<TradeListing>('listing', product_business_id)
  /** The server doesn't know it: asking again changes nothing. */
  const isUnknown = ref(false)
  const { record, problem, load } = useRecord(async () => {
    try {
      return (await getPublishProductDetail(id)).data
    } catch (error) {
      isUnknown.value = isRefusal(error)
      throw error
    }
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

  /** Where it fails, somebody else was quicker or only the reply was lost: the page then shows what the server knows. */
  const useDeed = <A extends unknown[]>(deed: (...args: A) => Promise<unknown>) => {
    const task = async (...args: A) => {
      try {
        await deed(...args)
      } catch (error) {
        if (isLogin.value) void Promise.all([load(), wants.renew()])
        throw error
      }
    }
    return useSend(task, { mask: '请稍等' }).run
  }

  const send = useDeed(async (type: 'offer' | 'cancel') => {
    try {
      void toast((await offerProductBusiness({ ...id, type })).message || '请求成功')
      change({ user_status: type === 'offer' ? 1 : 0 })
      void refresh()
    } catch (error) {
      const problem = failureText(error)
      if (!problem.includes('微信号未录入')) throw error
      await toast(problem, { duration: 800 }) // it would lie over the question
      void askWechatId('请填写微信号，以便卖家联系', '前往')
    }
  })
  async function cancel() {
    if (await modal({ title: '提示', content: '是否取消想要这个商品？' })) await send('cancel')
  }

  const keep = useDeed(async () => {
    const isKept = isOn(record.value?.is_collect)
    const { message } = await collectProductBusiness({ ...id, type: isKept ? 'cancel' : 'collect' })
    change({ is_collect: isKept ? 0 : 1 })
    void toast(message || (isKept ? '取消收藏成功' : '收藏成功'))
  })

  const takeDown = useDeed(async () => {
    await downPublishProduct(id)
    await load()
  })
  async function withdraw() {
    if (await modal({ title: '提示', content: '是否撤销此交易？' })) await takeDown()
  }

  const agree = useDeed(async ({ business_offer_id }: TradeOffer) => {
    await reachIntention({ business_offer_id })
    wants.rows.value = wants.rows.value.map((want) =>
      want.business_offer_id === business_offer_id ? { ...want, is_reach_intention: 1 } : want,
    )
  })

  const copySeller = useDeed(async () => {
    await copyWechatId((await copySellUserWeichatId(product_business_id)).message, '已复制微信号')
  })
  const copyBuyer = useDeed(async ({ business_offer_id }: TradeOffer) => {
    await copyWechatId((await copyOfferUserWeichatId(business_offer_id)).message, '复制成功')
  })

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
