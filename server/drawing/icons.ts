/*
 * Turns the name of an icon into a small SVG. Names such as level-3 become a badge with the level
 * written on it; others become a white line drawing on a coloured tile. A name that holds none of
 * the known words still gets a picture, picked by its hash, so a caller does not have to handle a
 * missing icon. The tile's colour follows the hash of the whole name, so two names with the same
 * drawing can differ in colour.
 */
import { hash } from '../core/world.ts'
import { gradient, svg } from './svg.ts'

/** Strokes in a field of 48 by 48. */
const ICONS: Record<string, string> = {
  settings:
    'M24 17a7 7 0 1 0 0 14a7 7 0 0 0 0-14ZM24 6v5M24 37v5M6 24h5M37 24h5M11 11l4 4M33 33l4 4M37 11l-4 4M15 33l-4 4',
  favourite: 'M24 7l5 11 12 1-9 8 3 12-11-7-11 7 3-12-9-8 12-1Z',
  like: 'M24 40C10 31 6 24 6 17.500A9 9 0 0 1 24 14A9 9 0 0 1 42 17.500C42 24 38 31 24 40Z',
  points:
    'M24 8a16 16 0 1 0 0 32a16 16 0 0 0 0-32ZM24 16l2.500 5.500 6 .500-4.500 4 1.500 6-5.500-3.500-5.500 3.500 1.500-6-4.500-4 6-.500Z',
  warehouse: 'M6 18L24 8L42 18V40H6ZM14 40V25H34V40M14 32H34',
  box: 'M8 16L24 8L40 16V33L24 41L8 33ZM8 16L24 24L40 16M24 24V41',
  lucky:
    'M8 20H40V40H8ZM6 13H42V20H6ZM24 13V40M24 13C16 13 14 5 19 5C23 5 24 13 24 13C24 13 25 5 29 5C34 5 32 13 24 13',
  feedback: 'M8 9H40V33H25L16 41V33H8ZM16 18H32M16 25H26',
  invite: 'M19 8a7 7 0 1 0 0 14a7 7 0 0 0 0-14ZM6 40C6 31 11 27 19 27C24 27 28 29 30 32M36 26V40M29 33H43',
  contact: 'M9 28V23A15 15 0 0 1 39 23V28M9 26H15V36H9ZM33 26H39V36H33ZM39 36C39 41 33 42 27 42',
  live: 'M6 13H31V35H6ZM31 21L42 15V33L31 27M14 19L22 24L14 29Z',
  shop: 'M9 21V40H39V21M6 17L11 8H37L42 17C42 23 34 23 33 17C32 23 25 23 24 17C23 23 16 23 15 17C14 23 6 23 6 17M19 40V29H29V40',
  coupon: 'M6 13H42V20A4 4 0 0 0 42 28V35H6V28A4 4 0 0 0 6 20ZM28 13V35',
  balance: 'M7 14H38V39H7ZM7 14L32 7V14M29 23H42V31H29ZM34 27h.1',
  orders: 'M11 7H37V41L31 37L24 41L17 37L11 41ZM18 17H30M18 25H30',
  book: 'M24 12C18 7 10 8 6 9V38C12 36 19 37 24 41C29 37 36 36 42 38V9C38 8 30 7 24 12ZM24 12V41',
  address: 'M24 42C14 31 10 25 10 19A14 14 0 0 1 38 19C38 25 34 31 24 42ZM24 14a5 5 0 1 0 0 10a5 5 0 0 0 0-10Z',
  message: 'M24 7C15 7 12 14 12 21V29L8 35H40L36 29V21C36 14 33 7 24 7ZM19 35C19 42 29 42 29 35',
  trade: 'M8 18H38L30 10M40 30H10L18 38',
  team: 'M17 9a6 6 0 1 0 0 12a6 6 0 0 0 0-12ZM32 12a5 5 0 1 0 0 10a5 5 0 0 0 0-10ZM5 39C5 30 10 26 17 26C24 26 29 30 29 39ZM32 27C39 27 43 31 43 38H34',
  trophy:
    'M14 8H34V20C34 27 30 30 24 30C18 30 14 27 14 20ZM14 12H7C7 19 10 22 15 22M34 12H41C41 19 38 22 33 22M24 30V37M16 40H32',
  truck: 'M5 12H28V34H5ZM28 19H36L43 26V34H28M13 30a4 4 0 1 0 0 8a4 4 0 0 0 0-8ZM34 30a4 4 0 1 0 0 8a4 4 0 0 0 0-8Z',
  card: 'M12 12H32V41H12ZM17 12L19 6L39 11L34 36M22 20L24 25L29 25L25 29L26 34L22 31L18 34L19 29L15 25L20 25Z',
  search: 'M21 8a13 13 0 1 0 0 26a13 13 0 0 0 0-26ZM31 31L41 41',
}

/** The colours of the home tab's tiles. */
const TILES = [
  ['#ffd36b', '#f08a1d'],
  ['#a998ff', '#6a4be0'],
  ['#ff9a8a', '#e8392f'],
  ['#4fe6d8', '#00a99c'],
  ['#ff9fc0', '#e23f7d'],
  ['#7cc4ff', '#2b78e4'],
]
/**
 * One colour for each level from 1 up; levels beyond the list keep the last colour.
 */
const LEVELS = ['#a9b4c4', '#c58b5a', '#9fb3c8', '#e0b040', '#6fb7e8', '#a57bea', '#ef6a7a']

export function icon(name: string): string {
  // The whole name has to fit, with or without the hyphen: level3 and level-3 do, my-level-3 does
  // not and goes on to the words below.
  const level = /^level-?(\d+)$/.exec(name)?.[1]
  // The level is still text here, so 0 counts as found and gets a badge as well.
  if (level) return levelBadge(Number(level))
  // A word may stand anywhere in the name, in capitals too. If several fit, the order of ICONS
  // decides: shop-coupon gets the shop, which is listed before the coupon. Moving an entry can
  // therefore change existing icons.
  const [key] = Object.keys(ICONS).filter((word) => name.toLowerCase().includes(word))
  // The hash is taken modulo the number of icons, so a new entry can give names without a known
  // word another picture.
  const path = ICONS[key ?? Object.keys(ICONS)[hash(name) % Object.keys(ICONS).length]!]
  // The field of 48 grows to 56 by the scale of 1.167, which leaves a margin of 20 on each side of
  // the 96.
  return svg(
    96,
    96,
    `<defs>${gradient('b', TILES[hash(name) % TILES.length]!)}</defs><rect width="96" height="96" rx="33" fill="url(#b)"/>
<g transform="translate(20 20) scale(1.167)" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/></g>`,
  )
}

/** It is shown 13 px high: the letters fill it. */
function levelBadge(level: number): string {
  // Level 9 is held at 7 and takes the colour at index 6, while the text still says LV9. Level 0
  // asks for index -1, finds nothing and falls back to the first colour.
  const color = LEVELS[Math.min(level, LEVELS.length) - 1] ?? LEVELS[0]!
  return svg(
    96,
    40,
    `<defs>${gradient('b', ['#ffffff', color, color])}</defs><path d="M11 1H85L95 20L85 39H11L1 20Z" fill="url(#b)" stroke="${color}" stroke-width="2" stroke-linejoin="round"/>
<text x="48" y="31.500" font-size="32" font-weight="700" text-anchor="middle" fill="#fff" stroke="#0004" stroke-width="2" paint-order="stroke">LV${level}</text>`,
  )
}
