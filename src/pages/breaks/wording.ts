import type { CardBreak } from '@/api/openCard'
import { money } from '@/utils/money'
import { two } from '@/utils/time'
import { isOn } from '@/utils/values'

/** The values of `open_card_status`. */
export const STATUS = { onSale: 1, awaitingReport: 2, published: 3, failed: 4, awaitingOpening: 5 } as const

/** While the merchant is at work, or when all is over, there is nothing to press. */
export const IDLE_LABELS: Record<number, string> = {
  [STATUS.awaitingReport]: '待商家上传报告',
  [STATUS.failed]: '拆卡未组齐',
  [STATUS.awaitingOpening]: '待商家拆卡',
}
export const BUY_LABELS: Record<number, string> = {
  ...IDLE_LABELS,
  [STATUS.onSale]: '立即购买',
  [STATUS.published]: '拆卡报告',
}

/** "1天03∶05∶09"; the separator is the ratio sign. */
export function endText(seconds: number): string {
  if (seconds <= 0) return '0天0∶0∶0'
  const clock = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60]
  return `${Math.floor(seconds / 86_400)}天${clock.map(two).join('∶')}`
}

/** The price of a buyer's first share, where there is one. */
export const firstPrice = ({ is_first_buy, first_buy_price }: Partial<CardBreak>): string | undefined =>
  isOn(is_first_buy) && first_buy_price ? money(first_buy_price) : undefined

/** How shares are sold: by team, in numbered boxes, any key that is left, or a plain random share. */
export function buyWay({
  random_type,
  is_half,
  is_half_random,
}: Partial<CardBreak>): 'teams' | 'boxes' | 'left' | 'share' {
  if (Number(random_type) === 3) return 'boxes'
  if (Number(random_type) !== 2) return 'share'
  return isOn(is_half) && isOn(is_half_random) ? 'left' : 'teams'
}
