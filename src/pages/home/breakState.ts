import { BREAK_STATUS } from '@/api/codes'

/** What stands in the place of the price, by the state of a break: the price itself only while it is on sale. */
const WORDS: Record<number, string> = { 2: '已拼成', 3: '已拼成', 4: '未组齐', 5: '已拼成' }

export const breakState = (open_card_status: unknown, price: string): string =>
  Number(open_card_status) === BREAK_STATUS.onSale ? price : (WORDS[Number(open_card_status)] ?? '')
