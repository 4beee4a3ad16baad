/*
 * Holds what the drawings share: repeatable chance and palettes taken from a name, text fitted by
 * estimated widths, gradients and the outer svg element. The functions return strings of markup or
 * data for it, which the callers join. Nothing is measured with a real font, so all fitting rests
 * on the width table here.
 */
import { hash, randomFrom } from '../core/world.ts'

/** Chance made from a name: the same name is always drawn the same. */
export interface Chance {
  number: () => number
  pick: <T>(list: readonly T[]) => T
}
export function chanceOf(name: string): Chance {
  // Both functions draw from one generator, so a pick also moves on what number() gives next. A
  // draw of 0.5 from five entries picks index 2; an empty list gives undefined.
  const number = randomFrom(name)
  return { number, pick: (list) => list[Math.floor(number() * list.length)]! }
}

/**
 * Control characters and lone halves of surrogate pairs are dropped because they can make the XML
 * invalid; whole emoji stay. Line breaks go too, without a blank in their place.
 */
export const escaped = (text: string) =>
  text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`).replace(/\p{Cc}|\p{Cs}/gu, '')

export const FONT = "'PingFang SC','HarmonyOS Sans SC','Noto Sans CJK SC','Noto Sans SC','Microsoft YaHei',sans-serif"

/**
 * Widths are in parts of the font size. Signs beyond '⺀', which include Chinese ones, count as
 * full squares: "A1 卡" measures 0.68 + 0.68 + 0.28 + 1 = 2.64.
 */
const widthOf = (letter: string) =>
  letter > '⺀' ? 1 : /[A-Z0-9mw]/.test(letter) ? 0.68 : letter === ' ' ? 0.28 : 0.56
export const measure = (text: string) => [...text].reduce((sum, letter) => sum + widthOf(letter), 0)

interface Line {
  x: number
  y: number
  width: number
  size: number
  fill?: string
  anchor?: 'start' | 'middle' | 'end'
  weight?: number
  more?: string
}

/** A line of text that shrinks to its room, and ends in "…" where even small letters don't fit. */
export function line(
  text: string,
  { x, y, width, size, fill = '#fff', anchor = 'start', weight = 700, more = '' }: Line,
) {
  const smallest = size * 0.6
  let shown = text
  // Each round after the first removes the old "…" and one more letter. With width 120 and size
  // 20, twelve Chinese letters end as nine and "…": 9.56 × 12 is 114.7, and the size becomes 12.6.
  while (measure(shown) * smallest > width && shown.length > 1) shown = `${[...shown].slice(0, -2).join('')}…`
  // The floor of 0.1 keeps an empty text from dividing by zero.
  const fitting = Math.min(size, width / Math.max(measure(shown), 0.1))
  return `<text x="${x}" y="${y}" font-size="${fitting.toFixed(1)}" font-weight="${weight}" fill="${fill}" text-anchor="${anchor}" ${more}>${escaped(shown)}</text>`
}

/** Breaks a title at its blanks, and inside a word only where that alone fills a line. */
export function lines(text: string, width: number, most: number): string[] {
  const rows: string[] = []
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const joined = rows.length ? `${rows.at(-1)} ${word}` : word
    // The first word always goes through broken(), as there is no row to join yet. A later word
    // may join the tail of a broken one.
    if (rows.length && measure(joined) <= width) rows[rows.length - 1] = joined
    else rows.push(...broken(word, width))
  }
  return rows.length > most ? [...rows.slice(0, most - 1), `${rows[most - 1]!.slice(0, -1)}…`] : rows
}

function broken(word: string, width: number): string[] {
  const rows = ['']
  for (const letter of word) {
    if (measure(rows.at(-1)! + letter) > width) rows.push('')
    rows[rows.length - 1] += letter
  }
  return rows
}

export const gradient = (id: string, colors: readonly string[], more = 'x1="0" y1="0" x2="1" y2="1"') =>
  `<linearGradient id="${id}" ${more}>${stops(colors)}</linearGradient>`
export const glow = (id: string, colors: readonly string[], more = 'cx=".5" cy=".4" r=".75"') =>
  `<radialGradient id="${id}" ${more}>${stops(colors)}</radialGradient>`
/**
 * Spreads the stops evenly, three colours at 0.00, 0.50 and 1.00. It needs at least two, since one
 * alone would divide zero by zero.
 */
const stops = (colors: readonly string[]) =>
  colors.map((color, at) => `<stop offset="${(at / (colors.length - 1)).toFixed(2)}" stop-color="${color}"/>`).join('')

/**
 * The order and spacing of these attributes matter: head() in the scenes replaces the exact text
 * of height and viewBox.
 */
export const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="${FONT}">${body}</svg>`

/** Dark, middle, light, accent: chosen to go together. */
const PALETTES = [
  ['#141b3c', '#2f4fa8', '#8fb6ff', '#ffd166'],
  ['#2b0f1e', '#9b1f4c', '#ff9db8', '#ffe29a'],
  ['#0c2a2a', '#12716a', '#8be0cf', '#ffcf70'],
  ['#2a1608', '#b4531a', '#ffc28a', '#fff0c2'],
  ['#1d1233', '#5c36b0', '#c3a9ff', '#7ef0d4'],
  ['#10202f', '#1f6f9c', '#9fdcf5', '#ff9d76'],
  ['#1c1c20', '#54545e', '#d5d5de', '#f3c14b'],
  ['#13260f', '#3d7a2c', '#b5e29a', '#ffd98a'],
] as const
export const paletteOf = (name: string) => PALETTES[hash(name) % PALETTES.length]!
