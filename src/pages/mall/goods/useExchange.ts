/*
 * Works out which single action the goods page offers, and carries it out. The page's `payType`
 * decides first: 'storeItem' leads through the cart to the order page, anything else is an
 * exchange for pieces or points. Cost, bill, check and request all turn on the same `isForPieces`,
 * so they must keep agreeing about the currency. Both ways of acting start behind `afterSheet`,
 * and both close the sheet once they succeed.
 */
import { computed } from 'vue'
import { getUserInfo } from '@/api/account'
import { userDiceInfo } from '@/api/activities'
import { buyStoreItem, postCartAdd } from '@/api/checkout'
import type { Answer } from '@/api/request'
import { exchangePiece } from '@/api/warehouse'
import { useArrivalNotice } from '@/components/goods/useArrivalNotice'
import type { GoodsDetail } from '@/components/goods/useGoodsDetail'
import { purseProof } from '@/composables/purseProof'
import { useDeed } from '@/composables/useDeed'
import { useSend } from '@/composables/useSend'
import { openPage, useGoOn } from '@/platform/pages'
import { openWarehouse } from '@/services/openers'
import { requireLogin } from '@/services/session'
import { times } from '@/utils/money'
import { isGiven, isOn } from '@/utils/values'

const DONE = 'pages/manghe/mangheDetail/pointPayStatus'

/** The one thing that can be done with these goods now: exchange them, take them out of the warehouse, or wait for them. */
export function useExchange(detail: GoodsDetail) {
  const { id, query, item, sku, user, load, loadUser, report } = detail
  const notice = useArrivalNotice(detail)
  const goOn = useGoOn()
  const { payType = '', product_key = 'no', source } = query
  // Fixed once from the page's query, so a page never changes between picking up and exchanging.
  const isPickup = payType === 'storeItem'
  /** Undefined until the server has told them. */
  const points = computed(() => {
    // Number(undefined) would be NaN; undefined lets `problem` and `bill` tell "not known yet"
    // from a real figure.
    const { total_point } = user.value
    return total_point === undefined ? undefined : Number(total_point)
  })
  const isForPieces = computed(() => isGiven(item.value?.piece_id))
  const cost = computed(() =>
    times((isForPieces.value ? item.value?.piece_num : item.value?.sell_price) ?? 0, sku.count),
  )
  /** What the sheet says of it; goods that are his already cost nothing. */
  const bill = computed(() => {
    if (isPickup) return undefined
    const amount = cost.value
    if (isForPieces.value) return { name: '所需碎片', amount }
    return { name: '所需积分', amount, own: points.value === undefined ? undefined : `我的积分:${points.value}` }
  })
  const wish = () => ({ product_id: id, num: sku.count, product_attr_unique: sku.unique })

  function problem(): string | undefined {
    // Points not yet known are replaced by the cost itself, so the check lets them pass: a cost of
    // 300 is stopped at 200 points, but goes on while the points are unknown. Pieces aren't
    // compared here.
    if (!isForPieces.value && cost.value > (points.value ?? cost.value)) return '对不起，积分不足！'
    if (sku.count <= 0) return '输入错误,数量必须大于0！'
    return sku.count > sku.stock ? '对不起，库存不够！' : undefined
  }
  /** Whoever isn't told his pieces may exchange them all the same. */
  async function pieces() {
    const answer = await userDiceInfo.answer()
    if (!answer) throw '请求失败，请稍后重试'
    return answer.data?.piece_store_num
  }
  // Reads the balance anew in the currency of this exchange, as `points` may be older than the
  // tap.
  const purse = async () => (isForPieces.value ? pieces() : (await getUserInfo()).data.total_point)

  const { run: exchange } = useDeed({
    about: () => `exchange ${id}`,
    mask: '兑换中',
    problem,
    proof: purseProof(purse, () => cost.value),
    // Both endpoints take the same wish, so only the function has to be chosen.
    send: (): Promise<Answer> => (isForPieces.value ? exchangePiece : buyStoreItem).answer(wish()),
    success: '兑换成功',
    async show() {
      sku.isOpen = false
      if (!isForPieces.value) report('sale_to_virtual', { mark: '兑换' })
      await openPage(DONE, {
        payType: isForPieces.value ? 'piece' : 'point',
        payPoint: cost.value,
        mer_id: item.value?.mer_id,
      })
    },
    unknown: {
      text: '网络异常，请到仓库查看兑换结果',
      button: '前往仓库',
      look: () => openWarehouse(item.value?.mer_id),
    },
    // An exchange changes the stock as well as the points, so goods and user are loaded together.
    renew: () => Promise.all([load(), loadUser()]),
  })
  const { run: pickUp } = useSend(
    async () => {
      const entry = { is_new: 1, product_id: id, cart_num: sku.count, product_attr_unique: sku.unique } as const
      const { data } = await postCartAdd({ ...entry, source, product_type: 0, product_key })
      sku.isOpen = false
      report('touch_buy', { origin: 'goods_detail' })
      // The product_key of the reply goes on, not the one from the query. Only with 'no' does the
      // page's own payType stay; any other key is paid by 'balance'.
      const cart = { cartId: data.cart_id, product_key: data.product_key }
      await goOn('pages/users/order_confirm/order_pay', {
        ...cart,
        payType: data.product_key === 'no' ? payType : 'balance',
      })
    },
    {
      mask: '订单生成中',
      problem() {
        // Only goods with attributes are stopped by an empty stock here.
        if (sku.attributes.length && !sku.stock) return '产品库存不足，请选择其它'
        return sku.count ? undefined : '购买个数不能为0！'
      },
    },
  )

  /** The first tap shows the sheet, the second acts. */
  const afterSheet = (act: () => unknown) => () => requireLogin() && sku.mayAct() && act()

  // The order of the cases matters. A pickup comes before the look at the stock, so it is offered
  // at stock 0 too, and pieces win over points where goods have both. Undefined means that none of
  // these ways is open.
  const action = computed((): { title: string; amount?: number; act?: () => unknown } | undefined => {
    if (isPickup) return { title: '立即提货', act: afterSheet(pickUp) }
    if (!sku.stock) return notice.value ?? { title: '商品已售罄' }
    if (isForPieces.value) return { title: '个碎片兑换', amount: cost.value, act: afterSheet(exchange) }
    if (isOn(item.value?.is_point_buy)) return { title: '积分兑换', amount: cost.value, act: afterSheet(exchange) }
    return undefined
  })
  return { action, points, isForPieces, bill }
}
