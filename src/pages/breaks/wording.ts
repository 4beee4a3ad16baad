import type { CardBreak } from '@/api/breaks'
import { money } from '@/utils/money'
import { two } from '@/utils/time'
import { isOn } from '@/utils/values'

/** "1天03:05:09". */
export function endText(seconds: number, colon: string): string {
  if (seconds <= 0) return `0天${[0, 0, 0].join(colon)}`
  const clock = [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60]
  return `${Math.floor(seconds / 86_400)}天${clock.map(two).join(colon)}`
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

/** Some breaks are paid with what the star club gives: their buyers are sent there first. */
export function needsClub(item: Partial<CardBreak>): boolean {
  const { is_first_buy, first_buy_price, price, have_original_coupon, pokemon_status } = item
  const isFree = isOn(is_first_buy) && Number.parseFloat(String(first_buy_price)) === 0
  return !isFree && Number(price) > 0 && Number(have_original_coupon) === 2 && Number(pokemon_status) === 2
}
