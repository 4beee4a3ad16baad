/*
 * Words a row of the point ledger: its title and, where it applies, the number bought.
 */
import type { PointLogRow } from '@/api/points'

const TITLES: Record<string, string> = {
  1: '商城购买商品',
  2: '商品兑换积分',
  3: '一番赏开奖赠送积分',
  4: '参与一番赏',
  5: '参与小车队',
  6: '小车队撤销积分退还',
  7: '参与吃鸡福盒',
  8: '参与拆卡',
  9: '拆卡未组齐退款',
  10: '成就达成获得',
}
const GIFT = 11
const PRODUCTS: Record<string, string> = { 6: '小车队', 7: '一番赏', 8: '吃鸡福盒', 9: '拆卡', 11: '福盒' }
/** What a purchase counts in. */
const UNITS: Record<string, string> = { 1: '份', 2: '份', 6: '份', 8: '份', 4: '抽', 5: '抽', 7: '抽' }

export const titleOf = ({ from_type, product_type }: PointLogRow): string =>
  Number(from_type) === GIFT
    ? `购买${PRODUCTS[String(product_type)] ?? ''}赠送积分`
    : (TITLES[String(from_type)] ?? '------')

/**
 * Only amounts above 1 with a known unit are shown: from_type 4 with num 3 gives " (3抽)", with num
 * 1 nothing.
 */
export function countOf({ from_type, num }: PointLogRow): string {
  const unit = UNITS[String(from_type)]
  return Number(num) > 1 && unit ? ` (${num}${unit})` : ''
}
