/*
 * Shows a buyer's points as a balance, a log split into gained and spent, a plain list and totals.
 * All but the balance rest on `rowsOf`, which puts the ledger's movements, turned into rows,
 * before a made-up earlier history. That history covers the part of the balance that the ledger
 * doesn't explain. Amounts keep their sign inside and lose it only in the answers.
 */
import { PRODUCT_TYPE } from '../../src/api/codes.ts'
import { getIntegralList, getUserPoint, pointLog, postSignUser } from '../../src/api/points.ts'
import { breaks } from '../breaks/state.ts'
import { day, moment } from '../core/clock.ts'
import { answer } from '../core/endpoints.ts'
import { paged } from '../core/lists.ts'
import { balance, ledger, type Movement, sum } from '../core/money.ts'
import { type User, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** Where points came from and went to: what the ledger holds, and before that a history that adds up to the balance. */
interface Row {
  uid: number
  /** What it was for, as the app knows it; a purchase's gift names the kind of product. */
  from_type: number
  product_type: number
  store_name: string
  num: number
  /** Below 0 when they were spent. */
  amount: number
  time: number
}

const MARKS: Record<number, string> = {
  1: '商城购买商品',
  2: '商品兑换积分',
  3: '一番赏开奖赠送积分',
  4: '参与一番赏',
  5: '参与小车队',
  6: '小车队撤销积分退还',
  7: '参与吃鸡福盒',
  8: '参与拆卡',
  9: '拆卡未组齐退款',
  10: '成就达成获得',
  11: '购买商品赠送积分',
}
const GIFT = 11
const HOUR = 3_600_000

type Past = [from_type: number, product_type: number, store_name: string, num: number, amount: number]
/** Over and over, the latest first. */
const PAST: Past[] = [
  [11, 9, '2026-27 晨星篮球原箱混拆第 128 期', 1, 260],
  [8, 9, '极昼卡社 新秀签字夜', 3, -600],
  [2, 0, '磁吸卡砖 35PT', 2, 420],
  [11, 8, '冬季吃鸡福盒', 1, 180],
  [4, 7, '灯塔守护者 一番赏', 5, -500],
  [10, 0, '首次集齐一队', 1, 300],
  [11, 11, '星河福盒', 2, 160],
  [9, 9, '北极星拆卡 足球典藏盒混拆', 2, 398],
  [1, 0, '九宫格收藏册 真皮款', 1, -880],
  [3, 7, '一番赏 终赏', 1, 1000],
  [5, 6, '周末快船队', 1, -120],
]
/**
 * Three full passes through the 11 entries of `PAST` and the first entry once more.
 */
const LENGTH = 34

const history = slice('pointHistory', (world): Row[] =>
  Object.values(users(world)).flatMap((user) => past(world, user)),
)

function past(world: World, user: User): Row[] {
  const moved = ledger(world).filter((one) => one.uid === user.uid && one.currency === 'points')
  // What the ledger leaves unexplained: a balance of 5,000 with movements that sum to -400 leaves
  // 5,400 for the past. With nothing left there is no history at all.
  const left = balance(user, 'points') - sum(moved.map(({ amount }) => amount))
  if (left <= 0) return []
  const rows = Array.from({ length: LENGTH }, (_, at): Row => {
    const [from_type, product_type, store_name, num, amount] = PAST[at % PAST.length]!
    // Rows lie 31 hours apart, starting 5 hours ago: row 0 is 5 hours old, row 1 is 36 and row 33
    // is 1,028. The closing row follows at 1,059 hours and so stays the oldest.
    const time = world.now() - (at * 31 + 5) * HOUR
    return { uid: user.uid, from_type, product_type, store_name, num, amount, time }
  })
  // The last row balances the books. The 34 rows sum to 2,114, so 5,000 left over makes this one
  // 2,886.
  const rest = left - sum(rows.map(({ amount }) => amount))
  const first = { from_type: 10, product_type: 0, store_name: '老用户积分迁移', num: 1, amount: rest }
  return [...rows, { ...first, uid: user.uid, time: world.now() - (LENGTH * 31 + 5) * HOUR }]
}

/**
 * Titles of gains only, since `sourceOf` settles negative amounts before it looks here.
 */
const SOURCES: Record<string, number> = { 组齐赠送: GIFT, 参与吃鸡福盒: GIFT, 抽赏赠送: 3, 仓库兑换: 2, 抵扣退回: 1 }
const { teamBreak, prizeDraw, chickenBox, cardKey } = PRODUCT_TYPE
const SPENT_ON: Record<number, number> = { [prizeDraw]: 4, [teamBreak]: 5, [chickenBox]: 7 }

function sourceOf({ title, amount, product_type = 0 }: Movement, isBreak: boolean): number {
  // Spending goes by the kind of product first; a title equal to a break's name comes second, and
  // the shop is what remains.
  if (amount < 0) return SPENT_ON[product_type] ?? (isBreak ? 8 : 1)
  if (title === '订单退款') return product_type === teamBreak ? 6 : 9
  return SOURCES[title] ?? 10
}

/** The latest first. */
function rowsOf(world: World, uid: number): Row[] {
  const earlier = history(world).filter((row) => row.uid === uid)
  const names = new Set(breaks(world).map(({ name }) => name))
  const moved = ledger(world)
    .filter((one) => one.uid === uid && one.currency === 'points')
    .map((one): Row => {
      const { title, amount, time, product_type = cardKey } = one
      const from_type = sourceOf(one, names.has(title))
      return { uid, from_type, product_type, store_name: title, num: 1, amount, time }
    })
  // `moved` is a new array, so reversing it in place leaves the ledger as it was. The result is
  // latest first only as long as the ledger runs from old to new.
  return [...moved.reverse(), ...earlier]
}

answer(getUserPoint, ({ user }) => ({ total_point: balance(user, 'points') }))

answer(pointLog, ({ world, user }, { type, ...query }) => {
  // Any type other than 1 asks for gains, and an amount of 0 counts among them.
  const isSpent = Number(type) === 1
  const rows = rowsOf(world, user.uid).filter(({ amount }) => amount < 0 === isSpent)
  const list = paged(rows, query, 15).map(({ uid: _, amount, time, ...row }) => ({
    ...row,
    type: isSpent ? 1 : 2,
    point: Math.abs(amount),
    create_time: moment(time),
  }))
  return { list, count: rows.length }
})

answer(getIntegralList, ({ world, user }, query) =>
  paged(rowsOf(world, user.uid), query).map(({ from_type, amount, time }) => ({
    mark: MARKS[from_type]!,
    add_time: moment(time),
    pm: amount > 0 ? 1 : 0,
    number: Math.abs(amount),
  })),
)

answer(postSignUser, ({ world, user }) => {
  const rows = rowsOf(world, user.uid)
  const earned = rows.filter(({ amount }) => amount > 0)
  const today = earned.filter(({ time }) => day(time) === day(world.now()))
  const total = (some: Row[]) => sum(some.map(({ amount }) => amount))
  // The sum of all rows is gains minus spending, so taking it from the gains leaves the spending
  // as a positive number: 3,000 gained with rows summing to 1,800 means 1,200 spent.
  return {
    integral: balance(user, 'points'),
    sum_integral: total(earned),
    deduction_integral: total(earned) - total(rows),
    today_integral: total(today),
  }
})
