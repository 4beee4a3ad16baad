import { hash } from '../core/world.ts'
import { portrait } from './portrait.ts'
import { chanceOf, escaped, glow, gradient, line, lines, paletteOf, svg } from './svg.ts'

const foil = gradient('f', ['#ffe8b0', '#f7b7d2', '#b9c6ff', '#a8f0e0', '#fff2b8'])

/** What is printed on a box, and the seal on it, by the kind of thing that its name says it is. */
const LABELS: [RegExp, label: string, seal: string][] = [
  [/福盒/, 'LUCKY BOX', '福'],
  [/一番赏/, 'PRIZE DRAW', '赏'],
  [/小车队/, 'TEAM BREAK', '队'],
  [/零售|巨盒/, 'RETAIL BOX', ''],
  [/^/, 'HOBBY BOX', ''],
]

/** A sealed box in the spotlight, with some of the cards that may lie in it. */
export function box(name: string): string {
  const [dark, middle, light, accent] = paletteOf(name)
  const title = lines(name, 8.5, 3)
  const { number } = chanceOf(name)
  const stripes = Array.from({ length: 4 }, (_, at) => {
    const x = 240 + at * 44 + number() * 16
    return `M${x} 176h${14 + number() * 26}L${x - 142} 512h-26Z`
  })
  const [, label, seal] = LABELS.find(([pattern]) => pattern.test(name))!
  return svg(
    600,
    600,
    `<defs>${foil}${glow('g', [light, middle, dark], 'cx=".5" cy=".42" r=".72"')}${gradient('a', [middle, dark])}${gradient('t', [light, middle], 'x1="0" y1="1" x2="1" y2="0"')}
${gradient('d', [dark, '#06060c'], 'x1="0" y1="0" x2="1" y2="0"')}${glow('u', ['#000000b0', '#0000'], '')}</defs>
<rect width="600" height="600" fill="url(#g)"/><path d="${BEAMS}" fill="#fff" fill-opacity=".09"/>
${smallCard(98, 148, -20, `${name}1`)}${smallCard(392, 104, 20, `${name}2`)}${smallCard(232, 100, -2, `${name}3`)}
<g transform="translate(64 118) scale(.78)"><ellipse cx="310" cy="517" rx="262" ry="34" fill="url(#u)"/>
<path d="M92 176L170 108H510L432 176Z" fill="url(#t)"/><path d="M432 176L510 108V436L432 512Z" fill="url(#d)"/><path d="M92 176H432V512H92Z" fill="url(#a)"/>
<path d="${stripes.join('')}" fill="#fff" fill-opacity=".09"/><circle cx="330" cy="300" r="102" fill="${accent}" fill-opacity=".28"/>
<g transform="translate(207 252) scale(1.12)">${portrait(chanceOf(`${name}!`), dark, accent)}</g>
<path d="M92 420H432V512H92Z" fill="${dark}"/><path d="M92 417H432V421H92Z" fill="url(#f)"/>
${title.map((row, at) => line(row, { x: 112, y: 226 + at * 38, width: 230, size: 32, more: `stroke="${dark}" stroke-width="5" paint-order="stroke" stroke-linejoin="round"` })).join('')}
<text x="112" y="477" font-size="30" font-weight="700" fill="#fff" letter-spacing="3">${label}</text>
<path d="M92 176L170 108H510V436L432 512H92ZM432 512V176M92 176H432L510 108" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="1.500"/>
${seal && `<g transform="translate(432 182) rotate(10)"><circle r="46" fill="#cf1f2b" stroke="url(#f)" stroke-width="6"/><text y="20" font-size="56" font-weight="700" text-anchor="middle" fill="#ffe7a8">${seal}</text></g>`}</g>`,
  )
}

/** Light behind the box, as one shape. */
const BEAMS = Array.from({ length: 12 }, (_, at) => {
  const end = (degrees: number) => {
    const turn = ((at * 30 + degrees) * Math.PI) / 180
    return `${Math.round(300 + 520 * Math.sin(turn))} ${Math.round(260 - 520 * Math.cos(turn))}`
  }
  return `M300 260L${end(4)}L${end(12)}Z`
}).join('')

/** A card that is seen from afar; its picture needs the gradient `f`. */
function smallCard(x: number, y: number, turn: number, seed: string): string {
  const [dark, middle, light, accent] = paletteOf(seed)
  return `<g transform="translate(${x} ${y}) rotate(${turn})"><rect width="130" height="182" rx="8" fill="${middle}" stroke="url(#f)" stroke-width="6"/>
<circle cx="65" cy="72" r="52" fill="${light}" fill-opacity=".5"/><path d="M24 150C26 118 46 112 56 108V98C42 86 42 52 65 50C88 52 88 86 74 98V108C84 112 104 118 106 150Z" fill="${dark}"/>
<path d="M3 150H127V179H3Z" fill="${accent}"/></g>`
}

export function banner(name: string): string {
  const [dark, middle, light, accent] = paletteOf(name)
  const [title = name, ...rest] = name.split(/[-_|]/)
  const rows = lines(title, 8, 2)
  return svg(
    750,
    320,
    `<defs>${foil}${gradient('b', [dark, middle], 'x1="0" y1="0" x2="1" y2=".4"')}${glow('h', [`${light}cc`, `${light}00`], 'cx=".5" cy=".5" r=".5"')}</defs>
<rect width="750" height="320" fill="url(#b)"/><circle cx="585" cy="160" r="270" fill="url(#h)"/>
<g fill="#fff" opacity=".07"><path d="M420 0H470L330 320H280Z"/><path d="M500 0H520L380 320H360Z"/><path d="M640 0H720L580 320H500Z"/></g>
${smallCard(452, 82, -14, `${name}1`)}${smallCard(612, 58, 13, `${name}2`)}${smallCard(530, 52, -1, `${name}3`)}
${rows.map((row, at) => line(row, { x: 44, y: (rows.length > 1 ? 124 : 152) + at * 54, width: 380, size: 46, weight: 700 })).join('')}
<rect x="44" y="${rows.length > 1 ? 208 : 182}" width="64" height="5" rx="2.500" fill="${accent}"/>
${line(rest.join(' ') || '原封现拆 · 每一张都看得见', { x: 44, y: rows.length > 1 ? 250 : 226, width: 360, size: 21, weight: 500, fill: '#ffffffd9' })}`,
  )
}

/** For the top of a page: with room above the title, where the phone's clock and the way back are. */
export const head = (name: string) =>
  banner(name)
    .replace('height="320" viewBox="0 0 750 320"', 'height="410" viewBox="0 -90 750 410"')
    .replace('<rect width="750" height="320"', '<rect y="-90" width="750" height="410"')

export function avatar(name: string): string {
  const [dark, middle, light, accent] = paletteOf(name)
  return svg(
    200,
    200,
    `<defs>${glow('b', ['#ffffff', light, middle], 'cx=".35" cy=".25" r="1"')}</defs><rect width="200" height="200" fill="url(#b)"/><g transform="translate(10 14) scale(.9)">${portrait(chanceOf(name), dark, accent)}</g>`,
  )
}

/** A shop's crest with the first letter of its name. */
export function shop(name: string): string {
  const [dark, middle, light, accent] = paletteOf(name)
  const letter = escaped(/[\p{L}\p{N}]/u.exec(name)?.[0].toUpperCase() ?? '卡')
  const crest = [
    'M100 34L158 54V104Q154 146 100 170Q46 146 42 104V54Z',
    'M100 30L160 65V135L100 170L40 135V65Z',
    'M100 32A68 68 0 1 1 99.900 32Z',
  ][hash(name) % 3]
  return svg(
    200,
    200,
    `<defs>${foil}${gradient('b', [middle, dark])}${gradient('i', [light, middle])}</defs><rect width="200" height="200" fill="url(#b)"/>
<path d="M-20 200L120 -10H160L20 220Z" fill="#fff" opacity=".08"/><path d="${crest}" fill="${dark}" stroke="url(#f)" stroke-width="7" stroke-linejoin="round"/>
<text x="100" y="129" font-size="78" font-weight="700" text-anchor="middle" fill="${accent}">${letter}</text>`,
  )
}

/** In place of a card that nobody has photographed. */
export const blank = (text: string) =>
  svg(
    400,
    588,
    `<rect width="400" height="588" rx="20" fill="#eceae6"/><rect x="28" y="28" width="344" height="532" rx="14" fill="none" stroke="#c4c0b9" stroke-width="3" stroke-dasharray="14 10"/>
<path d="M140 236H168L180 218H220L232 236H260V316H140Z" fill="none" stroke="#a5a19a" stroke-width="8" stroke-linejoin="round"/><circle cx="200" cy="274" r="22" fill="none" stroke="#a5a19a" stroke-width="8"/>
${line(text, { x: 200, y: 374, width: 320, size: 30, anchor: 'middle', fill: '#77736c' })}`,
  )

/** For everything else: two cards on a quiet ground. */
export function placeholder(name: string): string {
  const [, middle, light] = paletteOf(name)
  return svg(
    400,
    400,
    `<defs>${gradient('b', ['#f6f4f1', '#e7e4df'])}${gradient('c', [light, middle])}</defs><rect width="400" height="400" fill="url(#b)"/>
<g opacity=".55"><rect x="118" y="112" width="126" height="176" rx="14" fill="url(#c)" opacity=".5" transform="rotate(-10 180 200)"/><rect x="156" y="112" width="126" height="176" rx="14" fill="url(#c)" transform="rotate(8 219 200)"/>
<path d="M219 158L229 184L257 186L235 203L242 230L219 215L196 230L203 203L181 186L209 184Z" fill="#fff" opacity=".85" transform="rotate(8 219 200)"/></g>`,
  )
}
