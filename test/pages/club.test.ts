/*
 * Covers the club's home page: how star values are divided among players, which address a game is
 * opened with, and how countdowns run. Timers and environment values are faked within the tests
 * and restored after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { scoresOf, split } from '@/pages/club/home/scores'
import { useCountdowns } from '@/pages/club/home/useCountdowns'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test.each([
  [0, 3],
  [10, 1],
  [10, 2],
  [0.015, 20], // rounded up, the parts would be more than the whole
  [0.05, 14],
  [0.005, 8],
  [5000, 20],
])('%d star values among %d players add up, and nobody gets less than nothing', (total, players) => {
  // Drawn many times, as one lucky draw would prove little about how the parts fall.
  for (let draw = 0; draw < 50; draw++) {
    const parts = split(total, players)
    expect(parts).toHaveLength(players)
    expect(Math.min(...parts)).toBeGreaterThanOrEqual(0)
    // Fractions rarely add up exactly, so the sum is compared to six decimals.
    expect(parts.reduce((sum, part) => sum + part, 0)).toBeCloseTo(total, 6)
  }
})

test('scores are texts with three decimals; a club without players has none', () => {
  // Each player has one text per total: 10 among 3 gives 3.333, and 0 gives 0.000. No players
  // means an empty list instead of a division by zero.
  expect(scoresOf(3, 10, 0)).toEqual(Array(3).fill(['3.333', '0.000']))
  expect(scoresOf(0, 10, 2)).toEqual([])
})

test.each([
  ['https://games.example/', 'secret-token'],
  ['http://games.example/', ''],
])('a game at %s is told the token "%s"', async (host, token) => {
  vi.stubEnv('VITE_GAME', host)
  // The modules must load anew to see the stubbed host. The store is imported after this, so that
  // the login lands in the same store that the game address reads.
  vi.resetModules()
  const { commit } = await import('@/store/app')
  commit.LOGIN({ token: 'secret-token', time: 60 })
  const { gameAddress } = await import('@/pages/club/games')
  const [place, query = ''] = gameAddress('BasketballManager').split('?')
  expect(place).toBe(`${host}BasketballManager/web-mobile/index.html`)
  const fields = query.split('&').map((field) => field.split('='))
  expect(fields.map(([name]) => name)).toEqual([
    'api-host',
    'X-Platform',
    'token',
    'X-uniapp-id',
    'X-Version',
    'X-device-id',
    'X-channel',
  ])
  expect(fields[0]![1]).toBe(location.origin)
  // The token is told to the https host only; over http the field stays but is empty.
  expect(fields[2]![1]).toBe(token)
})

test('countdowns tick only while somebody looks, and tell once that the moment has come', async () => {
  vi.useFakeTimers()
  const isSeen = ref(true)
  const reached = vi.fn()
  const scope = effectScope()
  const { left, start } = scope.run(() => useCountdowns(isSeen).countdown(reached))!
  start(5)
  await vi.advanceTimersByTimeAsync(2000)
  expect(left.value).toBe(3)

  isSeen.value = false
  // The watcher of isSeen runs on Vue's next flush; only then is the timer gone.
  await nextTick()
  expect(vi.getTimerCount()).toBe(0)
  await vi.advanceTimersByTimeAsync(60_000)
  // A minute has passed, far beyond the 3 seconds left, yet nothing is reported while hidden.
  expect(reached).not.toHaveBeenCalled()

  isSeen.value = true
  await vi.advanceTimersByTimeAsync(5000)
  expect(left.value).toBe(0)
  expect(reached).toHaveBeenCalledTimes(1)
  // Starting with nothing left must not report the moment a second time.
  start(0)
  await vi.advanceTimersByTimeAsync(5000)
  expect(reached).toHaveBeenCalledTimes(1)
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
