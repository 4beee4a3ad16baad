import Big from 'big.js'
import type { Amount } from '@/api/endpoint'

/**
 * Sums of money, exact to the cent: 0.27 / 0.09 is 3 here, and 1.1 * 100 is 110. Missing and unreadable amounts count
 * as 0.
 */
const big = (amount: Amount | null | undefined): Big => {
  try {
    return new Big(amount || 0)
  } catch {
    return new Big(0)
  }
}

export const add = (a: Amount, b: Amount): number => big(a).plus(big(b)).toNumber()
export const sub = (a: Amount, b: Amount): number => big(a).minus(big(b)).toNumber()
export const times = (a: Amount, b: Amount): number => big(a).times(big(b)).toNumber()

/** "10.00" is 10, and nothing is 0. */
export const plain = (amount: Amount | null | undefined): number => big(amount).toNumber()

/** How often `part` fits into `whole`. */
export const fits = (whole: Amount, part: Amount): number =>
  big(part).eq(0) ? 0 : big(whole).div(big(part)).round(0, Big.roundDown).toNumber()

/** Rounded up to whole units, as prices in points are. */
export const ceil = (amount: Amount): number => big(amount).round(0, Big.roundUp).toNumber()
/** Rounded down to cents. */
export const floorCents = (amount: Amount): number => big(amount).round(2, Big.roundDown).toNumber()

/** The odds of a prize: cut, never rounded up, and never to nothing. */
export const percent = (rate: Amount): string => `${floorCents(rate) || big(rate).prec(1, Big.roundDown).toFixed()}%`

/** "12.50"; texts that aren't a single amount, such as "99~199", stay as they are. */
export function money(amount: Amount | null | undefined): string {
  if (typeof amount === 'string' && amount !== '' && Number.isNaN(Number(amount))) return amount
  return big(amount).toFixed(2)
}

/** An amount as the screen shows it: "￥12.50", and "￥--" while nobody knows it. */
export const yuan = (amount: Amount | null | undefined): string =>
  `￥${amount === undefined || amount === null || amount === '' ? '--' : money(amount)}`
