/*
 * Builds the address of an outside service page, with the platform, the page's own query and a
 * card as its parameters. `goodsCard` and `orderCard` bring a product or an order into one shape,
 * which `serviceAddress` writes as JSON into the last parameter, or leaves empty without a card.
 */
import type { Amount, Switch } from '@/api/endpoint'
import type { OrderRecord } from '@/api/orders'
import { isOn, parseJson } from '@/utils/values'

/** What the outside service is told about the goods or the order; the keys keep this order. */
export interface CardConfig {
  title: string
  picture: string
  desc?: string
  note: string
}

interface Goods {
  store_name?: string
  image?: string
  price?: Amount
  ot_price?: Amount
  is_hide_price?: Switch
}

const cleanTitle = (title = '') => title.replace(/[&?]/g, '□')

/**
 * The note holds the price and the old price on two lines, so 12 and 15 give "12\n15". A hidden
 * price empties the whole note.
 */
export const goodsCard = ({ store_name, image, price, ot_price, is_hide_price }: Goods): CardConfig => ({
  title: cleanTitle(store_name),
  picture: image ?? '',
  note: isOn(is_hide_price) ? '' : `${price}\n${ot_price ?? ''}`,
})

export function orderCard({ order_sn, pay_time, total_num, orderProduct }: OrderRecord): CardConfig | undefined {
  // Only the first line of an order is described; without its product there is no card.
  const { product, productAttr } = orderProduct?.[0]?.cart_info ?? {}
  if (!product) return undefined
  const details = Object.entries((productAttr as { detail?: Record<string, string> } | undefined)?.detail ?? {})
  // Each pair brings its own two leading spaces, which is why they are joined without a separator.
  const attributes = details.map(([name, value]) => `  ${name}:${value}`).join('')
  return {
    title: cleanTitle(product.store_name),
    picture: product.image,
    desc: `订单号：${order_sn}\n${pay_time} ${total_num}件${attributes && `\n${attributes}`}`,
    note: !productAttr || isOn(product.is_hide_price) ? '' : `${productAttr.price} \n ${productAttr.ot_price ?? ''}`,
  }
}

/** The site reads its values as they stand; only what would end or break one is encoded. */
const entry = (key: string, value: unknown) =>
  `&${key}=${String(value).replace(/[%#&]/g, (letter) => encodeURIComponent(letter))}`

export function serviceAddress(
  domain: string,
  isApple: boolean,
  query: Record<string, string | undefined>,
  card?: CardConfig,
): string {
  const user = parseJson<{ uid?: unknown }>(query.userInfo)
  // A uid of 7 becomes VDT_7. When nothing was parsed, the spread below adds nothing and the
  // query's own value stays.
  const userInfo = user && JSON.stringify({ ...user, uid: `VDT_${user.uid}` })
  const given = Object.entries({ ...query, ...(userInfo && { userInfo }) }).map(([key, value]) =>
    entry(key, value ?? ''),
  )
  return `${domain}?v=2.812${entry('platForm', isApple ? 2 : 1)}${given.join('')}${entry('cardConfig', card ? JSON.stringify(card) : '')}`
}
