import type { ProductCard } from '@/api/shared'
import type { ShopProduct } from '@/api/shops'
import { back, keepAddress, openPage, pageStack } from '@/platform/pages'
import { breakPages } from '@/services/breakPages'
import { openProduct } from '@/services/openers'
import { keepPreview } from '@/services/preview'

/** A shop names the fields of its products in its own way. */
export function shopCard({ name, total_count, buy_count, live_status, ...item }: ShopProduct, isSold: boolean) {
  const { product_id, product_type, image, price, random_tag } = item
  const card: ProductCard = {
    product_id,
    product_type,
    image,
    price,
    random_tag,
    store_name: name,
    total_num: Number(total_count) || 0,
    surplus_num: (Number(total_count) || 0) - (Number(buy_count) || 0),
    is_live: live_status,
    is_end: isSold ? 1 : item.is_end,
  }
  return card
}

const PAGES = {
  9: { source: 1, route: breakPages(0).detail },
  11: { source: 2, route: breakPages(1).detail },
} as const

/**
 * A shop that was opened from a break's page hands the chosen product back to a page of its kind, instead of laying page
 * over page: to the one that opened it, else to the nearest below. `source` tells of which kind the opener was.
 */
export async function openFromShop(item: ProductCard, source: number): Promise<boolean> {
  const kind = PAGES[Number(item.product_type) as keyof typeof PAGES]
  const below = pageStack().slice(0, -1)
  const place = kind && source ? below.findLastIndex(({ route }) => route === kind.route) : -1
  const page = below[place]
  if (!page) return openProduct({ ...item, is_live: 0 }, openPage)
  keepPreview('product', item.product_id, item)
  page.query.product_id = String(item.product_id)
  const isBack = await back(below.length - place)
  if (isBack) keepAddress(page)
  return isBack
}
