import type { Amount } from '@/api/endpoint'
import type { WarehouseItem, WarehouseProduct } from '@/api/warehouse'
import { add, fits, times } from '@/utils/money'
import { isGiven } from '@/utils/values'

/** From prices to points, in exact decimals: 9.1 at a rate of 1.3 is 7. */
export const FIRST_RATE = 1.3 // until the server has named one

/** What a whole row brings. */
export const rowPoints = ({ product, num }: Pick<WarehouseItem, 'product' | 'num'>, rate: Amount): number =>
  fits(times(product.sell_price, num), rate)

/** What one piece brings, each for itself. */
export const pieceWorth = (
  { recycle_price, sell_price }: Pick<WarehouseProduct, 'recycle_price' | 'sell_price'>,
  rate: Amount,
): number => (isGiven(recycle_price) ? fits(recycle_price!, 1) : fits(sell_price, rate))

export const total = (numbers: number[]): number => numbers.reduce(add, 0)

/** A prize out of a draw has a key of its own, and its own worth. */
export const isPrize = (product_key?: string | null): boolean => Boolean(product_key) && product_key !== 'no'
