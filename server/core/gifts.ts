import { receiveGiftCardKey, receiveGiftStoreProduct, recStoreGift } from '../../src/api/warehouse.ts'
import { addressesOf } from './addresses.ts'
import { answer, refuse, said } from './endpoints.ts'
import type { User } from './users.ts'
import { slice, type World } from './world.ts'

/**
 * Gifts: made by one user, claimed once by another, or expired. An area says what happens at the claim; until then the
 * thing stays with its giver:
 *
 *     giftable<{ secret_id: number }>('keys', (world, { from, thing }, taker) => handOver(world, thing, from, taker))
 *     const id = makeGift(world, 'keys', user.uid, { secret_id })
 *
 * What the claim returns is the reply's data; it may refuse, and then the gift stays open.
 */
export type GiftKind = 'goods' | 'book' | 'keys' | 'ticket'
export interface Gift<T = unknown> {
  id: string
  kind: GiftKind
  from: number
  /** Who has it now; 0 while nobody has taken it. */
  to: number
  thing: T
  made: number
  until: number
  /** What the taker was told, for a phone that hasn't heard it. */
  reply?: object
}
type Claim<T> = (world: World, gift: Gift<T>, taker: User) => object | undefined

const DAY = 86_400_000
const claims = new Map<GiftKind, Claim<unknown>>()
export const giftable = <T>(kind: GiftKind, claim: Claim<T>) => void claims.set(kind, claim as Claim<unknown>)

export const gifts = slice('gifts', (): Record<string, Gift> => ({}))

/** As the records count them; `isThere`: its giver still has what nobody has taken yet. */
export const giftState = (world: World, { to, until }: Gift, isThere: boolean) =>
  to ? 1 : isThere && until > world.now() ? 0 : 2

export function makeGift<T>(world: World, kind: GiftKind, from: number, thing: T): string {
  const id = `g${world.id('gift')}`
  gifts(world)[id] = { id, kind, from, to: 0, thing, made: world.now(), until: world.now() + DAY }
  return id
}

function claim(world: World, user: User, id: unknown, ...kinds: GiftKind[]) {
  const gift = gifts(world)[String(id)]
  if (!gift || !kinds.includes(gift.kind)) throw refuse(400, '礼物不存在或已失效')
  const { kind } = gift
  if (gift.to === user.uid) return gift.reply ?? null
  if (gift.to) throw refuse(kind === 'goods' ? 455 : 400, '礼物已被领取')
  if (gift.from === user.uid) throw refuse(kind === 'goods' ? 454 : 400, '等待好友领取')
  if (gift.until <= world.now()) throw refuse(kind === 'goods' ? 456 : 400, '赠送已失效')
  if (!addressesOf(world, user.uid).length) throw refuse(452, '请先填写收货地址，再领取礼物')
  gift.reply = claims.get(kind)?.(world, gift, user)
  gift.to = user.uid
  return gift.reply ?? null
}

answer(recStoreGift, ({ world, user }, id) => {
  claim(world, user, id, 'goods')
  return said('已放入您的仓库')
})
answer(receiveGiftStoreProduct, ({ world, user }, id) => {
  claim(world, user, id, 'book')
  return said('已放入您的卡册')
})
/** Card keys of breaks, and tickets of chicken boxes. */
answer(receiveGiftCardKey, ({ world, user }, id) => said('卡密已到账', claim(world, user, id, 'keys', 'ticket')))
