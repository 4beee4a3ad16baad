import { type Amount, get, type Id, list, type Paging, type Plain, post, type Switch } from './endpoint.ts'

// The operator's server has more calls than screens use: those without a caller stay as its contract.

// Points

export const getUserPoint = get<() => { total_point: number }>('userPoint')

export interface PointFigures {
  /** The user has these now. */
  integral: Amount
  /** Earned in all, spent in all, earned today. */
  sum_integral: Amount
  deduction_integral: Amount
  today_integral: Amount
}

export const postSignUser = post<(ask: { sign: 1; integral: 1; all: 1 }) => PointFigures>('user/sign/user')

export interface PointRecord {
  mark: string
  add_time: string
  /** 1: earned. */
  pm: Switch
  number: Amount
}

export const getIntegralList = get<(paging: Paging) => PointRecord[]>('user/integral/lst', list)

export interface PointLogRow {
  /** What it was for. */
  from_type: number
  product_type: Id
  store_name: string
  num: number
  /** 2 earned, 1 spent. */
  type: number
  point: Amount
  create_time: string
}

/** `type`: 2 earned, 1 spent. */
export const pointLog =
  get<(query: Paging & { type: 1 | 2 }) => { list: PointLogRow[]; count: number }>('user/pointLog')

// Gold pieces and the tasks that earn them

export interface PieceChange {
  piece_number: number
  remark: string
  change_date: string
}

/** The gold pieces that the user has, how they were earned, and what they were exchanged for. */
export const findPieceProfitList = get<
  () => { task_gold_piece: number; list: PieceChange[]; goldPieceList: PieceChange[] }
>('user/userExtra/findPieceProfitList')
export const goldsChangeList = get<() => { product_id: Id; exchange_name: string; piece_number: number }[]>(
  'user/userExtra/findPieceChangeGoldRate',
  list,
)
export const exchangeGoldGoods = post<(goods: Id) => void>('user/userExtra/exchangeGoldGoods/:id')
export const goldsChange = ({ id }: { id: Id }) => exchangeGoldGoods(id)
export const taskList = get<() => Plain>('user/userExtra/getTaskList')
export const taskUserSignIn = post<() => Plain>('user/userExtra/userSignIn')
export const browseStartTime = post<(record: Plain) => Plain>('user/userExtra/browseStartTime')
export const browseEndTime = post<(record: Plain) => Plain>('user/userExtra/browseEndTime')
export const hasWatchedVideo = post<() => Plain>('user/userExtra/lookVideo')
export const wabaoPageInfo = get<() => Plain>('user/userExtra/findDigTreasureInfo')
export const wabaoAction = post<() => Plain>('user/userExtra/digTreasure')
export const wabaoResetAction = post<() => Plain>('user/userExtra/restTaskChannel')
