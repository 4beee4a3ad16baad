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
}

/** A chicken lucky box: groups of rounds, whose chicken tickets meet in a final draw. */
export interface ChickenBox {
  product_id: number
  product_type: 8
  mer_id: number
  name: string
  image: string
  prize: string
  groups: Group[]
}

export interface Group {
  fleet_group_id: number
  number: number
  /** 5 opened, 6 sold out and not opened yet; anything else: under way. */
  status: number
  rounds: Round[]
  finals: { nickname: string; avatar: string; teams: string[]; won: string }[]
}

export interface Round {
  group_schedule_id: number
  number: number
  /** 1 not started, 2 on sale or sold out, 3 drawn. */
  status: 1 | 2 | 3
  total: number
  left: number
  soldOut: number
  recording?: { url: string; time: number }
  draws: { nickname: string; avatar: string; level: string; keys: string[]; won: string }[]
}
