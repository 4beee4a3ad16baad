/*
 * Serves each team's crest as an SVG drawn on request from its id, colours and short name, so no
 * picture files are needed. crest builds the address that the route answers, and the two must
 * agree on the path.
 */
import { teams } from '../core/names.ts'
import { site } from '../core/site.ts'

/** The teams' crests, for the sheets where a buyer chooses teams. */

export const crest = (team_id: number) => `/media/team/${team_id}.svg`

const SHIELDS = [
  'M120 22L206 48V118C206 172 166 206 120 224C74 206 34 172 34 118V48Z',
  'M120 20C150 38 180 42 208 40C212 120 190 192 120 224C50 192 28 120 32 40C60 42 90 38 120 20Z',
  'M44 34H196V128C196 178 152 204 120 224C88 204 44 178 44 128Z',
]

site.get('/media/team/:file', (context) => {
  // Compares whole file names, so an unknown id or another ending gets a 404.
  const team = teams.find(({ id }) => `${id}.svg` === context.req.param('file'))
  if (!team) return context.notFound()
  const [main, accent] = team.colors
  // The id picks shape and stripe, so a crest stays the same: id 7 gives shield 1 and, by 7 % 4 =
  // 3, a stripe whose right edge runs from 126 to 166.
  const shield = SHIELDS[team.id % SHIELDS.length]
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="14 8 212 228">
<defs><linearGradient id="s" x2="1" y2="1"><stop stop-color="#fff" stop-opacity=".3"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/></linearGradient>
<clipPath id="c"><path d="${shield}"/></clipPath></defs>
<path d="${shield}" fill="${main}" stroke="${accent}" stroke-width="8" stroke-linejoin="round"/>
<g clip-path="url(#c)"><path d="M-10 150L250 ${90 + (team.id % 4) * 12}V${130 + (team.id % 4) * 12}L-10 190Z" fill="${accent}" fill-opacity=".35"/><rect width="240" height="240" fill="url(#s)"/></g>
<text x="120" y="136" fill="#fff" font-family="system-ui,sans-serif" font-size="58" font-weight="900" font-style="italic" letter-spacing="-1" text-anchor="middle">${team.short}</text></svg>`
  return context.body(drawing, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=604800' })
})
