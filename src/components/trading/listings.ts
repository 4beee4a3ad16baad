import type { TradeListing } from '@/api/trading'
import { openPage } from '@/platform/pages'
import { keepPreview } from '@/services/preview'
import { datetime_to_unix } from '@/utils/time'

/** Its page shows what the list knew until the rest is there. */
export function openListing(listing: TradeListing) {
  const { product_business_id } = listing
  keepPreview('listing', product_business_id, listing)
  return openPage('pages/exchange_search/community_detail', { product_business_id })
}

const MOST = 99
export const wantedBy = (count: number): string => (count > 0 ? `${Math.min(count, MOST)}人参与` : '抢先参与')

const DAY = 86_400_000
/** Only what is new says since when. */
export function publishedWithin(time: string, now = Date.now()): string {
  if (!time) return ''
  const days = Math.ceil((now - datetime_to_unix(time) * 1000) / DAY)
  if (days === 1) return '今日发布'
  return days <= 3 ? '3天内发布' : days <= 7 ? '7天内发布' : ''
}
