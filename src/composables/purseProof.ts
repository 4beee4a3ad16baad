import type { Amount } from '@/api/endpoint'
import { sub } from '@/utils/money'
import { MINUTE } from '@/utils/time'

/**
 * What a purse tells of a price after a lost reply: it was paid, or it wasn't. When the purse has also changed otherwise,
 * by an income or by a purchase on another phone, it tells nothing.
 */
export function purseProof<A extends unknown[]>(purse: () => Promise<unknown>, price: (...args: A) => Amount) {
  return {
    lag: MINUTE,
    mark: async (...args: A) => ({ before: Number(await purse()), price: price(...args) }),
    async isDone({ before, price }: { before: number; price: Amount }) {
      const left = Number(await purse())
      return left === sub(before, price) || (left === before ? false : undefined)
    },
  }
}
