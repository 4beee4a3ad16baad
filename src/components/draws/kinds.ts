import { ARTICLE, PRODUCT_TYPE } from '@/api/codes'
import type { Amount, Id } from '@/api/endpoint'
import type { ProductDetail } from '@/api/mall'
import type { DrawSale } from '@/api/teams'
import type { PageName } from '@/platform/pages'

interface Kind {
  product_type: number
  /** For the page that tells of a payment: it leads back to where the purchase began. */
  open_type: string
  /** The article "购买须知". */
  terms: number
  /** Where buyers find what they have bought. */
  records: PageName
}

/** One, five or ten draws of a pool; places in a team break's period; keys of a chicken round. */
export const KINDS = {
  pool: {
    product_type: PRODUCT_TYPE.prizeDraw,
    open_type: 'fan',
    terms: ARTICLE.drawRules,
    records: 'pages/users/user_join_reward/index',
  },
  team: {
    product_type: PRODUCT_TYPE.teamBreak,
    open_type: 'car',
    terms: ARTICLE.teamRules,
    records: 'pages/users/user_join_cards/index',
  },
  chicken: {
    product_type: PRODUCT_TYPE.chickenBox,
    open_type: 'kun',
    terms: ARTICLE.teamRules,
    records: 'pages/users/user_lucky_box/mine_lucky_box',
  },
} satisfies Record<string, Kind>

/** What is on sale, as its page has loaded it. */
export interface Offer {
  product: ProductDetail
  sale: DrawSale & {
    limit_count?: number
    gift_point_rate?: Amount
    /** The period or the round. */
    schedule_id?: Id
    fleet_group_info?: { fleet_group_id: Id }
  }
  /** The odds of each prize; blanks have no name. */
  rates: { level: string; name: string; rate: Amount }[]
  /** How many can be bought at once, where the buyer may change the count. */
  most?: number
}

/** An offer in the cart: what the page loads meanwhile changes nothing of it. */
export interface Purchase extends Offer {
  kind: keyof typeof KINDS
  cart_id: Id
  num: number
  /** Of all purchases on one page. */
  memory: { hasAgreed: boolean; isReported: boolean }
}
