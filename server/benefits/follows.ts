/*
 * Supplies what is shown for a relation of the merchant kind: the merchant's id, logo and name,
 * with a count of its breaks now on sale.
 */
import { RELATION } from '../../src/api/codes.ts'
import { STATUS } from '../breaks/records.ts'
import { breaks } from '../breaks/state.ts'
import { merchants } from '../core/merchants.ts'
import { showRelations } from '../core/relations.ts'

showRelations(RELATION.merchant, (world, id) => {
  const { mer_id, logo: mer_logo, name: mer_show_name } = merchants(world)[Number(id)]!
  const on_sale = breaks(world).filter(
    (product) => product.mer_id === mer_id && product.status === STATUS.onSale,
  ).length
  return { merchant: { mer_id, mer_logo, mer_show_name }, on_sale }
})
