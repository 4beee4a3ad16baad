/*
 * Decides which draws can be kept as favourites and renders a kept one as a row with its schedule.
 * Both callbacks look the offer up afresh by id, so the row follows current stock, and an id
 * without an offer gets an empty row.
 */
import { PRODUCT_TYPE, RELATION } from '../../src/api/codes.ts'
import { relation, showRelations } from '../core/relations.ts'
import { findOffer } from './sales.ts'

const KEPT: number[] = [PRODUCT_TYPE.teamBreak, PRODUCT_TYPE.chickenBox]
/** Team breaks and chicken boxes that people keep. */
export const keptDraws = relation(RELATION.draw, (world, id) => KEPT.includes(findOffer(world, id)?.product_type ?? 0))

showRelations(RELATION.draw, (world, id) => {
  const offer = findOffer(world, id)
  if (!offer) return {}
  const { product_id, product_type, name, image, total, left, run = 0, group, buyers = [] } = offer
  return {
    product_type,
    fleet_schedule: {
      product_id,
      image,
      store_name: name,
      schedule_number: run,
      total_num: total,
      ...(group && { fleet_group_info: { group_number: group } }),
      is_end: left ? 0 : 1,
      fleetProductBuyList: buyers.map(({ avatar }) => ({ avatar })),
    },
  }
})
