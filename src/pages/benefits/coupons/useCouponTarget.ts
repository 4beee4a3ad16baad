/*
 * Finds the page where a held coupon can be spent. `use` first turns down a locked coupon, then
 * asks the server whether it is still offered, and only then branches on its type: a family of
 * products, a shop, the card-key category or the coupon's own products. Choices among families go
 * through `sheet`, those among products through `listed`.
 */
import { ref } from 'vue'
import { CheckCoupon } from '@/api/coupons'
import type { Id } from '@/api/endpoint'
import type { CouponUserRecord } from '@/api/shared'
import { useChoice } from '@/composables/useChoice'
import { useSend } from '@/composables/useSend'
import { toast } from '@/platform/dialogs'
import { emitEvent } from '@/platform/events'
import { openPage, switchTab } from '@/platform/pages'
import { openProduct } from '@/services/openers'
import { converHomeBarIndex } from '@/utils/coupons'
import { isOn } from '@/utils/values'
import { familiesOf } from './families'

const CARD_KEYS = 1 // the home tab's category

function openHome(category: number) {
  emitEvent('sonPageData', { current_index: category })
  return switchTab('pages/home/home')
}

/** Leads from a coupon to what it can pay for. `withdrawn`: the coupon is gone, and the list is out of date. */
export function useCouponTarget(withdrawn: () => void) {
  const { sheet, ask } = useChoice()
  /** The coupon whose products are to choose from. */
  const listed = ref<Id>()

  // One code leads straight to its category, except 6, which covers several families. For "2,3"
  // the sheet opens with a single choice, because both codes bear the same name. Closing it
  // without a value leads nowhere.
  async function openFamily(range = '') {
    const codes = range.split(',')
    if (codes.length === 1 && codes[0] !== '6') return openHome(converHomeBarIndex(codes[0]!))
    const value = await ask('支持商品分类', familiesOf(range))
    if (value) await openHome(converHomeBarIndex(value))
  }

  const { run: use } = useSend(async (held: CouponUserRecord) => {
    if (isOn(held.is_lock)) return void toast('优惠券已在待支付订单中')
    const { coupon, product = [], mer_id } = held
    const { data } = await CheckCoupon(coupon.coupon_id)
    if (!Number(data.status) || !Number(data.admin_status)) {
      withdrawn()
      return void toast('优惠卷已下架')
    }
    const type = Number(coupon.type)
    // Not awaited, so `use` is finished while the sheet is still open.
    if (type === 0) void openFamily(coupon.use_product_range)
    else if (type === 2) await openPage('pages/tear_down_card/tear_down_card_shop', { mer_id })
    else if (type === 3) await openHome(CARD_KEYS)
    else if (product.length === 1) await openProduct(product[0]!)
    else if (product.length) listed.value = held.coupon_id
  })
  return { sheet, listed, use }
}
