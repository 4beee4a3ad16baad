/*
 * Checks that the square cut from a picture never reaches beyond its edges. Each position is first
 * corrected by keepFilled, then turned into picture coordinates by framed.
 */
import { expect, test } from 'vitest'
import { framed, keepFilled } from '@/pages/account/cropping'

const FRAME = 300

test.each([
  ['wide', { width: 4000, height: 900 }],
  ['high', { width: 640, height: 2400 }],
  ['smaller than the frame', { width: 80, height: 60 }],
])('however a %s picture is dragged and zoomed, the cut square lies in it', (_, size) => {
  // Far too large moves and scales, a scale of 0 among them, must all be pulled back.
  for (const [x, y, scale] of [
    [0, 0, 0],
    [9999, -9999, 0.01],
    [-50, 40, 1],
    [-9999, 9999, 99],
  ] as const) {
    const { left, top, side } = framed(keepFilled({ x, y, scale }, size, FRAME), size, FRAME)
    expect(side).toBeGreaterThan(0)
    // The thousandth allows for rounding.
    expect(Math.min(left, top)).toBeGreaterThanOrEqual(-0.001)
    expect(left + side).toBeLessThanOrEqual(size.width + 0.001)
    expect(top + side).toBeLessThanOrEqual(size.height + 0.001)
  }
})
