import type { BreakStatus } from '../../src/api/breaks.ts'
import { BREAK_STATUS, PRODUCT_TYPE } from '../../src/api/codes.ts'
import type { Cart } from '../core/carts.ts'
import type { Order } from '../core/orders.ts'
import type { FullReduction } from './pricing.ts'

/** What this area keeps in a world. Amounts are whole cents, times are milliseconds. */

export const STATUS = BREAK_STATUS
export const { cardKey: CARD_KEY, luckyBox: LUCKY_BOX } = PRODUCT_TYPE

/**
 * How shares are sold: `share` draws any key at once, `left` shows first what is left, `teams` draws among a chosen
 * team's keys, `boxes` sells numbered boxes.
 */
export type Way = 'share' | 'left' | 'teams' | 'boxes'

export interface CardKey {
  secret_id: number
  team_id: number
  player: string
  english: string
  kind: string
  code: string
  /** "12/25"; empty for an unnumbered card. */
  run: string
  /** Stands for all cards of its team. */
  isTeamCard: boolean
  isHit: boolean
  /** The sale that drew it; 0 while it is for sale. */
  sale: number
  /** The box that it came out of. */
  box: number
  /** The orders by which it was received as a gift, one after the other; the last one has it. */
  gifts?: number[]
  /** Of the card that it won, as the broadcaster took them; and whether that was one of the best. */
  photos?: string[]
  isGood?: boolean
}

export interface Team {
  team_id: number
  name: string
  area: string
  price: number
}

export interface Break {
  product_id: number
  product_type: typeof CARD_KEY | typeof LUCKY_BOX
  mer_id: number
  name: string
  about: string
  series: string
  packing: string
  image: string
  pictures: string[]
  goodCards: string[]
  way: Way
  /** The buy way as lists and details call it. */
  tag: string
  /** Listed under 原盒, not under 搓卡密. */
  isOriginalBox: boolean
  status: BreakStatus
  price: number
  firstPrice?: number
  /** So many shares for one buyer; with `hours`, one share in so many hours. */
  limit?: { count: number; hours?: number }
  reductions: FullReduction[]
  activities: { title: string; content: string }[]
  /** What a buyer must have done first. */
  asks?: 'follow' | 'realName'
  isPaused?: boolean
  isLive?: boolean
  /** When its result was first published. */
  published?: number
  /** How often its published report was changed. */
  changes?: number
  /** Of its opening. */
  recording?: { url: string; time: number; isCut?: boolean }
  /** Its buyers may invite friends; one who buys so many shares brings the inviter a free one. */
  inviteGoal?: number
  /** The coupon decides how many shares are bought; or only what the star club gives buys them. */
  boughtWith?: 'coupon' | 'club'
  theme: number
  started: number
  ends: number
  teams: Team[]
  keys: CardKey[]
}

/** A line of the purchase records: a buyer of this world, or one of the many others, whose `uid` is 0. */
export interface Sale {
  id: number
  product_id: number
  uid: number
  nickname: string
  avatar: string
  isAnonymous: boolean
  num: number
  time: number
}

/** What a buyer wants of a break. */
export interface Choice {
  num: number
  teams?: { team_id: number; num: number }[]
  boxes?: number[]
}

export interface BreakCart extends Cart {
  /** Each phone has its own. */
  login: string
  choice: Choice
  /** Paid by invitations. */
  isFree: boolean
  /** What was chosen, once it is ordered: other boxes may have been sold in place of those. */
  asked?: Choice
  /** Boxes are held for the buyer until then; 0 once they are let go. */
  heldUntil: number
}

export interface BreakOrder extends Order {
  product_id: number
  choice: Choice
  isFree: boolean
  isAnonymous: boolean
  /** Received, not bought. */
  isGift?: boolean
}
