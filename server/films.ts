/*
 * Answers a request for a film with the whole of it, or with the one part that its `range` header
 * names.
 */
import type { Context } from 'hono'

/** Phones ask for a film in parts, and some play none without them. */
export function sendFilm(context: Context, bytes: Uint8Array<ArrayBuffer>, type: string) {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes', 'cache-control': 'public, max-age=86400' }
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('range') ?? '') ?? []
  // No header, or one that names several parts, doesn't match and gets the whole film.
  if (!from && !to) return context.body(bytes, 200, headers)
  // Of 1000 bytes, "bytes=200-" gives 200 to 999, and "bytes=-300" the last 300, from 700 on.
  const first = from ? Number(from) : Math.max(0, bytes.length - Number(to))
  const last = from && to ? Math.min(Number(to), bytes.length - 1) : bytes.length - 1
  if (first > last) return context.body(null, 416, { 'content-range': `bytes */${bytes.length}` })
  const range = { ...headers, 'content-range': `bytes ${first}-${last}/${bytes.length}` }
  return context.body(bytes.subarray(first, last + 1), 206, range)
}
