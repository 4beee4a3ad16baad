/*
 * Binds the flash sale calls to their paths as typed functions, reads through get and changes
 * through post. The same names and paths stand in activities.ts, so a changed path or argument has
 * to be changed in both.
 */
import { get, type Id, post } from './endpoint.ts'

type Plain = Record<string, unknown>
/**
 * Declared here rather than imported, so a change to the guest of endpoint.ts does not reach these
 * calls.
 */
const guest = { noAuth: true }
type FlashSale = { random_sec_kill_id: Id }

export const randomSeckillDetail = get<(id: Id, sale: FlashSale) => Plain & { product_random_sec_kill_info: Plain }>(
  'store/product/randomSeckill/detail/:id',
  guest,
)
export const userSecKill = post<(sale: FlashSale) => void>('activity/userSecKill')
export const usernewSecKill = post<(sale: FlashSale) => void>('activity/userGuideSecKill')
export const getTimedetail = get<(sale: FlashSale) => { expire_time: number }>('activity/currentTimesInfo')
export const reddot = get<() => { count: number }>('activity/readFlag')
export const randomSeckillList = get<(record: Plain) => Plain>('store/product/randomSeckill/lst')
export const seckillCategory = get<(record: Plain) => Plain>('store/product/randomSeckill/category', guest)
/**
 * Drops its first argument and hands the second to seckillCategory, which passes guest.
 */
export const randomSeckillCategory = (_: unknown, record: Plain) => seckillCategory(record)
export const userrandomRecord = get<(record: Plain) => Plain>('activity/randomRecord')
export const miaoshasm = get<() => Plain>('activity/ruleDesc/random_sec_kill_explain')
export const awardProduct = get<(record: Plain) => Plain>('activity/awardProduct')
export const shipin = post<(record: Plain) => Plain>('activity/browseAd')
export const tiqu = post<(record: Plain) => Plain>('activity/takeAward')
