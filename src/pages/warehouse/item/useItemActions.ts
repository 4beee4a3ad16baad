/*
 * Works out which actions the page of one warehouse item offers, and carries them out. The link's
 * query fixes the kind of goods once, while the config and the loaded item decide whether it can
 * be exchanged and for how much. Exchange and pickup first go through the shared `sku` state,
 * which holds count and variant; a split skips it. Exchange and split run as deeds with a proof
 * from the warehouse list, and both tell the other pages when goods have left.
 */
import { computed, ref, shallowRef } from 'vue'
import { getconfig } from '@/api/app'
import { postCartAdd } from '@/api/checkout'
import { PRODUCT_TYPE } from '@/api/codes'
import type { Amount } from '@/api/endpoint'
import { sellStoreItem, splitGroup } from '@/api/warehouse'
import type { GoodsDetail } from '@/components/goods/useGoodsDetail'
import { useDeed } from '@/composables/useDeed'
import { useLater } from '@/composables/useLater'
import { useSend } from '@/composables/useSend'
import { modal, toast } from '@/platform/dialogs'
import { onShow, useGoOn, useLeave } from '@/platform/pages'
import { requireLogin } from '@/services/session'
import { goldOkSell } from '@/utils/goods'
import { isOn, sameId } from '@/utils/values'
import { goodsProof, leaveToWarehouse, selling, tellsLeaving, UNKNOWN } from '../leaving'
import { FIRST_RATE, isPrize, pieceWorth } from '../worth'

/**
 * The first is the fallback for the box id in the config, the second a product type that goes into
 * the cart as 0.
 */
const [SURPRISE_BOX, BOX_PRIZE] = [245, 5]
type Pieces = NonNullable<Awaited<ReturnType<typeof splitGroup>>>['data']

/** What an owner can do with one of his goods: back for beans, home by post, or apart into what it holds. */
export function useItemActions({ id, query, item, sku, report }: GoodsDetail) {
  const { payType, product_key = 'no', manghe_id, product_group_id = 0, source } = query
  const product_type = Number(query.product_type) || 0
  const isGroupBuy = product_type === PRODUCT_TYPE.groupBuying

  const rate = ref<Amount>(FIRST_RATE)
  const mayBeSold = ref(true)
  const surpriseBox = ref(SURPRISE_BOX)
  onShow(async () => {
    const config = (await getconfig().catch(() => undefined))?.data
    if (!config) return
    // A missing, zero or unreadable rate leaves the one before in place.
    rate.value = Number(config.qudou_rate) || rate.value
    mayBeSold.value = goldOkSell(id, String(config.not_sell_product_id ?? ''))
    // `parseInt` reads the leading digits only, so '300,301' gives 300; with none, the fallback
    // counts.
    surpriseBox.value = Number.parseInt(String(config.surprise_manghe_id), 10) || SURPRISE_BOX
  })

  // An item without a `recycling_type` counts as type 1 and can be exchanged.
  const canSell = computed(() => mayBeSold.value && !isGroupBuy && Number(item.value?.recycling_type || 1) === 1)
  /** A prize names its worth in the link. */
  const worth = computed(() => {
    if (isPrize(product_key) || sameId(manghe_id, surpriseBox.value)) return Number(query.sell_price) || 0
    const { sell_price = 0, recycle_price } = item.value ?? {}
    return pieceWorth({ sell_price, recycle_price }, rate.value)
  })

  const later = useLater()
  const leave = useLeave()
  const goOn = useGoOn()
  const ends = tellsLeaving()
  // The proof compares stocks: with 5 in the warehouse and a count of 2, the sale is done once 3
  // are there.
  const { run: sendSale } = useDeed({
    about: () => selling(id),
    mask: '兑换趣豆中',
    proof: goodsProof(() => ({ ids: [id], num: sku.count })),
    send: () => sellStoreItem(id, { id, num: sku.count, product_key }),
    ends,
    success: '兑换趣豆成功',
    done() {
      report('sale_to_virtual', { origin: 'single_slide' })
      later(1000, leave)
    },
    unknown: UNKNOWN,
  })
  async function sell() {
    if (await modal({ content: '是否确定兑换成趣豆！' })) await sendSale()
  }

  const { run: pickUp } = useSend(
    async () => {
      // Group buying is ordered under the id of its group instead of the item's own.
      const { data } = await postCartAdd({
        is_new: 1,
        product_id: isGroupBuy ? product_group_id : id,
        cart_num: sku.count,
        product_attr_unique: sku.unique,
        source,
        product_type: product_type === BOX_PRIZE ? 0 : product_type,
        is_store: isGroupBuy,
        product_key,
      })
      sku.isOpen = false
      // Without a `payType` in the link the goods just stay in the cart; with one the user goes
      // straight on to payment.
      if (!payType) return void toast('添加购物车成功')
      // The key in the reply decides, not the one in the link: a prize is paid by balance whatever
      // the link named.
      const isOwn = !isPrize(data.product_key)
      await goOn('pages/users/order_confirm/order_pay', {
        cartId: data.cart_id,
        payType: isOwn ? payType : 'balance',
        product_key: data.product_key,
      })
    },
    { mask: '请求提取中', problem: () => (sku.count ? undefined : '购买个数不能为0！') },
  )

  const pieces = shallowRef<Pieces>([])
  const isSplit = ref(false)
  const { run: split } = useDeed({
    about: () => `split ${id}`,
    mask: '加载中...',
    proof: goodsProof(() => ({ ids: [item.value!.product_id!], num: 1 })),
    // The item is there, because `actions` offers a split only once it has loaded.
    send: () => splitGroup({ product_id: item.value!.product_id!, num: 1 }),
    ends,
    success: '拆分成功',
    show(found) {
      if (!found?.length) return leaveToWarehouse(item.value?.mer_id) // the pieces lie there
      pieces.value = found
      isSplit.value = true
    },
    unknown: UNKNOWN,
  })

  /** The first tap shows how many there are, the second acts; for beans nobody chooses a variant. */
  const isForBeans = ref(false)
  // Makes the handler of a button. A tap that may not act yet notes which action it was for and
  // sets the count to 1, so the next one starts from a valid number.
  const afterSheet = (act: () => unknown, forBeans: boolean) => () => {
    if (!requireLogin()) return
    if (sku.mayAct()) return act()
    isForBeans.value = forBeans
    sku.setCount(1)
  }
  const actions = computed(() => {
    if (!isOn(query.isCheck) || !item.value) return []
    const exchange = canSell.value ? [{ title: '兑换趣豆', act: afterSheet(sell, true) }] : []
    // The sold-out entry has no `act`, so it is only a label; an exchange is still offered beside
    // it.
    if (!sku.stock && !sku.isOpen) return [...exchange, { title: '商品已售罄' }]
    const isGroup = isOn(item.value.is_group)
    return [...exchange, isGroup ? { title: '拆分', act: split } : { title: '提货', act: afterSheet(pickUp, false) }]
  })
  return { actions, canSell, worth, isForBeans, pieces, isSplit }
}
