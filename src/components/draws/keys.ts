import type { Query } from '@/platform/address'
import { loadAhead, openPage } from '@/platform/pages'
import type { Purchase } from './kinds'

/** Names the keys that a purchase in a chicken round brings; other draws have none. */
export const keysOf = ({ kind, sale }: Purchase, num: number): Query | undefined =>
  kind === 'chicken' ? { num, id: sale.schedule_id, group_id: sale.fleet_group_info?.fleet_group_id } : undefined

const REVEAL = 'pages/users/user_lucky_box/lucky_box_open_card'
export const showKeys = (keys: Query) => void openPage(REVEAL, keys)
export const fetchReveal = () => loadAhead(REVEAL)
