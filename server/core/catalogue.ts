import { BREAK_STATUS } from '../../src/api/codes.ts'
import type { World } from './world.ts'

/**
 * All that is sold in shares or draws, for what shows products of every kind: shops, search, recommendations. Areas add
 * their own; what is no longer on sale stays in it.
 */
export interface ListedProduct {
  product_id: number
  mer_id: number
  product_type: number
  store_name: string
  image: string
  price: string
  surplus_num: number
  total_num: number
  is_end: 0 | 1
  is_live: 0 | 1
  /** 1: on sale. */
  open_card_status: number
  mer_logo: string
  mer_show_name: string
  random_tag?: string
}
type Offer = (world: World, uid: number) => ListedProduct[]

const offers: Offer[] = []
export const offerProducts = (offer: Offer) => void offers.push(offer)

export const catalogue = (world: World, uid = 0): ListedProduct[] => offers.flatMap((offer) => offer(world, uid))

export const isOnSale = ({ open_card_status, is_end }: ListedProduct) =>
  open_card_status === BREAK_STATUS.onSale && !is_end

/** How many products each shop has on sale. */
export function openings(world: World): Record<number, number> {
  const counts: Record<number, number> = {}
  for (const { mer_id } of catalogue(world).filter(isOnSale)) counts[mer_id] = (counts[mer_id] ?? 0) + 1
  return counts
}
