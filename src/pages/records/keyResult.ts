import type { CardKey } from '@/api/breaks'
import { isGiven } from '@/utils/values'

export type KeyResult = 'waiting' | 'hit' | 'base' | 'sent'
export const RESULT_NAMES: Record<KeyResult, string> = {
  waiting: '待拆卡',
  hit: '获Hit卡',
  base: '获base卡',
  sent: '已送出',
}

/** As lists of keys tell it. */
export const listedResult = ({ win_status }: CardKey): KeyResult =>
  (['waiting', 'hit', 'base'] as const)[Number(win_status)] ?? 'sent'

/** As an order tells it, whose break has been opened or not. */
export function orderedResult({ is_send, add_product_id }: CardKey, isOpened: boolean): KeyResult {
  if (isGiven(is_send)) return 'sent'
  if (!isOpened) return 'waiting'
  return Number(add_product_id) > 0 ? 'hit' : 'base'
}
