/*
 * Declares the calls for lists, a temporary store and opening; `xkhfOpen` takes the path's id from
 * the record and still passes the record on whole.
 */
import { get, type Id, post } from './endpoint.ts'

type Plain = Record<string, unknown>

export const activityList = get<() => { product_id: Id }[]>('activity/lst2', { noAuth: true })
export const storeTemp = get<(record: Plain) => Plain>('user/store_temp')
export const xkhfList = get<(record: Plain) => Plain>('xkhf/lst', { noAuth: true })
export const openXkhf = post<(id: Id, record: Plain) => Plain>('store/product/manghe/xkhf_open/:id')
export const xkhfOpen = (record: { xkhf_manghe_id: Id } & Plain) => openXkhf(record.xkhf_manghe_id, record)
