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
  product_type: 8
  mer_id: number
  name: string
  image: string
  price: number
  firstPrice?: number
  limit?: number
  /** Each round: so many draws; each group: so many rounds, half of which bring tickets. */
  draws: number
  rounds: number
  /** 1 drawn by the server as soon as a round is sold out, 2 by a broadcaster. */
  drawType: 1 | 2
  /** Of the final draw: one for each key that wins it. */
  finals: Prize[]
  /** Of the rounds. */
  prizes: Prize[]
  /** In the order in which they were sold, as their rounds. */
  groups: Group[]
}

export const GROUP = { selling: 2, joining: 4, opened: 5, waiting: 6 } as const

export interface Group {
  fleet_group_id: number
  number: number
  status: (typeof GROUP)[keyof typeof GROUP]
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
  /** 1 not started, 2 on sale or sold out, 3 drawn. */
  status: 1 | 2 | 3
  total: number
  /** One for each draw; the draws get them in this order. */
  keys: string[]
  draws: Draw[]
  soldOut: number
  recording?: { url: string; time: number }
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
