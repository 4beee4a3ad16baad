/*
 * Serves the films from the media folder and a card picture drawn in code. Each film route reads
 * its file whole on every request and hands the bytes to sendFilm, which cuts out the range that
 * was asked for. The card is put together once, when the module loads.
 */
import { readFile } from 'node:fs/promises'
import type { Context } from 'hono'
import { site } from '../core/site.ts'

/** The films that the app plays, and the closed face of team cards. */

const file = (name: string) => readFile(new URL(`./media/${name}`, import.meta.url))

/** Phones ask for a film in parts, and some play none without them. */
function sendFilm({ req, body }: Context, bytes: Uint8Array<ArrayBuffer>, type: string) {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes', 'cache-control': 'public, max-age=86400' }
  // Several ranges or another unit don't match and, like a missing header, get the whole film with
  // 200.
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(req.header('range') ?? '') ?? []
  if (!from && !to) return body(bytes, 200, headers)
  // With 1000 bytes, bytes=900- gives 900 to 999, and bytes=-200 means the last 200, so 800 to
  // 999; a suffix longer than the film starts at 0.
  const first = from ? Number(from) : Math.max(0, bytes.length - Number(to))
  // An end past the film is cut back to its last byte.
  const last = from && to ? Math.min(Number(to), bytes.length - 1) : bytes.length - 1
  // A start past the end, such as 2000 of 1000 bytes, leaves nothing to send; the 416 tells the
  // real size.
  if (first > last) return body(null, 416, { 'content-range': `bytes */${bytes.length}` })
  const range = { ...headers, 'content-range': `bytes ${first}-${last}/${bytes.length}` }
  // The header's end is inclusive while subarray's isn't, hence the 1: 0 to 499 sends 500 bytes.
  return body(bytes.subarray(first, last + 1), 206, range)
}

site.get('/media/video/animation_open_card_video.mp4', async (context) =>
  sendFilm(context, await file('opening.mp4'), 'video/mp4'),
)

/** Somebody opens a box: it stands for every recording, and for lives without a camera. Addresses of real ones are signed. */
export const LIVE_FILM = '/media/live/opening.webm?sign=lumivex&t=1'
site.get('/media/live/opening.webm', async (context) => sendFilm(context, await file('live.webm'), 'video/webm'))

/** Short upright ones for the highlights; `reel.ts` draws the picture that each begins with. */
site.get('/media/reel/:file', async (context) => {
  // One or two digits are all that gets into the file name, so the address can't point elsewhere
  // on the disk.
  const number = /^(\d{1,2})\.mp4$/.exec(context.req.param('file'))?.[1]
  // A failed read counts as no such film and ends in a 404.
  const film = number && (await file(`reel-${number}.mp4`).catch(() => undefined))
  return film ? sendFilm(context, film, 'video/mp4') : context.notFound()
})

/**
 * Twelve rays, 30 degrees apart, go once around the centre of the star.
 */
const rays = Array.from({ length: 12 }, (_, ray) => `<path d="M0 0L34-420H-34Z" transform="rotate(${ray * 30})"/>`)

const teamCard = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 484 712">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#fff6d2"/><stop offset=".25" stop-color="#e8b64c"/><stop offset=".5" stop-color="#fff0b8"/><stop offset=".75" stop-color="#a87419"/><stop offset="1" stop-color="#ffe9a6"/></linearGradient>
<radialGradient id="n" cy=".45" r=".75"><stop stop-color="#1f8f87"/><stop offset=".5" stop-color="#0c2f31"/><stop offset="1" stop-color="#0b0a0c"/></radialGradient>
<linearGradient id="s" x2="1" y2=".7"><stop offset=".35" stop-color="#fff" stop-opacity="0"/><stop offset=".5" stop-color="#fff" stop-opacity=".16"/><stop offset=".51" stop-color="#fff" stop-opacity=".04"/><stop offset=".7" stop-color="#fff" stop-opacity="0"/></linearGradient>
<clipPath id="c"><rect x="20" y="20" width="444" height="672" rx="18"/></clipPath></defs>
<rect width="484" height="712" rx="30" fill="url(#g)"/>
<g clip-path="url(#c)"><rect width="484" height="712" fill="url(#n)"/><g transform="translate(242 320)" fill="#7ffcf0" fill-opacity=".07">${rays.join('')}</g></g>
<rect x="34" y="34" width="416" height="644" rx="12" fill="none" stroke="url(#g)" stroke-opacity=".6" stroke-width="2"/>
<path d="M242 176L277 272L379 276L298 338L327 436L242 379L157 436L186 338L105 276L207 272Z" fill="url(#g)"/>
<text x="242" y="580" fill="url(#g)" font-family="system-ui,sans-serif" font-size="60" font-weight="900" font-style="italic" letter-spacing="8" text-anchor="middle">TEAM</text>
<rect width="484" height="712" rx="30" fill="url(#s)"/></svg>`

site.get('/media/card/team.svg', (context) =>
  context.body(teamCard, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' }),
)
