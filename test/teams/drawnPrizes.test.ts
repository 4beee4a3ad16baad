import { beforeEach, expect, test, vi } from 'vitest'
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { openFleetAward, SchHistory, type TeamBreak } from '@/api/teams'
import { useDrawnPrizes } from '@/pages/teams/useDrawnPrizes'
import type { TeamBreakPage } from '@/pages/teams/useTeamBreak'
import { toast } from '@/platform/dialogs'
import { commit } from '@/store/app'

vi.mock('@/api/teams', () => ({ SchHistory: vi.fn(), openFleetAward: vi.fn() }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn(), hideToast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ onHide: vi.fn() }))
vi.mock('@/platform/sound', () => ({ playSound: vi.fn(), prepareSound: vi.fn() }))

const reply = (data: unknown) => Promise.resolve({ status: 200, message: '', data }) as never
const PRIZE = { product_id: 5, product_name: '签字卡', product_image: '', award_product_level: 'A赏' }

beforeEach(() => {
  localStorage.clear()
  vi.resetAllMocks()
  commit.UPDATE_LOGIN('token')
  commit.SETUID(7)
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
  let { reveal } = scope.run(() => open(period))!
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 11, schedule_number: 11 }]))
  vi.mocked(openFleetAward).mockImplementation(() => reply([]))
  const show = async (number: number, tickets: object[]) => {
    period.value = { schedule_id: number, schedule_number: number, fleetProductBuyList: tickets } as Partial<TeamBreak>
    await nextTick()
    await new Promise((done) => setTimeout(done))
  }
  await show(12, [{ user_id: '7', select_number: 1 }])
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 12, schedule_number: 12, ...last }]))
  if (isAway) {
    scope.stop()
    ;({ reveal } = effectScope().run(() => open(period))!)
  }
  for (const award of awards) vi.mocked(openFleetAward).mockImplementationOnce(award)
  for (const _ of [1, 2, 3]) await show(13, [])
  return {
    reveal,
    told: vi.mocked(toast).mock.calls.map(([text]) => text),
    asked: vi.mocked(openFleetAward).mock.calls,
  }
}
const lost = () => Promise.reject('请求失败') as never

const CANCELLED = { schedule_is_cancel: '1' }
const PAID_BACK = ['第12期取消发车，票款已退回']

test.each([
  { of: 'prizes are shown once', awards: [() => reply([PRIZE])], count: 1, asked: 2, told: [] },
  { of: 'a lost question is asked again', awards: [lost, () => reply([PRIZE])], count: 1, asked: 3, told: [] },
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
  const history = (last: number) =>
    Array.from({ length: 11 }, (_, ago) => ({ fleet_schedule_id: last - ago, schedule_number: last - ago }))
  vi.mocked(openFleetAward).mockImplementation((id) => reply(id === 12 ? [PRIZE] : []))
  for (const number of [12, 23]) {
    vi.mocked(SchHistory).mockImplementation(() => reply(history(number - 1)))
    period.value = { schedule_number: number }
    await new Promise((done) => setTimeout(done))
  }
  expect(reveal.count).toBe(1)
})

test('who leaves before the server has told his prizes sees them the next time, and nobody else does', async () => {
  vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 12, schedule_number: 12 }]))
  vi.mocked(openFleetAward).mockImplementation(() => reply([]))
  vi.mocked(openFleetAward).mockImplementationOnce(() => reply([PRIZE])) // told once
  const visit = async (user: number, leaves = false) => {
    commit.SETUID(user)
    const scope = effectScope()
    const period = shallowRef<Partial<TeamBreak>>({})
    const { reveal } = scope.run(() => open(period))!
    period.value = { schedule_number: 13 }
    await nextTick()
    if (leaves) {
      scope.stop()
      commit.SETUID(21)
    }
    await new Promise((done) => setTimeout(done))
    return reveal.count
  }
  expect([await visit(7, true), await visit(21), await visit(7), await visit(7)]).toEqual([0, 0, 1, 0])
})

test.each([1, 9])(
  'a drawn period that stays is revealed once, where the server names prizes %i times',
  async (times) => {
    let named = 0
    vi.mocked(openFleetAward).mockImplementation((id) => reply(id === 12 && named++ < times ? [PRIZE] : []))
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
    expect([await look(11), await look(12, true), await look(12), await look(12)]).toEqual([0, 0, 1, 0])
  },
)

test.each([1, 9])(
  'who is back before the answer sees his prizes once, where the server names them %i times',
  async (times) => {
    let named = 0
    let answer = () => {}
    const slow = new Promise<void>((done) => {
      answer = done
    })
    vi.mocked(SchHistory).mockImplementation(() => reply([{ fleet_schedule_id: 12, schedule_number: 12 }]))
    vi.mocked(openFleetAward).mockImplementation(async () => {
      const data = named++ < times ? [PRIZE] : []
      if (named === 1) await slow
      return reply(data)
    })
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
    const shown: number[] = []
    for (let looks = 0; looks < 3; looks++) {
      await look(now)
      shown.push(reveal.count)
      reveal.close()
      reveal.count = 0
      answer()
      await new Promise((done) => setTimeout(done))
    }
    expect(shown.filter(Boolean)).toEqual([1])
  },
)
