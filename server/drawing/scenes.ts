import { hash } from '../core/world.ts'
import { goods } from './goods.ts'
import { player, playerCard } from './playerCard.ts'
import { portrait } from './portrait.ts'
import { chanceOf, escaped, glow, gradient, line, lines, paletteOf, svg } from './svg.ts'

const foil = gradient('f', ['#ffe8b0', '#f7b7d2', '#b9c6ff', '#a8f0e0', '#fff2b8'])

/** The seal on a box, by the kind of thing that its name says it is. */
const SEALS: [RegExp, string][] = [
  [/福盒/, '福'],
  [/一番赏/, '赏'],
  [/小车队/, '队'],
]

/** What a box is called for short: the first word of its name that is no year, without its kind. */
const shortName = (name: string) =>
  name
    .replace(/福盒|一番赏|小车队/g, ' ')
    .split(/[\s·]+/)
    .find((word) => !/^[\d-]*$/.test(word)) ?? name

/**
 * A sealed box in the spotlight, with two of the cards that may lie in it; or what else a name says it is. Lists show the
 * middle of it, from a height of 70 to one of 530.
 */
export function box(name: string): string {
  const drawn = goods(name)
  if (drawn) return drawn
  const [dark, middle, light, accent] = paletteOf(name)
  const seal = SEALS.find(([pattern]) => pattern.test(name))?.[1]
  return svg(
    600,
    600,
    `<defs>${foil}${glow('g', [light, middle, dark], 'cx=".5" cy=".42" r=".72"')}${gradient('a', [middle, dark])}${gradient('t', [light, middle], 'x1="0" y1="1" x2="1" y2="0"')}</defs>
<rect width="600" height="600" fill="url(#g)"/><path d="${BEAMS}" fill="#fff" fill-opacity=".09"/>
<g transform="translate(148 116) rotate(-14) scale(.7)">${playerCard(`${name}1`)}</g><g transform="translate(316 82) rotate(11) scale(.7)">${playerCard(`${name}2`)}</g>
<g transform="translate(76 138) scale(.75)"><ellipse cx="310" cy="514" rx="262" ry="30" fill="#000" fill-opacity=".35"/>
<path d="M92 176L170 108H510L432 176Z" fill="url(#t)"/><path d="M432 176L510 108V436L432 512Z" fill="${dark}"/><path d="M92 176H432V512H92Z" fill="url(#a)"/>
<circle cx="262" cy="296" r="112" fill="${accent}" fill-opacity=".32"/><g transform="translate(142 160) scale(1.200)">${portrait(chanceOf(name), dark, accent)}</g>
<path d="M92 400H432V512H92Z" fill="${dark}"/><path d="M92 396H432V402H92Z" fill="url(#f)"/>${line(shortName(name), { x: 262, y: 472, width: 320, size: 66, anchor: 'middle' })}
${seal ? `<g transform="translate(432 182) rotate(10)"><circle r="52" fill="#cf1f2b" stroke="url(#f)" stroke-width="6"/><text y="23" font-size="64" font-weight="700" text-anchor="middle" fill="#ffe7a8">${seal}</text></g>` : ''}</g>`,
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

/** Rays in the colours of a name. */
function rays(name: string): string {
  const [dark, middle, light] = paletteOf(name)
  return `<defs>${gradient('b', [dark, middle], 'x1="0" y1="0" x2="1" y2=".4"')}${glow('h', [`${light}cc`, `${light}00`], 'cx=".5" cy=".5" r=".5"')}</defs>
<rect width="750" height="320" fill="url(#b)"/><circle cx="585" cy="160" r="270" fill="url(#h)"/><path d="M420 0H470L330 320H280ZM500 0H520L380 320H360ZM640 0H720L580 320H500Z" fill="#fff" fill-opacity=".07"/>`
}

/** Behind a shop's name and its buttons, which stand where a banner has its words and its players. */
export const front = (name: string) => svg(750, 320, rays(name))

/** Two players of the league in their light, beside what there is to say in large letters. Some pages show its middle only. */
export function banner(name: string): string {
  const accent = paletteOf(name)[3]
  const [title = name, ...rest] = name.split(/[-_|]/)
  const rows = lines(title, 8, 2)
  const more = rest.join(' ')
  const top = 176 - (rows.length - 1) * 27 - (more ? 32 : 0)
  return svg(
    750,
    320,
    `${rays(name)}
<g transform="translate(572 102) scale(1.100)">${player(`${name}1`)}</g><g transform="translate(416 64) scale(1.280)">${player(`${name}2`)}</g>
${rows.map((row, at) => line(row, { x: 44, y: top + at * 54, width: 390, size: 50 })).join('')}
<rect x="44" y="${top + rows.length * 54 - 32}" width="64" height="6" rx="3" fill="${accent}"/>
${more && line(more, { x: 44, y: top + rows.length * 54 + 16, width: 370, size: 30, weight: 500, fill: '#ffffffe6' })}`,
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
