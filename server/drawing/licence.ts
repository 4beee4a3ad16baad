/*
 * Draws a sample business licence as SVG from nothing but a name: the rows of labels and values
 * are made first, then set line by line into a framed sheet. Number and date both come from the
 * hash of the name, so they stay the same for it.
 */
import { hash } from '../core/world.ts'
import { line, svg } from './svg.ts'

/** A shop's business licence, as an invented registry might write it. */
export function licence(name: string): string {
  const number = String(hash(name)).padStart(10, '0')
  // The year falls in 2016 to 2024 and the month in 1 to 12: a hash of 25 gives 2023年2月08日 and
  // SAMPLE-0000000025.
  const rows = [
    ['名　　称', `${name}（个体工商户）`],
    ['类　　型', '个体工商户'],
    ['经营范围', '体育收藏品、球星卡及周边用品零售'],
    ['成立日期', `20${16 + (hash(name) % 9)}年${1 + (hash(name) % 12)}月08日`],
    ['编　　号', `SAMPLE-${number}`],
  ]
  return svg(
    800,
    560,
    `<rect width="800" height="560" fill="#fdfaf1"/><rect x="18" y="18" width="764" height="524" fill="none" stroke="#b98a2f" stroke-width="6"/>
<rect x="30" y="30" width="740" height="500" fill="none" stroke="#b98a2f" stroke-width="1.500"/><path d="M400 52l9 18 20 3-14 14 3 20-18-9-18 9 3-20-14-14 20-3z" fill="#c9302c"/>
${line('营业执照（样本）', { x: 400, y: 158, width: 560, size: 44, fill: '#3a2a12', anchor: 'middle' })}
${rows
  .map(
    ([label, value], at) =>
      line(label!, { x: 110, y: 232 + at * 54, width: 120, size: 22, weight: 500, fill: '#8a7448' }) +
      line(value!, { x: 250, y: 232 + at * 54, width: 440, size: 24, weight: 600, fill: '#3a2a12' }),
  )
  .join('')}
<circle cx="640" cy="446" r="58" fill="none" stroke="#c9302c" stroke-width="4" opacity=".7"/>${line('样本', { x: 640, y: 456, width: 90, size: 28, fill: '#c9302c', anchor: 'middle' })}`,
  )
}
