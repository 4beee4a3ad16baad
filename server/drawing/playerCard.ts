import { players } from '../core/names.ts'
import { portrait } from './portrait.ts'
import { chanceOf } from './svg.ts'

/** Somebody of the league, always the same for a name. */
const playerOf = (name: string) => chanceOf(`${name} player`).pick(players)

/** He himself, in a box of 200 by 200. */
export function player(name: string): string {
  const { name: own, team } = playerOf(name)
  return portrait(chanceOf(own), ...team.colors)
}

/** A card of his as it is seen from afar, 200 by 280: a face and colours, no print. */
export function playerCard(name: string): string {
  const [main, accent] = playerOf(name).team.colors
  return `<rect width="200" height="280" rx="12" fill="${accent}" stroke="#fff" stroke-width="8"/><g transform="translate(0 44)">${player(name)}</g><path d="M0 236L200 222V268A12 12 0 0 1 188 280H12A12 12 0 0 1 0 268Z" fill="${main}"/>`
}
