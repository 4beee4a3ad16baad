import { relation, showRelations } from '../core/relations.ts'
import { findOffer } from './sales.ts'

/** Draws, team breaks and chicken boxes that people keep among their favourites. */
export const keptDraws = relation(13, 0, (world, id) => Boolean(findOffer(world, id)))

/** Empty for what isn't sold any more. */
showRelations(13, 0, (world, id) => {
  const offer = findOffer(world, id)
  if (!offer) return {}
  const { product_id, product_type, image, name, total, left, run } = offer
  return {
    product_type,
    fleet_schedule: {
      ...{ product_id, image, store_name: name, total_num: total, is_end: left ? 0 : 1 },
      schedule_number: run?.number ?? 0,
      fleet_group_info: { group_number: run?.group ?? 0 },
      fleetProductBuyList: run?.buyers ?? [],
    },
  }
})
