/*
 * Works out a parcel's tracking entries from the world's clock at each call: fixed stations are
 * dated from the hand-over, those still ahead are dropped, and the rest are turned round so that
 * the newest leads.
 */
import type { TrackingEntry } from '../../src/api/orders.ts'
import { moment } from '../core/clock.ts'
import type { World } from '../core/world.ts'
import type { GoodsOrder, ShopOrder } from './records.ts'

export const COURIERS = ['顺丰速运', '京东快递', '中通快递', '圆通速递', '韵达快递', '申通快递', '极兔速递', '邮政 EMS']

const HOUR = 3_600_000
/** Hours after the parcel was handed over, and what is told then. */
const STATIONS: [hours: number, text: (city: string) => string][] = [
  [0, () => '商家已打包出库，等待快递员上门揽收'],
  [0.01, () => '【义乌市】快件已由义乌商贸营业点揽收'],
  [5, () => '【义乌市】快件已到达义乌转运中心，正在分拣'],
  [9, (city) => `【义乌市】快件已发往${city}转运中心`],
  [21, (city) => `【${city}】快件已到达${city}转运中心`],
  [26, (city) => `【${city}】快递员正在为您派送，请保持电话畅通`],
  [30, (city) => `【${city}】快件已送达，请及时取件并在收货前检查外包装`],
]

/** What has happened so far, the newest first. */
export function stationsOf(world: World, { address }: GoodsOrder, { sent }: ShopOrder): TrackingEntry[] {
  if (!sent) return []
  // Confirmed receipt ends the journey. Confirmed 22 hours after hand-over, a parcel doesn't show
  // the stations at 26 and 30, however late it is read.
  const end = Math.min(world.now(), sent.arrived ?? Infinity)
  const told = STATIONS.map(([hours, text]) => ({ time: sent.time + hours * HOUR, text }))
  // Other ways of sending keep just the entry at hour 0, with its text replaced.
  const stations = sent.by === 1 ? told : told.slice(0, 1).map((one) => ({ ...one, text: () => '商家已安排专人送货' }))
  const passed = stations.filter(({ time }) => time <= end)
  if (sent.arrived) passed.push({ time: sent.arrived, text: () => '您已确认收货，感谢您的支持' })
  return passed.reverse().map(({ time, text }) => ({ context: text(address?.city ?? '当地'), time: moment(time) }))
}
