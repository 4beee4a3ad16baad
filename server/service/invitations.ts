/*
 * Adds up what a user has earned through invited friends and lets him withdraw it to an Alipay
 * account. No balance is stored: it is worked out from the income and cash-out rows whenever it is
 * needed, so a new request or a changed status counts at once. A withdrawal takes three calls. One
 * binds the account and one checks a texted code, in either order; the last files the request and
 * uses up the confirmation. A control call then marks the request as paid or failed.
 */
import {
  bindAlipayInfoApi,
  createExtractApi,
  incomeListApi,
  infoExtractApi,
  inviteConfigApi,
  inviteListApi,
  inviteTotalApi,
  withdrawListtApi,
  withdrawVerifyApi,
} from '../../src/api/service.ts'
import { moment } from '../core/clock.ts'
import { control } from '../core/control.ts'
import { answer, refuse } from '../core/endpoints.ts'
import { paged, picture } from '../core/lists.ts'
import { cents, sum, yuan } from '../core/money.ts'
import { checkCode } from '../core/sms.ts'
import { PHONES, userOfPhone, users } from '../core/users.ts'
import { slice, type World } from '../core/world.ts'

/** What invited friends have brought, and how it is paid out. Amounts are in cents. */
interface Income {
  uid: number
  nickname: string
  price: number
  time: number
}
/**
 * The account and name are copied in when the request is filed, so binding another account later
 * leaves old requests as they were.
 */
interface CashOut {
  id: number
  uid: number
  price: number
  account: string
  name: string
  /** 0 filed, 1 paid, 3 failed: then the money is there again. */
  status: 0 | 1 | 3
  time: number
}

const DAY = 86_400_000
const FRIENDS = ['橘子汽水', '三分雨', '北极星上的小熊软糖饼干铺', '阿北', '周末去拆卡', '灯塔', '晚风', '卡册守护者']
const demo = (world: World) => userOfPhone(world, PHONES.buyer)?.uid ?? 0

/**
 * Rows run from the newest, one day old, to the oldest, 91 days old, and the income list relies on
 * that order because it doesn't sort. Prices go from 120 to 1110 cents: row 0 gives 120, row 1
 * gives 120 + 18 * 55 = 1110.
 */
const incomes = slice('inviteIncome', (world): Income[] =>
  Array.from({ length: 46 }, (_, at) => ({
    uid: demo(world),
    nickname: FRIENDS[at % FRIENDS.length]!,
    price: 120 + ((at * 37) % 19) * 55,
    time: world.now() - (at * 2 + 1) * DAY,
  })),
)
/**
 * Three requests of 3000, 4250 and 5500 cents. The first one failed, so 9750 cents count as
 * withdrawn.
 */
const cashOuts = slice('cashOuts', (world): CashOut[] =>
  ([3, 1, 1] as const).map((status, at) => {
    const holder = { account: PHONES.buyer, name: '林小满' }
    const time = world.now() - (9 + at * 20) * DAY
    return { id: world.id('cashOut'), uid: demo(world), price: 3000 + at * 1250, ...holder, status, time }
  }),
)
const accounts = slice('alipay', (): Record<number, { account: string; name: string }> => ({}))
/** A confirmed code files one request. */
const confirmed = slice('withdrawCodes', (): Record<number, number> => ({}))
const CONFIRMED_FOR = 5 * 60_000

/**
 * Gives a new array holding the stored rows themselves: sorting the result leaves the slice's
 * order alone, but changing a row changes the stored one.
 */
const own = <T extends { uid: number }>(rows: T[], uid: number) => rows.filter((row) => row.uid === uid)
const earned = (world: World, uid: number) => sum(own(incomes(world), uid).map(({ price }) => price))
/**
 * A request lowers this as soon as it is filed, so the same money can't be asked for twice; status
 * 3 gives it back. The demo rows earn 30105 cents, less 9750 makes 20355.
 */
const left = (world: World, uid: number) =>
  earned(world, uid) -
  sum(
    own(cashOuts(world), uid)
      .filter(({ status }) => status !== 3)
      .map(({ price }) => price),
  )

/** Those of the world, and those that the demo's income came from. */
function invited(world: World, uid: number) {
  // One entry for each nickname, however many incomes it has. The made-up dates start 100 days
  // back, before the oldest income at 91 days, so nobody earns before being invited.
  const before = [...new Set(own(incomes(world), uid).map(({ nickname }) => nickname))]
  const known = before.map((nickname, at) => ({ nickname, spread_time: moment(world.now() - (100 + at * 3) * DAY) }))
  const came = Object.values(users(world)).filter((user) => user.own.spread === uid)
  return [...came.map(({ nickname }) => ({ nickname, spread_time: moment(world.now()) })), ...known]
}

answer(inviteTotalApi, ({ world, user: { uid } }) => ({
  total_income: yuan(earned(world, uid)),
  total_count: invited(world, uid).length,
  withdraw_price: yuan(left(world, uid)),
}))

answer(inviteConfigApi, () => ({
  explain_pic: picture('head', '邀请好友-好友拆卡 你得收益'),
  activity_rule:
    '<p>1. 好友通过您的邀请注册并完成首单后，您将获得其实付金额一定比例的收益。</p><p>2. 收益在订单完成七天后可提现，单次提现不设最低金额。</p><p>3. 使用虚假账号或自买自卖获得的收益将被取消。</p>',
}))

answer(incomeListApi, ({ world, user }, query) => {
  const rows = own(incomes(world), user.uid).map(({ nickname, price, time }) => ({
    nickname,
    price: yuan(price),
    create_time: moment(time),
  }))
  return { list: paged(rows, query, 20) }
})
answer(inviteListApi, ({ world, user }, query) => ({ list: paged(invited(world, user.uid), query, 20) }))
answer(withdrawListtApi, ({ world, user }, query) => {
  const rows = own(cashOuts(world), user.uid)
    .sort((a, b) => b.time - a.time)
    .map(({ price, time, status }) => ({ extract_price: yuan(price), create_time: moment(time), status }))
  return { list: paged(rows, query, 20) }
})

answer(infoExtractApi, ({ world, user }) => ({
  name: accounts(world)[user.uid]?.name ?? '',
  account: accounts(world)[user.uid]?.account ?? '',
  phone: user.phone,
  withdraw_price: yuan(left(world, user.uid)),
}))

answer(bindAlipayInfoApi, ({ world, user }, { account, name }) => {
  // Both are needed, since a withdrawal has to match both. What is stored is cut to 18 and 8
  // characters, and the match is made against the cut form.
  if (!account || !name) throw refuse(400, '请填写支付宝账号和姓名')
  accounts(world)[user.uid] = { account: String(account).slice(0, 18), name: String(name).slice(0, 8) }
})

answer(withdrawVerifyApi, ({ world, user }, { phone, sms_code }) => {
  if (String(phone) !== user.phone) throw refuse(400, '请使用注册手机号验证')
  // Its result isn't used: only an exception from it keeps the next line from confirming the user.
  checkCode(world, phone, 'withdraw', sms_code)
  confirmed(world)[user.uid] = world.now() + CONFIRMED_FOR
})

answer(createExtractApi, ({ world, user }, { alipay_code, extract_price, real_name }) => {
  // A user who never confirmed counts as 0, which has always run out.
  if (!((confirmed(world)[user.uid] ?? 0) > world.now())) throw refuse(400, '请先验证手机号')
  const price = cents(extract_price)
  if (price <= 0) throw refuse(400, '提现金额有误')
  if (price > left(world, user.uid)) throw refuse(400, '提现金额不得大于总额')
  const bound = accounts(world)[user.uid]
  if (bound?.account !== alipay_code || bound?.name !== real_name) throw refuse(400, '请先绑定支付宝账号')
  // Comes after all the checks, so a refused amount or account doesn't cost the user his
  // confirmation, while a filed request does.
  delete confirmed(world)[user.uid]
  cashOuts(world).push({ id: world.id('cashOut'), uid: user.uid, price, ...bound, status: 0, time: world.now() })
})

/** `POST /control/cashout { phone, status }` ends a user's latest request: 1 paid, 3 failed. */
control('cashout', ({ world }, { phone, status }) => {
  const last = own(cashOuts(world), userOfPhone(world, phone)?.uid ?? 0).at(-1)
  if (!last || ![1, 3].includes(Number(status))) throw new Error('No such cash-out, or no such status')
  // Writes to the stored row, so the balance follows without another step.
  last.status = Number(status) as 1 | 3
})
