import type { CardBreak } from '@/api/openCard'
import { money } from '@/utils/money'
import { isOn } from '@/utils/values'

/** A card-key break's states in words. */
export const STATUS_LABELS: Record<number, string> = { 2: '待商家上传报告', 4: '拆卡未组齐', 5: '待商家拆卡' }
export const BUY_LABELS: Record<number, string> = { ...STATUS_LABELS, 1: '立即购买', 3: '拆卡报告' }

/** "1天03∶05∶09"; the separator is the ratio sign. */
export function endText(seconds: number): string {
  if (seconds <= 0) return '0天0∶0∶0'
  const clock = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60]
  return `${Math.floor(seconds / 86_400)}天${clock.map((part) => String(part).padStart(2, '0')).join('∶')}`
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
