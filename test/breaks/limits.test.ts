/*
 * Checks how the stock, a purchase limit and free shares bound a choice of teams or boxes. The
 * tables give one edit or one kind of limit a row. The other tests change the sale after the
 * choice was made, first by calling `settleTeams` directly and then through `useTeamChoice` with a
 * mocked server.
 */
import { expect, test, vi } from 'vitest'
import { getTeamClass, getTeamList, type TeamSale } from '@/api/breaks'
import { plus, typed } from '@/components/checkout/counts'
import { boxCap, boxCapText, isLimited } from '@/pages/breaks/buyLimits'
import { type ChosenTeam, editTeams, settleTeams, useTeamChoice } from '@/pages/breaks/useTeamChoice'

vi.mock('@/api/breaks', () => ({ getTeamList: vi.fn(), getTeamClass: vi.fn() }))

/** Ten keys a team, of which the second has two left and the third none. */
const teams = [4, 8, 10].map(
  (secret_sell_num, index): TeamSale => ({
    team_id: index + 1,
    team_name: `队${index + 1}`,
    image: '',
    secret_price: '19.90',
    secret_total_num: 10,
    secret_sell_num,
    is_end: secret_sell_num === 10 ? 1 : 0,
  }),
)
/**
 * Counts go by the place of the team, and a zero leaves it out: `choose(0, 2)` holds the second
 * team alone.
 */
const choose = (...counts: number[]): ChosenTeam[] =>
  counts.flatMap((count, index) => (count ? [{ ...teams[index]!, count }] : []))
const type = (text: string) => (count: number, bounds: Parameters<typeof plus>[1]) => typed(text, count, bounds)

const NONE = { is_limit: 0, surplus_limit_count: 0 }
const THREE = { is_limit: 1, surplus_limit_count: 3 }
/**
 * Hours alone do not change the cap of 3; with `limit_type` 2, in the last table, it becomes 1.
 */
const HOURLY = { ...THREE, limit_type: 1, limit_count_time: 24 }
const USED_UP = { is_limit: 1, surplus_limit_count: 0, limit_count_time: 24 }

test.each([
  // what binds, free shares, chosen, the team, the change, chosen after it, what is told
  ['a first tap', NONE, 0, [0, 0], 1, plus, [1, 0], undefined],
  ['more than is left', NONE, 0, [0, 2], 2, plus, [0, 2], '已经是最大数量了'],
  ['a team without keys', NONE, 0, [1], 3, plus, [1], '该球队已售罄'],
  ['the limit over all teams', THREE, 0, [2, 1], 1, plus, [2, 1], '已达到限购上限'],
  ['a second team at the limit', THREE, 0, [3, 0], 2, plus, [3, 0], '已达到限购上限'],
  ['a limit in hours, of any type', HOURLY, 0, [1, 0], 2, plus, [1, 0], '已达到限购上限'],
  ['a limit that is used up', USED_UP, 0, [0, 0], 1, plus, [0, 0], '已达到限购上限'],
  ['free shares, which no limit binds', USED_UP, 2, [1, 0], 2, plus, [1, 1], undefined],
  ['more than the free shares', NONE, 2, [1, 1], 1, plus, [1, 1], '可使用奖励数不足'],
  ['a typed count above the limit', THREE, 0, [1, 1], 1, type('9'), [2, 1], '已达到限购上限'],
  ['a typed count without room', THREE, 0, [1, 2], 1, type('5'), [1, 2], '已达到限购上限'],
  ['a typed count above the stock', NONE, 0, [1], 1, type('99'), [6], '不可超过剩余库存数6'],
  ['letters', NONE, 0, [3], 1, type('x'), [3], '请输入大于0的数量'],
  ['a part of a share', NONE, 0, [3], 1, type('1.5'), [3], '请输入整数'],
])('teams: %s', (_, item, reward, before, team, change, after, refusal) => {
  // A refused edit must still give back a full choice: with 3 left under the limit and one share
  // in team 2, a typed 9 leaves 2 for team 1.
  const result = editTeams(choose(...before), teams[team - 1]!, change, item, reward)
  expect(result).toEqual({ chosen: choose(...after), refusal })
})

test('what others buy meanwhile leaves the choice of teams', () => {
  const before = [...choose(3, 1), { ...teams[2]!, secret_sell_num: 0, is_end: 0, count: 2 }]
  // Team 1 now has 10 - 8 = 2 left, so its 3 shares shrink to 2. Team 2 is not in the new list and
  // keeps its share, since absence does not mean sold out. Team 3 has ended and goes.
  const now = [{ ...teams[0]!, secret_sell_num: 8 }, teams[2]!]
  expect(settleTeams(before, now).map(({ team_id, count }) => [team_id, count])).toEqual([
    [1, 2],
    [2, 1],
  ])
})

test('a chosen team that sells out leaves the choice, also while another area is shown', async () => {
  let sale = teams.slice(0, 2)
  const reply = <T>(data: T) => ({ status: 200, message: '', data })
  vi.mocked(getTeamClass).mockResolvedValue(reply([]))
  // Reads `sale` at each call, so a later assignment is what the next request finds. Any area gets
  // the list without the first team.
  vi.mocked(getTeamList).mockImplementation(async (_, area) => reply(area ? sale.slice(1) : sale))
  const choice = useTeamChoice({ product_id: '1', detail: {}, reward_count: 0 })
  choice.open()
  await vi.waitFor(() => expect(choice.teams.value).toHaveLength(2))
  choice.take(sale[0]!)
  expect(choice.shares.value).toBe(1)

  // The list of the area leaves out team 1, so its end can be learned from the whole list alone.
  sale = [{ ...sale[0]!, is_end: 1 }, sale[1]!]
  choice.chooseArea('east')
  await vi.waitFor(() => expect(choice.shares.value).toBe(0))
  expect(choice.teams.value).toHaveLength(1)
})

// Each row gives the limit, the cap, whether nothing may be bought, and the text. Without a limit
// the cap is undefined, and the text is not checked.
test.each([
  [NONE, undefined, false, ''],
  [THREE, 3, false, '超过剩余限购数量3，请重新选盒'],
  [HOURLY, 3, false, '超过剩余限购数量3，请重新选盒'],
  [{ ...HOURLY, limit_type: 2 }, 1, false, '超过24小时内限购1份，请重新选盒'],
  [USED_UP, 0, true, '超过剩余限购数量0，请重新选盒'],
])('boxes under %o: at most %s', (item, cap, limited, text) => {
  expect(boxCap(item)).toBe(cap)
  expect(isLimited(item, 0)).toBe(limited)
  if (text) expect(boxCapText(item)).toBe(text)
})
