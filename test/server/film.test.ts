// @vitest-environment node
import { expect, test } from 'vitest'
import '../../server/files/film'
import { site } from '../../server/core/site'

/**
 * Asks for a video in parts and checks them against the whole.
 */
const ask = (range?: string) =>
  site.request('/media/video/animation_open_card_video.mp4', { headers: range ? { range } : {} })
const bytesOf = async (reply: Response) => Buffer.from(await reply.arrayBuffer())
/**
 * Loaded before the tests are declared, because their table needs `size`.
 */
const whole = await bytesOf(await ask())
const size = whole.length

test.each([
  ['bytes=0-1', 0, 2],
  ['bytes=1000-', 1000, size],
  ['bytes=-500', size - 500, size],
  [`bytes=${size - 10}-${size + 10}`, size - 10, size],
])('the film in parts: %s', async (range, from, to) => {
  const reply = await ask(range)
  expect(reply.status).toBe(206)
  // `to` is exclusive, as `subarray` takes it, but the header names the last byte: 0 and 2 become
  // `0-1`.
  expect(reply.headers.get('content-range')).toBe(`bytes ${from}-${to - 1}/${size}`)
  expect((await bytesOf(reply)).equals(whole.subarray(from, to))).toBe(true)
})

test('a part beyond the end is refused', async () => {
  expect((await ask(`bytes=${size}-`)).status).toBe(416)
})
