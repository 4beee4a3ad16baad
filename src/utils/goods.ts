import type { Amount, Id, Switch } from '@/api/endpoint'
import { isOn } from './values'

const LEVEL_COLOURS: Record<string, string> = {
  A赏: '#ff6666',
  B赏: '#ff8800',
  C赏: '#55a6fb',
  D赏: '#9f90ff',
  E赏: '#c4a3da',
  F赏: '#60c085',
  G赏: '#7aa0cd',
  进度赏: '#e05bd6',
  SSR: '#ff7a1a',
  SR: '#a04fe0',
  S: '#3b82f0',
  A: '#2fa866',
  B: '#8d97a5',
}

/** The colour of a prize's level; "空门" and levels without one of their own are grey. */
export const levelColour = (level: string): string => LEVEL_COLOURS[level] ?? '#a6a6a6'

/** Whether goods may be given back for beans; the server lists those that may not, joined by commas. */
export const goldOkSell = (id: Id, notForSale: string): boolean => !notForSale.split(',').includes(String(id))

interface Priced {
  price?: Amount
  ot_price?: Amount
  is_hide_price?: Switch
}

/** Goods whose price the operator keeps back show a mark in its place; `money` leaves such texts as they are. */
export const hidePrice = <T extends Priced>(goods: T): T =>
  isOn(goods.is_hide_price) ? { ...goods, price: '???', ot_price: '???' } : goods

/** Goods that aren't simply sold, and the sales that goods take part in. */
const KINDS: Record<string, string> = { 1: '秒杀', 2: '预售', 3: '助力', 4: '拼团' }
const SALES: Record<string, string> = { 1: '秒杀', 2: '砍价', 3: '拼团' }
export const goodsKind = (product_type: unknown): string | undefined => KINDS[String(product_type)]
export const saleKind = (activity?: { type: string }): string | undefined => SALES[String(activity?.type)]

/** What kind of merchant sells something, in a word. */
export const sellerKind = ({
  type_name,
  is_trader,
}: {
  type_name?: string
  is_trader?: Switch | boolean
} = {}): string => type_name || (isOn(is_trader) ? '自营' : '')
