/*
 * Follows a user through the periods of a team break and checks that prizes, refunds and missing
 * results reach him once, also when he leaves, comes back or loses answers. A test assigns
 * `period` as the page would after a load; the composable then asks the mocked `SchHistory` and
 * `openFleetAward.answer`, and reports through `reveal` or `toast`. Stopping an effect scope plays
 * leaving the page, and opening a new one plays the return. What must be known across visits
 * cannot live in the scope, so storage is cleared before each test but not within one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { startTransport } from '@/api/request'
import { openFleetAward, SchHistory, type TeamBreak } from '@/api/teams'
import { useDrawnPrizes } from '@/pages/teams/useDrawnPrizes'
import type { TeamBreakPage } from '@/pages/teams/useTeamBreak'
import { toast } from '@/platform/dialogs'
import { commit } from '@/store/app'

vi.mock('@/api/teams', () => ({ SchHistory: vi.fn(), openFleetAward: { answer: vi.fn() } }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn(), hideToast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ onHide: vi.fn() }))
vi.mock('@/platform/sound', () => ({ playSound: vi.fn(), prepareSound: vi.fn() }))

/**
 * Typed as `never`, which fits wherever a mock wants the full reply type.
 */
const reply = (data: unknown) => Promise.resolve({ status: 200, message: '', data }) as never
const award = vi.mocked(openFleetAward.answer)
const PRIZE = { product_id: 5, product_name: '签字卡', product_image: '', award_product_level: 'A赏' }

beforeEach(() => {
  localStorage.clear()
  // Takes away calls and implementations alike, so each test has to say anew what the server
  // answers.
  vi.resetAllMocks()
  commit.UPDATE_LOGIN('token')
  commit.SETUID(7)
  startTransport({ headers: () => ({}) } as never)
})

const open = (period = shallowRef<Partial<TeamBreak>>({}), isDrawing = false) =>
  useDrawnPrizes(
    { id: ref('3601'), period } as unknown as TeamBreakPage,
    { isDrawing: computed(() => isDrawing) },
    () => true,
  )

/** The user has a ticket in period 12; then period 13 begins, and the page is loaded once more, or opened anew. */
async function walk(last: object, isAway: boolean, ...awards: (() => never)[]) {
  const period = shallowRef<Partial<TeamBreak>>({})
  const scope = effectScope()
  // Replaced further down when the user comes back, since the new page has a `reveal` of its own.
  let { reveal } = scope.run(() => open(period))!
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 11, schedule_number: 11 }]))
  award.mockImplementation(() => reply([]))
  const show = async (number: number, tickets: object[]) => {
    period.value = { schedule_id: number, schedule_number: number, fleetProductBuyList: tickets } as Partial<TeamBreak>
    await nextTick()
    // A timer fires after the pending promise callbacks, so the chain of mocked replies has run
    // out by then.
    await new Promise((done) => setTimeout(done))
  }
  await show(12, [{ user_id: '7', select_number: 1 }])
  // From now on the history holds period 12, with the fields of `last`, such as a cancellation.
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 12, schedule_number: 12, ...last }]))
  if (isAway) {
    // The new page gets the same ref, which still shows period 12; it learns of 13 through the
    // next `show`.
    scope.stop()
    ;({ reveal } = effectScope().run(() => open(period))!)
  }
  // Queued after the first `show`, so that questions asked during it cannot use these answers up.
  // When they are spent, the empty list answers again.
  for (const answer of awards) award.mockImplementationOnce(answer)
  // Three loads of one period: the first settles it or fails, the others show whether something is
  // asked again or told twice.
  for (const _ of [1, 2, 3]) await show(13, [])
  return {
    reveal,
    told: vi.mocked(toast).mock.calls.map(([text]) => text),
    asked: award.mock.calls,
  }
}
const lost = () => Promise.resolve(undefined) as never
const refused = () => Promise.resolve({ status: 400, message: '暂无奖品' }) as never

const CANCELLED = { schedule_is_cancel: '1' }
const PAID_BACK = ['第12期取消发车，票款已退回']

// `asked` counts the questions of the whole walk, and 2 is the usual number. A lost answer makes
// it 3, because the next load asks again; a refusal counts as an answer and leaves it at 2.
test.each([
  { of: 'prizes are shown once', awards: [() => reply([PRIZE])], count: 1, asked: 2, told: [] },
  { of: 'a lost question is asked again', awards: [lost, () => reply([PRIZE])], count: 1, asked: 3, told: [] },
  { of: 'a refusal', awards: [refused], count: 0, asked: 2, told: ['开奖结果请在“我的车队”查看'] },
  { of: 'a lost answer', awards: [lost], count: 0, asked: 3, told: ['开奖结果请在“我的车队”查看'] },
  { of: 'called off', last: CANCELLED, awards: [], count: 0, asked: 2, told: PAID_BACK },
  {
    of: 'called off while he was away',
    last: CANCELLED,
    isAway: true,
    awards: [],
    count: 0,
    asked: 2,
    told: PAID_BACK,
  },
])('$of', async ({ last = {}, isAway = false, awards, count, asked, told }) => {
  const seen = await walk(last, isAway, ...awards)
  expect(seen.reveal.count).toBe(count)
  expect(seen.asked).toHaveLength(asked)
  expect(seen.told).toEqual(told)
})

test('who comes back long after is shown what he has won in the period that he had joined', async () => {
  const period = shallowRef<Partial<TeamBreak>>({})
  const { reveal } = effectScope().run(() => open(period))!
  // Eleven periods, newest first. At period 23 they run from 22 down to 12, so the one with the
  // prize is the very last entry.
  const history = (last: number) =>
    Array.from({ length: 11 }, (_, ago) => ({ fleet_schedule_id: last - ago, schedule_number: last - ago }))
  award.mockImplementation((id) => reply(id === 12 ? [PRIZE] : []))
  for (const number of [12, 23]) {
    vi.mocked(SchHistory).mockImplementation(() => reply(history(number - 1)))
    period.value = { schedule_number: number }
    await new Promise((done) => setTimeout(done))
  }
  expect(reveal.count).toBe(1)
})

test('who leaves before the server has told his prizes sees them the next time, and nobody else does', async () => {
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 12, schedule_number: 12 }]))
  award.mockImplementation(() => reply([]))
  // The first question uses this up, and later ones get an empty list. The prize can appear on a
  // later visit only if it was kept.
  award.mockImplementationOnce(() => reply([PRIZE])) // told once
  const visit = async (user: number, leaves = false) => {
    commit.SETUID(user)
    const scope = effectScope()
    const period = shallowRef<Partial<TeamBreak>>({})
    const { reveal } = scope.run(() => open(period))!
    period.value = { schedule_number: 13 }
    await nextTick()
    // After a single tick, before the longer wait lets the replies run out, the page is gone and
    // user 21 is there. The prizes must still be filed under user 7.
    if (leaves) {
      scope.stop()
      commit.SETUID(21)
    }
    await new Promise((done) => setTimeout(done))
    return reveal.count
  }
  // User 7 has left, 21 sees nothing of another's prizes, 7 sees them on his return, and a further
  // visit doesn't repeat them.
  expect([await visit(7, true), await visit(21), await visit(7), await visit(7)]).toEqual([0, 0, 1, 0])
})

test.each([1, 9])(
  'a drawn period that stays is revealed once, where the server names prizes %i times',
  async (times) => {
    let named = 0
    // `named` counts just the questions about period 12, as `&&` stops before it for other ids.
    // With 1 the server names the prizes once, with 9 at every question of this test.
    award.mockImplementation((id) => reply(id === 12 && named++ < times ? [PRIZE] : []))
    const look = async (last: number, leaves = false) => {
      vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: last, schedule_number: last }]))
      const scope = effectScope()
      const period = shallowRef<Partial<TeamBreak>>({})
      const { reveal } = scope.run(() => open(period, true))!
      period.value = { schedule_number: 12 }
      await nextTick()
      if (leaves) scope.stop()
      await new Promise((done) => setTimeout(done))
      return reveal.count
    }
    // The page shows period 12 throughout. With a history up to 11 it isn't drawn yet; then he
    // leaves too early, then the prizes appear, and the last look shows nothing new.
    expect([await look(11), await look(12, true), await look(12), await look(12)]).toEqual([0, 0, 1, 0])
  },
)

test.each([
  { of: 'answers that get lost while a drawn period stays', last: {}, later: () => reply([]) },
  { of: 'refusals, also for periods that he had not joined', last: {}, later: refused },
  { of: 'a period that was called off', last: CANCELLED, later: () => reply([]) },
])('$of: told once when it has gone, also if a late reply shows it again', async ({ last, later }) => {
  const period = shallowRef<Partial<TeamBreak>>({})
  effectScope().run(() => open(period, true))
  const told: number[] = []
  for (const [number, answer] of [
    [12, lost],
    [12, later],
    [12, lost],
    [14, later],
    [12, later],
    [14, later],
  ] as const) {
    // Along with 14 comes 13, a period without a ticket of his. `later` answers for it as well,
    // and a refusal there must not lead to a message.
    const over = number === 14 ? [{ fleet_schedule_id: 13, schedule_number: 13 }] : []
    vi.mocked(SchHistory).mockImplementation(() =>
      reply([...over, { fleet_schedule_id: 12, schedule_number: 12, ...last }]),
    )
    award.mockImplementation(answer)
    period.value = {
      schedule_id: number,
      schedule_number: number,
      fleetProductBuyList: number === 12 ? [{ user_id: 7, select_number: 1 }] : [],
    }
    await new Promise((done) => setTimeout(done))
    told.push(vi.mocked(toast).mock.calls.length)
  }
  // Running totals, not messages per step: nothing while 12 stays in view, one when 14 replaces
  // it, and no more when 12 turns up again and goes.
  expect(told).toEqual([0, 0, 0, 1, 1, 1])
})

test.each([
  { times: 1, slow: 'answer' },
  { times: 9, slow: 'answer' },
  { times: 1, slow: 'history' },
  { times: 9, slow: 'history' },
])(
  'who is back before the answer sees his prizes once, where the server names them $times times and his $slow is slow',
  async ({ times, slow }) => {
    let named = 0
    // A promise that is opened from outside. The executor runs at once, so `open` already is the
    // resolver when it is returned.
    const gate = () => {
      let open = () => {}
      const passed = new Promise<void>((done) => {
        open = done
      })
      return { open, passed }
    }
    const [answer, history] = [gate(), gate()]
    const periods = () => reply([{ fleet_schedule_id: 12, schedule_number: 12 }])
    vi.mocked(SchHistory).mockImplementation(periods)
    award.mockImplementation(async () => {
      // Decided before the wait: the first question uses up a naming although its answer is held
      // back. With `times` 1 the question of the second page then gets an empty list.
      const data = named++ < times ? [PRIZE] : []
      if (named === 1) await answer.passed
      return reply(data)
    })
    // Two refs, so that a load on the new page doesn't also wake the one that was left.
    const [before, now] = [shallowRef<Partial<TeamBreak>>({}), shallowRef<Partial<TeamBreak>>({})]
    const visit = effectScope()
    visit.run(() => open(before))
    const { reveal } = effectScope().run(() => open(now))!
    const look = async (period: typeof now) => {
      period.value = { schedule_number: 13 }
      await new Promise((done) => setTimeout(done))
    }
    await look(before)
    visit.stop()
    // Set after the first page has asked, so the delay hits the next history, the one for the page
    // he returns to.
    if (slow === 'history') vi.mocked(SchHistory).mockImplementationOnce(() => history.passed.then(periods) as never)
    const shown: number[] = []
    for (let looks = 0; looks < 4; looks++) {
      await look(now)
      shown.push(reveal.count)
      reveal.close()
      // Set back so that each look counts for itself.
      reveal.count = 0
      // The held answer is let go after the first look and the history after the second, so a slow
      // history arrives later than the prizes.
      if (looks) history.open()
      else answer.open()
      await new Promise((done) => setTimeout(done))
    }
    // It is left open which look shows the prizes, but there must be exactly one, with a count of
    // 1.
    expect(shown.filter(Boolean)).toEqual([1])
  },
)
