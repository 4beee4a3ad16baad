import type { ProductCard } from '@/api/shared'
import { isGiven, isOn } from './values'

/** What a card, a popup and a detail page say of the same product, told once. */
export const KINDS: Record<string, string> = { 6: '小车队', 7: '一番赏', 8: '吃鸡福盒', 9: '搓卡密', 11: '福盒' }

export const isCardBook = (item: ProductCard) => isGiven(item.is_card_book)

/** Words in place of an amount stay as they are. */
const asAmount = (text: string) => (Number.isNaN(Number(text)) ? text : Number(text).toFixed(2))

const isRange = (price: string) => /[~-]/.test(price)

/**
 * The price as shown, and whether "起" follows it. Of 10~20 it is 10, but 10-20 stays whole, and so does each range where
 * the screen wants it `whole`, without first-purchase prices. Prices may come as numbers.
 */
export function priceOf(item: ProductCard, whole = false): { text: string; from: boolean } {
  if (whole) return { text: asAmount(String(item.price ?? '') || '0'), from: false }
  const value = String((isOn(item.is_first_buy) ? item.first_buy_price : item.price) ?? '') || '0.00'
  const text = isRange(value) ? value.split('~')[0] || (value.split('-')[0] ?? '') : asAmount(value)
  return { text, from: isRange(String(item.price ?? '')) }
}

/** How much is sold, from 0 to 100. */
export function soldPercent({ total_num, surplus_num }: ProductCard): number {
  const total = Number(total_num) || 0
  return total > 0 ? Math.min(100, Math.max(0, ((total - Number(surplus_num ?? 0)) / total) * 100)) : 0
}

export const stockOf = ({ surplus_num, total_num }: ProductCard): string => `余${surplus_num ?? 0}/共${total_num ?? 0}`

export const merchantOf = (item: ProductCard): string =>
  (['7', '9', '11'].includes(String(item.product_type)) ? item.mer_show_name : item.fleet_name) ?? ''

/** The cover's address; empty for an ended product without a picture, which gets a drawn one. */
export const coverOf = (item: ProductCard): string => (isCardBook(item) ? item.card_book_image : item.image) ?? ''

const GROUNDS: Record<string, string> = { 1: '#dff1ff', 2: '#fff3cf', 3: '#ffe6d6' }

/** The ground behind a product's facts, as a style. */
export function tintOf({ pokemon_theme_color }: ProductCard) {
  const colour = GROUNDS[String(pokemon_theme_color)]
  return colour && { background: `linear-gradient(${colour}, #fff 70%)` }
}
