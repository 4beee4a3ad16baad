/*
 * Turns the raw fields of an order and its break into what a page can print: a message for a
 * missed purchase, a banner, the cost lines and the latest tracking entry. The functions keep no
 * state and ask for nothing, so the same input gives the same text.
 */
import type { CardKey } from '@/api/breaks'
import { BREAK_STATUS } from '@/api/codes'
import type { TrackingEntry } from '@/api/orders'
import type { BreakOrder, BreakProgress } from '@/api/records'
import { money } from '@/utils/money'
import { isGiven } from '@/utils/values'
import { RESULT_NAMES } from '../keyResult'

/**
 * The text stops in mid-sentence, as the others in MISSED do, so whatever shows it has to supply
 * the ending.
 */
const REFUND_COMES = '购买失败，如您已支付但未获得卡密，平台将退款，如需加急可'
/** The record's states in which nothing was bought after all. */
const MISSED: Record<number, string> = {
  8: REFUND_COMES,
  9: REFUND_COMES,
  10: '购买失败，已退款，如有异常可',
  11: '购买失败，发起的退款已被关闭，如有疑问请',
}
/**
 * Number lets 8 and "8" find the same text; a missing status becomes NaN and yields undefined.
 */
export const missedText = (errStatus: unknown): string | undefined => MISSED[Number(errStatus)]

/** "1天1小时1分钟"; seconds aren't told. */
export function remaining(seconds: number): string {
  // Negative time counts as 0. For 90061 seconds: 1 day, 25 % 24 = 1 hour, 1501 % 60 = 1 minute.
  const left = Math.max(0, Math.floor(seconds))
  return `${Math.floor(left / 86_400)}天${Math.floor(left / 3600) % 24}小时${Math.floor(left / 60) % 60}分钟`
}

export interface Banner {
  title: string
  lines: string[]
  result?: 'hit' | 'base'
}

/** Where the break of an order stands. */
export function bannerOf(
  item: Partial<BreakProgress>,
  left: number,
  isLuckyBox: boolean,
  isSent: boolean,
  keys: CardKey[] = [],
): Banner {
  const status = Number(item.open_card_status)
  if (status === BREAK_STATUS.onSale) return { title: '待组齐', lines: [`倒计时 ${remaining(left)}`] }
  if (status === BREAK_STATUS.awaitingReport) return { title: '待拆卡', lines: ['等待商家直播拆卡并上传直播录像'] }
  if (status === BREAK_STATUS.failed) return { title: '未组齐', lines: ['本次拆卡作废，实际付款金额会自动原路退回'] }
  // An item that isn't loaded yet has the status NaN, which equals none of the cases, and gets a
  // blank banner here.
  if (status !== BREAK_STATUS.published) return { title: '', lines: [] }
  if (Number(item.is_prize)) {
    const lines = ['恭喜您，已中Hit卡！', ...(isSent ? [] : ['等待商家发货中...'])]
    return { title: '已中Hit卡', lines, result: 'hit' }
  }
  // The length is checked because every() is true for an empty list, which would show an order
  // without keys as sent.
  if (keys.length && keys.every(({ is_send }) => isGiven(is_send))) return { title: RESULT_NAMES.sent, lines: [] }
  const isNamed = isLuckyBox || [0, 1, 2].includes(Number(item.pokemon_status))
  return { title: isNamed ? '已中base卡' : '', lines: ['已中精美base，可前往仓库提货'], result: 'base' }
}

/** What an order cost, line by line. */
export function amountsOf(order: BreakOrder): [name: string, value: string][] {
  if (!order.orderProduct) {
    return [
      ['积分支付：', String(order.point ?? 0)],
      ['实际支付：', `￥${money(0)}`],
    ]
  }
  const reductions = (
    [
      ['首抽优惠：', order.first_reduce_amount],
      ['优惠券金额：', order.coupon_price],
      ['满减优惠：', order.full_reduction_amount],
      ['随机立减：', order.purchase_discount],
    ] as const
  )
    .filter(([, amount]) => Number(amount) > 0)
    .map(([name, amount]): [string, string] => [name, `-￥${money(amount)}`])
  // Missing and zero reductions were filtered out; if none is left, a single line with 0 takes
  // their place.
  return [
    ...(reductions.length ? reductions : [['优惠金额：', '0'] as [string, string]]),
    ['实际支付：', `￥${money(order.pay_price)}`],
  ]
}

/** How far a parcel has come: some carriers tell the newest first, some last. */
export const newestOf = (tracking: TrackingEntry[]) =>
  tracking.reduce<TrackingEntry | undefined>(
    (newest, one) => (newest && newest.time > one.time ? newest : one),
    undefined,
  )
