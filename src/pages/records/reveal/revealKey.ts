import type { CardKey } from '@/api/openCard'

/** A key of an order with its place in it, and whether it has been turned over. */
export interface RevealKey extends CardKey {
  index: number
  isOpen: boolean
}

/** What stands under a card that was turned over: one line for a lucky box, up to three for a card key. */
export function keyLines(key: CardKey, isLuckyBox: boolean): string[] {
  if (isLuckyBox) return [key.star_secret ?? '']
  const { player_chinese_name: chinese, player_english_name: english, team_name, xianbian, kazhong } = key
  const join = (...texts: (string | undefined)[]) => texts.filter(Boolean).join('|')
  return [join(chinese, english), join(team_name, xianbian), kazhong ?? ''].filter(Boolean)
}

/** The closed face has effect art of its own, which is drawn larger and never darkened. */
export const hasEffects = ({ vfx_pic }: CardKey): boolean => Boolean(vfx_pic) && vfx_pic !== '0'
