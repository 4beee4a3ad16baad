import type { CardKey } from '@/api/breaks'
import { isGiven, isOn } from '@/utils/values'

/** A key of an order with its place in it. It turns for a moment, and then it is open. */
export interface RevealKey extends CardKey {
  index: number
  isTurning: boolean
  isOpen: boolean
}

/** How a card turns over: its other face comes into sight at half-time, and then it comes to rest. */
export const TURN = { seen: 300, landed: 450, over: 1400 }

/** What stands under a card that was turned over: one line for a lucky box, up to three for a card key. */
export function keyLines(key: CardKey, isLuckyBox: boolean): string[] {
  if (isLuckyBox) return [key.star_secret ?? '']
  const { player_chinese_name: chinese, player_english_name: english, team_name, xianbian, kazhong } = key
  const join = (...texts: (string | undefined)[]) => texts.filter(Boolean).join('|')
  return [join(chinese, english), join(team_name, xianbian), kazhong ?? ''].filter(Boolean)
}

export const isTeamCard = ({ special_effects }: CardKey): boolean => special_effects === 'TEAM'

/** It can be felt before it is turned over. */
export const shakes = ({ shake }: CardKey): boolean => isOn(shake)

/** Worth more light than the others. */
export const isSpecial = (key: CardKey): boolean => shakes(key) || isTeamCard(key)

/** The closed face has effect art of its own, which is drawn larger and never darkened. */
export const hasEffects = ({ vfx_pic }: CardKey): boolean => isGiven(vfx_pic)
