import { computed, shallowRef } from 'vue'
import { getUserInfo, type UserInfo } from '@/api/account'
import { getProductDetail, type ProductDetail } from '@/api/mall'
import { toast, whileLoading } from '@/platform/dialogs'
import { onShow, onUnload, useLeave, usePage } from '@/platform/pages'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { spreadBind } from '@/services/inviter'
import { previewOf } from '@/services/preview'
import { isLogin, uid } from '@/store/app'
import { globalData } from '@/store/global'
import { hidePrice } from '@/utils/goods'
import { failureText } from '@/utils/values'
import { useSku } from './useSku'

const TITLE_LENGTH = 7

/**
 * A page about goods: those of the mall, somebody's in the warehouse, a prize. It loads them and the user's points, knows
 * the chosen variant, and reports the visit; what can be done with them is the page's own. `held`: how many there may be
 * when the link doesn't tell.
 */
export function useGoodsDetail(held = 0) {
  const page = usePage()
  const { id = '', origin, spid, stock } = page.query
  const item = shallowRef<Partial<ProductDetail> | undefined>(previewOf<ProductDetail>('goods', id))
  const isReady = shallowRef(false)
  const user = shallowRef<Partial<UserInfo>>({})
  const sku = useSku(
    computed(() => (isReady.value ? item.value : undefined)),
    Number(stock) || held,
  )
  const leave = useLeave()
  const since = Date.now()

  if (spid) globalData.spid = Number(spid) || 0
  spreadBind(spid)

  async function load() {
    const ask = () => getProductDetail(id)
    try {
      const { data } = await (item.value ? ask() : whileLoading(ask))
      item.value = hidePrice(data)
      isReady.value = true
      page.title = `${(data.store_name ?? '').slice(0, TITLE_LENGTH)}...`
    } catch (error) {
      if (isReady.value) return // what is there stays
      await toast(failureText(error))
      void leave()
    }
  }
  void load()

  async function loadUser() {
    if (isLogin.value) user.value = (await getUserInfo().catch(() => undefined))?.data ?? user.value
  }
  onShow(loadUser)

  const report = (action: string, more: Record<string, unknown> = {}) =>
    erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
      user: uid.value,
      action,
      is_mh: 0,
      product_id: id,
      erp_id: item.value?.erp_product_id,
      origin,
      ...more,
    })
  onUnload(() => {
    if (!uid.value || !origin || origin === 'undefined') return
    report('visit_end', { ext_params: JSON.stringify({ interval: Date.now() - since }) })
  })

  return { id, query: page.query, item, isReady, sku, user, load, loadUser, report }
}
export type GoodsDetail = ReturnType<typeof useGoodsDetail>
