import type { CartCreateRequest, CartEntry } from '@/api/checkout'
import { postCartAddNoVerify } from '@/api/checkout'
import type { Envelope, Id } from '@/api/endpoint'
import type { ProductDetail } from '@/api/mall'
import { toast, whileLoading } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { tellFailure } from '@/services/notices'
import { leadOn, type WaysOn } from './refusals'

/** What the buyer wants: any share, shares of some teams, or numbered boxes. */
export type Choice =
  { way: 'share' } | { way: 'teams'; teams: { team_id: Id; count: number }[] } | { way: 'boxes'; boxes: number[] }

/** The invite activity that pays for a free share. */
type FreeShare = { activityId: Id } | undefined

export function cartRequest(
  product_id: string,
  { sku, product_type }: Pick<ProductDetail, 'sku' | 'product_type'>,
  choice: Choice,
  free?: FreeShare,
): CartCreateRequest {
  return {
    cart_num: choice.way === 'boxes' ? choice.boxes.length : 1,
    is_new: 1,
    product_attr_unique: sku?.['']?.unique ?? '',
    product_id,
    product_type: Number(product_type),
    ...(choice.way === 'teams' && { team_info: choice.teams.map(({ team_id, count }) => ({ team_id, num: count })) }),
    ...(choice.way === 'boxes' && { select_number: choice.boxes }),
    ...(free && { act_id: free.activityId, is_free: 1 as const }),
  }
}

interface CartWays extends WaysOn {
  /** Looks at a refusal first, to drop what can't be bought any more. */
  refused?: (reply: Envelope) => void
}

/**
 * Puts something into the cart. Undefined when the server refused it, which the buyer then knows, or when he has left the
 * page meanwhile.
 */
export async function takeToCart(
  request: () => Promise<CartCreateRequest>,
  ways: CartWays,
): Promise<CartEntry | undefined> {
  const page = topPage.value
  try {
    const reply = await whileLoading(async () => postCartAddNoVerify(await request()))
    if (topPage.value !== page) return undefined
    if (Number(reply.status) === 200) return reply.data
    ways.refused?.(reply)
    if (!(await leadOn(reply, ways))) void toast(reply.message || '请求失败')
  } catch (error) {
    tellFailure(error, '请求失败')
  }
  return undefined
}
