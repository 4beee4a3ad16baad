import { players } from '../core/names.ts'
import { portrait } from './portrait.ts'
import { chanceOf, glow, gradient, line, paletteOf, svg } from './svg.ts'

/**
 * The first picture of a short film: a player in the spotlight, upright as a phone is held. The films in `files/media`
 * were taken from it, with the lights and the player in motion.
 */
export function reel(name: string): string {
  const player = players[(Number(/\d+/.exec(name)?.[0] ?? 0) * 17) % players.length]!
  const [dark, middle, light, accent] = paletteOf(`${player.en}reel`)
  const beams = Array.from({ length: 9 }, (_, at) => `<path d="M0 0L42-900H-42Z" transform="rotate(${at * 40})"/>`)
  return svg(
    360,
    640,
    `<defs>${glow('g', [light, middle, dark], 'cx=".5" cy=".44" r=".7"')}${gradient('e', ['#0000', '#000c'], 'x1="0" y1="0" x2="0" y2="1"')}</defs>
<rect width="360" height="640" fill="url(#g)"/><g id="beams" transform="translate(180 290)" fill="#fff" fill-opacity=".08">${beams.join('')}</g>
${line(String(player.number), { x: 180, y: 300, width: 340, size: 250, fill: accent, anchor: 'middle', more: 'opacity=".3"' })}
<g id="player" transform="translate(30 190) scale(1.600)">${portrait(chanceOf(player.en), dark, accent)}</g>
<rect y="400" width="360" height="240" fill="url(#e)"/><g id="name">${line(player.name, { x: 180, y: 500, width: 310, size: 34, anchor: 'middle' })}
${line(player.team.name, { x: 180, y: 532, width: 300, size: 18, weight: 500, fill: light, anchor: 'middle' })}</g>`,
  )
}
