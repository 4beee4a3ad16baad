import { LISTING_STATUS } from '@/api/codes'
import type { TradeListing } from '@/api/trading'
import { isOn } from '@/utils/values'

const OWN: Record<number, string> = { [LISTING_STATUS.review]: '审核中', [LISTING_STATUS.published]: '查看参与' }
const OTHERS = ['我想要', '等待卖家应答', '卖家已确认']

export interface Actions {
  isOwn: boolean
  isOnSale: boolean
  /** What the page's main button says, and whether it does anything. */
  title: string
  acts: boolean
  /** The viewer's want: waiting for the publisher, or agreed. */
  waits: boolean
  agreed: boolean
}

/** What the viewer of a listing can do. */
export function actionsOf({ product_status, is_publish_user, user_status }: Partial<TradeListing>): Actions {
  const isOwn = isOn(is_publish_user)
  const isOnSale = Number(product_status) === LISTING_STATUS.published
  const want = Number(user_status ?? 0)
  return {
    isOwn,
    isOnSale,
    title: (isOwn ? OWN[Number(product_status)] : isOnSale && OTHERS[want]) || '商品已下架',
    acts: isOnSale && (isOwn || want === 0),
    waits: !isOwn && isOnSale && want === 1,
    agreed: !isOwn && isOnSale && want === 2,
  }
}
