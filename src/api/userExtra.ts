/*
 * Binds the server's paths for gold pieces, tasks, sign-in, browsing times, treasure digging and a
 * box list to typed functions made by `get` and `post`. No call here passes options, so each runs
 * with the defaults of those two.
 */
import { get, type Id, post } from './endpoint.ts'

/**
 * Its values are unknown, so a caller has to narrow or cast a field of such a reply before using
 * it.
 */
type Plain = Record<string, unknown>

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
)
export const exchangeGoldGoods = post<(goods: Id) => void>('user/userExtra/exchangeGoldGoods/:id')
/**
 * `{ id: 7 }` becomes `exchangeGoldGoods(7)`. Rows of `goldsChangeList` carry `product_id`
 * instead, so a row doesn't fit here as it is.
 */
export const goldsChange = ({ id }: { id: Id }) => exchangeGoldGoods(id)
export const taskList = get<() => Plain>('user/userExtra/getTaskList')
export const taskUserSignIn = post<() => Plain>('user/userExtra/userSignIn')
export const browseStartTime = post<(record: Plain) => Plain>('user/userExtra/browseStartTime')
export const browseEndTime = post<(record: Plain) => Plain>('user/userExtra/browseEndTime')
export const wabaoPageInfo = get<() => Plain>('user/userExtra/findDigTreasureInfo')
export const wabaoAction = post<() => Plain>('user/userExtra/digTreasure')
export const wabaoResetAction = post<() => Plain>('user/userExtra/restTaskChannel')
export const boxProductList = post<(record: Plain) => Plain>('box/boxProductList')
