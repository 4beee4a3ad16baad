/*
 * Derives the label, time line, buttons and page parameter of a schedule row from the row alone;
 * nothing is fetched or stored here. Two questions steer the result: whether the product is of the
 * chicken box type, and whether such a row is a final draw, which has its own status and time
 * fields. The names in `Action` are turned into page openings by useLiveActions, which also passes
 * on the string from `roundInfo`.
 */
import { BREAK_STATUS, GROUP_STATUS, PRODUCT_TYPE, ROUND_STATUS } from '@/api/codes'
import type { Id } from '@/api/endpoint'
import type { LiveSchedule } from '@/api/live'
import { two } from '@/utils/time'
import { isOn } from '@/utils/values'

/** What a row of the broadcaster's list says and offers: before its live, and after it. */

export type Action = 'live' | 'playback' | 'enterRound' | 'viewRound' | 'report' | 'enterCards' | 'change'

const isChicken = ({ product }: LiveSchedule) => Number(product.product_type) === PRODUCT_TYPE.chickenBox
const isFinal = (row: LiveSchedule) => isOn(row.is_chicken_group)

/** "03组-12期"; a final draw belongs to its group as a whole. */
export function runOf(row: LiveSchedule, isOver: boolean): string {
  if (!isChicken(row)) return ''
  // After the live the group number lies on the row itself, before it in the nested group. A final
  // draw of group 3 reads "03组-吃鸡" once it is over, but still shows its schedule number until
  // then.
  const group = isOver ? row.group_number : row.chickenFleetGroup?.group_number
  const round = isOver && isFinal(row) ? '吃鸡' : `${two(Number(row.schedule_number))}期`
  return `${two(Number(group))}组-${round}`
}

export function timeOf(row: LiveSchedule, isOver: boolean): string {
  if (!isChicken(row)) return `售完时间：${row.sold_out_time ?? ''}`
  if (isFinal(row)) return `${isOver ? '参与时间' : '售完时间'}：${row.join_time}`
  return `${isOver ? '上传时间' : '售完时间'}：${row.sold_out_time ?? ''}`
}

export function actionsOf(row: LiveSchedule, isOver: boolean): { text: string; action: Action }[] {
  if (!isOver) return [{ text: '直播开卡', action: 'live' }]
  // Compared as text, so 0 and '0' both offer the playback, while a row without the field offers
  // none.
  const playback = String(row.is_chicken_group) === '0' ? [{ text: '回放', action: 'playback' as const }] : []
  return [...playback, ...resultActions(row)]
}

function resultActions(row: LiveSchedule): { text: string; action: Action }[] {
  // A status that is undefined becomes NaN, which equals no code, so such a row ends with no
  // buttons.
  const [round, group, cards] = [row.schedule_status, row.group_status, row.open_card_status].map(Number)
  if (isChicken(row)) {
    // A final draw goes by the status of its group, a round by its own; the two comparisons below
    // then serve both.
    const [status, waits, entered] = isFinal(row)
      ? [group, GROUP_STATUS.waiting, GROUP_STATUS.opened]
      : [round, ROUND_STATUS.onSale, ROUND_STATUS.drawn]
    if (status === entered) return [{ text: '查看录入', action: 'viewRound' }]
    return status === waits ? [{ text: '录入结果', action: 'enterRound' }] : []
  }
  if (cards === BREAK_STATUS.awaitingReport) return [{ text: '录入结果', action: 'enterCards' }]
  if (cards !== BREAK_STATUS.published) return []
  return [
    { text: '拆卡报告', action: 'report' },
    { text: '更多', action: 'change' },
  ]
}

/** What the page for a result wants to know of a round or a final draw. */
export type RoundInfo = Pick<LiveSchedule, 'is_chicken_group' | 'group_schedule_id' | 'product_id'> & {
  chickenFleetGroup: { group_number?: number; fleet_group_id?: Id }
}
export const roundInfo = (row: LiveSchedule): string => {
  const { is_chicken_group, chickenFleetGroup, group_schedule_id, product_id, fleet_group_id, group_number } = row
  // A final draw has its group fields moved under `chickenFleetGroup`, so whoever parses the
  // string finds the group number in one place for both kinds.
  return JSON.stringify(
    isFinal(row)
      ? { is_chicken_group, chickenFleetGroup: { fleet_group_id, group_number }, product_id }
      : { is_chicken_group, chickenFleetGroup, group_schedule_id, product_id },
  )
}
