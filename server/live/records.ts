import type { LiveMessage } from '../../src/api/live.ts'

/** What this area keeps in a world. Times are milliseconds. */

export interface Room {
  room_id: number
  product_id: number
  mer_id: number
  /** The broadcaster; 0 where the server itself shows a film. */
  uid: number
  state: 'ready' | 'live' | 'ended'
  /** Viewers get an address to play in place of the broadcaster's own picture. */
  isStream: boolean
  began: number
  ended: number
  /** The broadcaster's last heartbeat. */
  heard: number
  notice: string
  /** Newest first. */
  messages: LiveMessage[]
  /** What is being recorded now: a round of a chicken box, or, with 0, the break as a whole. */
  recording?: { schedule: number; began: number }
  /** Nothing more was heard of the broadcaster, while this was being recorded. */
  cut?: Pick<Room, 'recording'>
}
