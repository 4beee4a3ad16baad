/*
 * Describes the three lists of the invitation page as data: a title, the column heads and a loader
 * that turns one page of server records into rows of ready texts. A new list needs only another
 * entry in `KINDS`.
 */
import type { Paging } from '@/api/endpoint'
import { incomeListApi, inviteListApi, withdrawListtApi } from '@/api/service'
import { money } from '@/utils/money'

/** What the invitation page lists: its columns, and what fills them. */
export interface Row {
  /**
   * Matched to the kind's `columns` by position, so both have to change together.
   */
  cells: string[]
  /** Of a cash-out. */
  state?: 'paid' | 'waits' | 'failed'
}
export interface Kind {
  title: string
  columns: string[]
  load: (paging: Paging) => Promise<Row[]>
}

/**
 * Object keys are text, so a status is looked up through `String`: 3 and "3" both find 提现失败. 0 and
 * 2 read alike, as do 3 and -1.
 */
const STATES: Record<string, [text: string, state: Row['state']]> = {
  1: ['提现成功', 'paid'],
  0: ['提现中', 'waits'],
  2: ['提现中', 'waits'],
  3: ['提现失败', 'failed'],
  '-1': ['提现失败', 'failed'],
}

/** A page without rows may come as a bare empty list. */
export const KINDS: Kind[] = [
  {
    title: '收益明细',
    columns: ['受邀人', '贡献收益（元）', '时间'],
    load: async (paging) =>
      ((await incomeListApi(paging)).data.list ?? []).map(({ nickname, price, create_time }) => ({
        cells: [nickname, money(price), create_time],
      })),
  },
  {
    title: '我的邀请',
    columns: ['受邀人', '注册时间'],
    load: async (paging) =>
      ((await inviteListApi(paging)).data.list ?? []).map(({ nickname, spread_time }) => ({
        cells: [nickname, spread_time],
      })),
  },
  {
    title: '提现记录',
    columns: ['提现金额（元）', '发起时间', '提现状态'],
    load: async (paging) =>
      ((await withdrawListtApi(paging)).data.list ?? []).map(({ extract_price, create_time, status }) => {
        // An unknown status keeps its row, with a blank text and no state.
        const [text, state] = STATES[String(status)] ?? ['', undefined]
        return { cells: [money(extract_price), create_time, text], state }
      }),
  },
]
