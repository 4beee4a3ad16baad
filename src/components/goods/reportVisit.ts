/*
 * Sends one 'visit' event per call through `erpTrigger`: without a uid the user goes out as 0, and
 * without a keyword `ext_params` is the string '{}'.
 */
import type { Id } from '@/api/endpoint'
import { ERP_ACTION, erpTrigger } from '@/services/analytics'
import { uid } from '@/store/app'

interface Visited {
  product_id: Id
  erp_product_id?: Id
  keyword?: string
}

/** Tells the operator from which list somebody opens goods. */
export const reportVisit = ({ product_id, erp_product_id, keyword }: Visited, origin: string) =>
  erpTrigger(ERP_ACTION.PRODUCT_ACTION, {
    user: uid.value ?? 0,
    action: 'visit',
    is_mh: 0,
    product_id,
    erp_id: erp_product_id,
    origin,
    ext_params: JSON.stringify({ keyword }),
  })
