/*
 * Gives players for money spent within the running week or month. No task status is stored:
 * `statusOf` derives it each time from the payments and the log of claims, so tasks open again by
 * themselves when a new period begins. Claiming one task or all of them goes through `claim`,
 * which logs each reached task and pays it. The home page asks `hasReward` whether anything is
 * waiting.
 */
import {
  darwConsumePlayerAllTask,
  darwConsumePlayerTask,
  getConsumePlayerTaskList,
  getUserDrawTaskList,
} from '../../src/api/club.ts'
import { moment, secondsTo } from '../core/clock.ts'
import { answer, refuse, said } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { earn, sum, yuan } from '../core/money.ts'
import { paidIn } from '../core/orders.ts'
import { PHONES, type User, userOfPhone } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'
import { monthOf, weekOf } from './periods.ts'

/** Players for what a user has spent in a week or a month. */
interface Task {
  task_id: number
  task_type: 1 | 2
  /** In cents. */
  amount: number
  /** In hundredths. */
  players: number
}
/**
 * Holds a copy of the task's figures, so a claim in the history keeps them even if the table
 * changes.
 */
interface Claim extends Task {
  uid: number
  time: number
}

/**
 * Here the month is 1 and the week 2, the other way round than in the ranking, so the two types
 * can't be exchanged.
 */
const [MONTH, WEEK] = [1, 2] as const
// biome-ignore format: a table
const TASKS: Task[] = [
  { task_id: 1, task_type: WEEK, amount: 10_000, players: 50 },
  { task_id: 2, task_type: WEEK, amount: 50_000, players: 200 },
  { task_id: 3, task_type: WEEK, amount: 100_000, players: 450 },
  { task_id: 4, task_type: WEEK, amount: 300_000, players: 1250 },
  { task_id: 11, task_type: MONTH, amount: 50_000, players: 100 },
  { task_id: 12, task_type: MONTH, amount: 200_000, players: 500 },
  { task_id: 13, task_type: MONTH, amount: 500_000, players: 1400 },
  { task_id: 14, task_type: MONTH, amount: 1_000_000, players: 3000 },
  { task_id: 15, task_type: MONTH, amount: 3_000_000, players: 10_000 },
]

const DAY = 86_400_000
const claims = slice('clubTaskClaims', (world): Claim[] => {
  const uid = userOfPhone(world, PHONES.buyer)?.uid ?? 0
  // The last of the 22 claims falls 147 days after the first and so 14 days before this month. The
  // running week can begin at most six days before it.
  const first = monthOf(world).from - 23 * 7 * DAY // all lie before the periods that run now
  // Steps of four modulo seven go through the first seven tasks in the order 0, 4, 1, 5, 2, 6, 3
  // and then start again.
  return Array.from({ length: 22 }, (_, at) => ({ ...TASKS[(at * 4) % 7]!, uid, time: first + at * 7 * DAY }))
})

/**
 * Whatever isn't 1 gets the week, whereas `tasksOf` matches exactly and finds no tasks for an
 * unknown type.
 */
const periodOf = (world: World, type: unknown) => (Number(type) === MONTH ? monthOf : weekOf)(world)
const tasksOf = (type: unknown) => TASKS.filter(({ task_type }) => task_type === Number(type))

/** 0 not reached, 1 to be claimed, 2 claimed. */
function statusOf(world: World, uid: number, task: Task): 0 | 1 | 2 {
  // Taken from the task's own type. A claim needs no upper bound, as it is stamped with the
  // present time; those before `from` belong to earlier periods and don't count.
  const { from, until } = periodOf(world, task.task_type)
  const isClaimed = claims(world).some(
    (claim) => claim.uid === uid && claim.task_id === task.task_id && claim.time >= from,
  )
  if (isClaimed) return 2
  // Reached at the exact amount: for task 2, 49,999 cents give 0 and 50,000 give 1. Each task is
  // judged by itself, so 100,000 in one week reach tasks 1, 2 and 3 together.
  return paidIn(world, uid, from, until) >= task.amount ? 1 : 0
}

/** Whether players wait to be claimed for what the user has spent. */
export const hasReward = (world: World, uid: number) => TASKS.some((task) => statusOf(world, uid, task) === 1)

answer(getConsumePlayerTaskList, { guest: true }, ({ world, user }, { task_type }) => {
  const { from, until } = periodOf(world, task_type)
  const uid = user?.uid ?? 0
  const paid = paidIn(world, uid, from, until)
  return {
    taskList: tasksOf(task_type).map((task) => ({
      task_id: task.task_id,
      task_status: statusOf(world, uid, task),
      consume_amount: yuan(task.amount),
      pay_price: yuan(paid),
      award_player_num: yuan(task.players),
    })),
    countdown: secondsTo(world, until),
    consume_head_image: picture('head', '消费得球员-拆卡越多 球员越强'),
  }
})

function claim(world: World, user: User, tasks: Task[]) {
  // Keeps only what can be claimed now, so tasks not reached or already claimed drop out silently
  // as long as one remains.
  const reached = tasks.filter((task) => statusOf(world, user.uid, task) === 1)
  if (!reached.length) throw refuse(400, '暂无可领取的奖励')
  for (const task of reached) {
    // This row is what turns the status to 2 and so keeps a second request from being paid for the
    // same period.
    claims(world).push({ ...task, uid: user.uid, time: world.now() })
    earn(world, user, 'players', task.players, '消费任务')
  }
  // For tasks 1, 2 and 3 the sum is 50 + 200 + 450 = 700 hundredths, or 7 players; `Number` drops
  // trailing zeros from the text.
  return said(`领取成功，获得${Number(yuan(sum(reached.map(({ players }) => players))))}球员`)
}

// The type narrows the tasks before the id is looked up, so an id of the other type leaves an
// empty list, which `claim` refuses.
answer(darwConsumePlayerTask, ({ world, user }, id, { task_type }) =>
  claim(
    world,
    user,
    tasksOf(task_type).filter(({ task_id }) => task_id === Number(id)),
  ),
)
answer(darwConsumePlayerAllTask, ({ world, user }, { task_type }) => claim(world, user, tasksOf(task_type)))

answer(getUserDrawTaskList, { guest: true }, ({ world, user }, query) => {
  // Filtering makes a copy that can be reversed, and a guest's undefined uid matches no claim.
  const own = claims(world).filter(({ uid }) => uid === user?.uid)
  return paged(own.reverse(), query, 20).map(({ task_type, amount, players, time }) => ({
    task_type,
    consume_amount: yuan(amount),
    award_player_num: yuan(players),
    draw_time: moment(time),
  }))
})
