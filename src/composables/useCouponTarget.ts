import { ref } from 'vue'
import { COUPON_TYPE } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import { emitEvent } from '@/platform/events'
import { switchTab } from '@/platform/pages'
import { openGoodsOrProduct, openShop, type ProductLink } from '@/services/openers'
import { converHomeBarIndex, familiesOf } from '@/utils/coupons'
import { useChoice } from './useChoice'

/** What a coupon is good for. */
export interface CouponTarget {
  /** 0 kinds of products, 1 listed products, 2 one shop, 3 everything. */
  type: Id
  /** The codes of the kinds. */
  range: string[]
  products: ProductLink[]
  coupon_id: Id
  mer_id?: Id
}

const CARD_KEYS = 1 // the home tab's category

function openHome(category: number) {
  emitEvent('sonPageData', { current_index: category })
  return switchTab('pages/home/home')
}

/**
 * Leads from a coupon to what it can pay for, or lets the user choose there:
 *
 *     <SelectSheet v-bind="sheet" />
 *     <CouponProducts :open="listed !== undefined" :coupon-id="listed ?? 0" @update:open="listed = undefined" />
 */
export function useCouponTarget() {
  const { sheet, ask } = useChoice()
  /** The coupon whose products are to choose from. */
  const listed = ref<Id>()

  async function openFamily(range: string[]) {
    const families = familiesOf(range)
    const isOne = range.length === 1 && range[0] !== '6'
    if (isOne || !families.length) return openHome(converHomeBarIndex(range[0]!))
    const value = await ask('支持商品分类', families)
    if (value) await openHome(converHomeBarIndex(value))
  }

  async function lead({ type, range, products, coupon_id, mer_id }: CouponTarget): Promise<void> {
    const kind = Number(type)
    if (kind === COUPON_TYPE.families && range.length) void openFamily(range)
    else if (kind === COUPON_TYPE.shop) await openShop({ mer_id })
    else if (kind === COUPON_TYPE.platform) await openHome(CARD_KEYS)
    else if (kind === COUPON_TYPE.goods && products.length === 1) await openGoodsOrProduct(products[0]!)
    else if (kind === COUPON_TYPE.goods && products.length) listed.value = coupon_id
  }
  return { sheet, listed, lead }
}
