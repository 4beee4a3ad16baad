import { refuse } from './endpoints.ts'
import type { User } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * Money is counted in whole cents, and leaves or enters somebody's purse here alone, each time with a line in the ledger:
 *
 *     spend(world, user, 'points', 300, '兑换商品') // refuses what isn't there
 *     earn(world, user, 'money', cents('9.90'), '退款')
 */
export const cents = (amount: unknown): number => Math.round(Number(amount || 0) * 100) || 0
export const yuan = (amount: number): string => (amount / 100).toFixed(2)
export const sum = (numbers: number[]): number => numbers.reduce((total, number) => total + number, 0)

/** Money in cents, the star club's players in hundredths; points, pieces (gold) and stars are whole. */
export type Currency = 'money' | 'points' | 'pieces' | 'stars' | 'players'

export interface Movement {
  id: number
  uid: number
  currency: Currency
  /** Below 0 when it was spent. */
  amount: number
  title: string
  /** Of what was bought, or paid back, where it has one. */
  product_type?: number
  time: number
}
export const ledger = slice('ledger', (): Movement[] => [])

export function balance({ now_money, total_point, own }: User, currency: Currency): number {
  if (currency === 'money') return cents(now_money)
  return currency === 'points' ? total_point : (own[currency] ?? 0)
}

export function earn(
  world: World,
  user: User,
  currency: Currency,
  amount: number,
  title: string,
  product_type?: number,
): void {
  if (!amount) return
  const left = balance(user, currency) + amount
  if (currency === 'money') user.now_money = yuan(left)
  else if (currency === 'points') user.total_point = left
  else user.own[currency] = left
  const id = world.id('movement')
  ledger(world).push({ id, uid: user.uid, currency, amount, title, product_type, time: world.now() })
}

const SHORT: Record<Currency, string> = {
  money: '余额不足',
  points: '积分不足',
  pieces: '金币不足',
  stars: '您当前剩余的球星值不足',
  players: '球员不足',
}

export function spend(
  world: World,
  user: User,
  currency: Currency,
  amount: number,
  title: string,
  product_type?: number,
): void {
  if (!Number.isInteger(amount) || amount < 0) throw refuse(400, '数量有误')
  if (balance(user, currency) < amount) throw refuse(400, SHORT[currency])
  earn(world, user, currency, -amount, title, product_type)
}
