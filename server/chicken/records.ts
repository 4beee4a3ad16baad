import type { DRAW_TYPE, GROUP_STATUS, PRODUCT_TYPE, ROUND_STATUS } from '../../src/api/codes.ts'

/** What this area keeps in a world. Times are milliseconds, prices cents. */

/** `uid` 0: one of the many others. */
export interface Person {
  uid: number
  nickname: string
  avatar: string
}

export interface Prize {
  product_id: number
  name: string
  image: string
  /** What the warehouse gives for it; 0: it can't be exchanged. */
  points: number
}

/** A chicken lucky box: groups of rounds, whose chicken tickets meet in a final draw. */
export interface ChickenBox {
  product_id: number
  product_type: typeof PRODUCT_TYPE.chickenBox
  mer_id: number
  name: string
  image: string
  price: number
  firstPrice?: number
  limit?: number
  /** Each round: so many draws; each group: so many rounds, half of which bring tickets. */
  draws: number
  rounds: number
  drawType: (typeof DRAW_TYPE)[keyof typeof DRAW_TYPE]
  /** Of the final draw: one for each key that wins it. */
  finals: Prize[]
  /** Of the rounds. */
  prizes: Prize[]
  /** In the order in which they were sold, as their rounds. */
  groups: Group[]
}

export interface Group {
  fleet_group_id: number
  number: number
  status: (typeof GROUP_STATUS)[keyof typeof GROUP_STATUS]
  /** Their names are on the keys of each round. */
  teams: string[]
  rounds: Round[]
  tickets: Ticket[]
  /** From then on everybody takes part in the final draw. */
  joinUntil: number
  ended: number
}

export interface Round {
  group_schedule_id: number
  number: number
  status: (typeof ROUND_STATUS)[keyof typeof ROUND_STATUS]
  total: number
  /** One for each draw; the draws get them in this order. */
  keys: string[]
  draws: Draw[]
  soldOut: number
  recording?: { url: string; time: number; isCut?: boolean }
  /** Every key with this team has won. */
  result?: Result
}

export interface Result {
  team: string
  /** Without one they won chicken tickets. */
  prize?: Prize
  time: number
}

export interface Draw extends Person {
  id: number
  /** Names of teams joined by "/". */
  key: string
  time: number
}

/** Has the number of the draw that won it. */
export interface Ticket extends Person {
  id: number
  round: number
  /** Since when this person has it. */
  time: number
  /** Who gave it away. */
  givers: number[]
  joined: number
  /** Come with the final draw. */
  keys: { team: string; prize?: Prize }[]
}
