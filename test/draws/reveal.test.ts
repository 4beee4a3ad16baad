/*
 * Steps through the showing of drawn prizes on fake timers: the bag first, then the prizes one
 * after another, some with a pause and a sound. The tests use one effect scope and make a new
 * reveal for each. Prizes come in whole through show(), or singly between begin() and finish().
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { type Reveal, useReveal } from '@/components/reveal/useReveal'
import { playSound } from '@/platform/sound'

vi.mock('@/platform/pages', () => ({ onHide: vi.fn() }))
vi.mock('@/platform/sound', () => ({ playSound: vi.fn(), prepareSound: vi.fn() }))

const scope = effectScope()
let reveal: Reveal
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  reveal = scope.run(useReveal)!
})
afterEach(() => reveal.close())

const prizes = (...levels: string[]) => levels.map((level) => ({ level }))
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

// Ordinary prizes follow each other by 500 ms. B赏 holds the next one back for 2000 ms, and its
// sound comes 500 ms after it appears; A赏 appears at 3000 and sounds at 3500.
test('special prizes are given their time, and a sound', async () => {
  void reveal.show(prizes('B赏', '空门', '空门', 'A赏'))
  expect(reveal.stage).toBe('bag')
  reveal.bagEnded(false)
  reveal.bagEnded(true) // it ends once
  const shown: [at: number, count: number, sounds: number][] = []
  for (let at = 0; at <= 3500; at += 500) {
    // The first round advances by 0 ms, just to let pending promises run before the state at 0 is
    // read.
    await pass(at ? 500 : 0)
    shown.push([at, reveal.prizes.length, vi.mocked(playSound).mock.calls.length])
  }
  expect(shown).toEqual([
    [0, 1, 0],
    [500, 1, 1],
    [1000, 1, 1],
    [1500, 1, 1],
    [2000, 2, 1],
    [2500, 3, 1],
    [3000, 4, 1],
    [3500, 4, 2],
  ])
  expect(reveal.isComplete).toBe(true)
})

test('who skips sees everything at once, in silence', async () => {
  void reveal.show(prizes('A赏', 'D赏', 'C赏'))
  reveal.bagEnded(false)
  // Skipping at 100 ms comes before the first sound, due at 500. The long wait afterwards shows
  // that the cancelled run adds no prize and plays nothing.
  await pass(100)
  reveal.skip()
  expect(reveal.prizes.map(({ level }) => level)).toEqual(['A赏', 'D赏', 'C赏'])
  await pass(10_000)
  expect(reveal.prizes).toHaveLength(3)
  expect(playSound).not.toHaveBeenCalled()
})

test('a new reveal takes the place of the one on show, an empty one does not', async () => {
  void reveal.show(prizes('D赏', 'E赏'))
  reveal.bagEnded(false)
  await pass(0)
  void reveal.show([])
  expect(reveal.prizes).toHaveLength(1)
  void reveal.show(prizes('F赏'))
  reveal.bagEnded(false)
  // Long enough for E赏 of the replaced reveal to appear, had its run gone on.
  await pass(5000)
  expect(reveal.prizes).toEqual(prizes('F赏'))
})

// Three prizes are promised and one arrives: finish() completes the reveal with what there is.
// With none at all there would be nothing to show, so it closes.
test('prizes that never came leave no stage without a way out', async () => {
  const begun = reveal.begin(3)
  reveal.bagEnded(false)
  expect(await begun).toBe(true)
  reveal.add({ level: 'D赏' })
  reveal.finish()
  expect(reveal.isComplete).toBe(true)

  void reveal.begin(1)
  reveal.bagEnded(false)
  reveal.finish()
  expect(reveal.isOpen).toBe(false)
})
