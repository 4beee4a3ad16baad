import type { CardBreak } from '@/api/breaks'
import { isOn, sameId } from '@/utils/values'

type Limits = Partial<
  Pick<CardBreak, 'is_limit' | 'surplus_limit_count' | 'limit_type' | 'limit_count_time' | 'limit_buy_countdown'>
>

/** Free shares that an inviter may take here; only the way from the activity's page leads to them. */
export function inviteReward({ fission }: Partial<CardBreak>, activityId: string | undefined, from: string): number {
  const applies = from === 'ap' && Number(fission?.user_type) === 2 && sameId(activityId, fission?.id)
  return applies ? Math.max(0, Number(fission?.surplus_reward_num) || 0) : 0
}

/** The buyer has taken all that one may; free shares don't count. */
export const isLimited = (item: Limits, reward: number): boolean =>
  isOn(item.is_limit) && Number(item.surplus_limit_count) === 0 && reward <= 0

const surplus = (item: Limits) => Number(item.surplus_limit_count) || 0
const isTimed = (item: Limits) => Number(item.limit_count_time) > 0 && surplus(item) > 0

/** How many shares a choice of teams may hold: one where a limit runs in hours. Undefined: no limit binds. */
export const teamCap = (item: Limits, reward: number): number | undefined =>
  !isOn(item.is_limit) || reward > 0 ? undefined : isTimed(item) ? 1 : surplus(item)

/** The same for numbered boxes, where free shares are bound too, and hours count only for a limit of that type. */
export const boxCap = (item: Limits): number | undefined =>
  !isOn(item.is_limit) ? undefined : Number(item.limit_type) === 2 && isTimed(item) ? 1 : surplus(item)

/** What the buyer is told who has chosen more boxes than that. */
export const boxCapText = (item: Limits): string =>
  Number(item.limit_type) === 2 && Number(item.limit_count_time) > 0
    ? `超过${item.limit_count_time}小时内限购1份，请重新选盒`
    : `超过剩余限购数量${surplus(item)}，请重新选盒`

export const buyTitle = (item: Limits, reward: number, title = '去支付'): string =>
  isLimited(item, reward) ? '达到购买上限' : reward > 0 ? '免费购买' : title
