import { players, type Team, teams } from '../names.ts'
import { hash } from '../world.ts'
import { portrait } from './portrait.ts'
import { chanceOf, glow, gradient, line, paletteOf, svg } from './svg.ts'

/** What the finish of a card is called decides on the colour of its frame. */
const FOILS: [RegExp, string[]][] = [
  [/金|gold/i, ['#fff3c4', '#d9a02b', '#fff0b8', '#a86f12', '#ffe69a']],
  [/黑|black|1\/1/i, ['#5c5c66', '#121216', '#8b8b98', '#08080a', '#5a5a64']],
  [/红|ruby|red/i, ['#ffd0c8', '#c21f30', '#ffb0a6', '#7d0d1c', '#ff9d92']],
  [/蓝|sapphire|blue/i, ['#d4ecff', '#1d63c4', '#a9d7ff', '#0d3479', '#8fc4ff']],
  [/绿|emerald|green/i, ['#d9ffe6', '#17955a', '#a8f5c8', '#0a5632', '#8ae8b0']],
  [/紫|purple/i, ['#f0dcff', '#7a35c9', '#d9b2ff', '#43157e', '#c897ff']],
  [/橙|orange/i, ['#ffe9d1', '#ee7b18', '#ffcf9d', '#a04a05', '#ffba78']],
  [/折射|彩|refractor|prism|silver|银|签|auto|patch|实物/i, ['#ffd9ec', '#c9b8ff', '#b8f0ff', '#c7ffd9', '#fff3b8']],
]
const PLAIN = ['#ffffff', '#c6ccd6', '#f7f9fc', '#9aa3b2', '#e8ecf2']

/** "杰登·哈罗韦尔 海港巨浪 金折射": player, team and finish. Strangers are taken by their place. */
function read(name: string) {
  const player = players.find((one) => name.includes(one.name) || name.includes(one.en))
  const team = teams.find((one) => name.includes(one.name) || name.includes(one.en)) ?? player?.team
  const words = name.split(/[\s_]+/).filter((word) => word && word !== player?.name && word !== team?.name)
  const title = player?.name ?? words.shift() ?? 'Lumivex'
  const teamName = team?.name ?? (words.length > 1 ? words.shift()! : '')
  return {
    title,
    en: player?.en ?? '',
    number: player?.number ?? hash(title) % 100,
    team,
    teamName,
    finish: words.join(' '),
  }
}

export function card(name: string): string {
  const { title, en, number, team, teamName, finish } = read(name)
  const [main, accent] = (team ?? made(teamName || title)).colors
  const foil = FOILS.find(([pattern]) => pattern.test(finish))?.[1] ?? PLAIN
  const chance = chanceOf(title)
  const tilt = 18 + (hash(name) % 24)
  return svg(
    400,
    560,
    `<defs>${gradient('f', foil)}${glow('b', [accent, main, '#0b0b12'], 'cx=".5" cy=".36" r=".78"')}
${gradient('s', ['#fff0', '#ffffff8c', '#fff0'], 'x1="0" y1="0" x2="1" y2="0"')}${gradient('p', ['#0000', '#05050add'], 'x1="0" y1="0" x2="0" y2="1"')}
<clipPath id="c"><path d="M44 18H356L382 44V516L356 542H44L18 516V44Z"/></clipPath></defs>
<rect width="400" height="560" rx="20" fill="url(#f)"/>
<rect x="3" y="3" width="394" height="554" rx="18" fill="none" stroke="#ffffff99" stroke-width="2"/>
<g clip-path="url(#c)"><rect width="400" height="560" fill="url(#b)"/>
<g transform="rotate(${tilt} 200 230)" fill="url(#s)" opacity=".55">${rays(chance.number)}</g>
<text x="200" y="252" font-size="250" font-weight="900" text-anchor="middle" fill="#fff" opacity=".13" letter-spacing="-12">${number}</text>
<g transform="translate(22 92) scale(1.78)">${portrait(chance, main, accent, String(number))}</g>
<rect y="330" width="400" height="230" fill="url(#p)"/>
<path d="M0 446L400 412V560H0Z" fill="${main}"/><path d="M0 446L400 412V419L0 453Z" fill="url(#f)"/>
<path d="M-40 560L150 0H200L10 560Z" fill="#fff" opacity=".1"/></g>
<path d="M44 18H356L382 44V516L356 542H44L18 516V44Z" fill="none" stroke="url(#f)" stroke-width="3"/>
${line(title, { x: 38, y: 490, width: 324, size: 32, weight: 800 })}
${line([en.toUpperCase(), teamName].filter(Boolean).join('  ·  '), { x: 38, y: 518, width: 310, size: 15, weight: 500, fill: '#ffffffd0' })}
<text x="40" y="62" font-size="20" font-weight="900" fill="#fff" letter-spacing="2">${team?.short ?? 'LMX'}</text>
${finish && `<rect x="232" y="40" width="130" height="30" rx="15" fill="#0009"/>${line(finish, { x: 297, y: 61, width: 112, size: 16, anchor: 'middle' })}`}`,
  )
}

const rays = (number: () => number) =>
  Array.from(
    { length: 9 },
    (_, at) => `<rect x="${-120 + at * 72 + number() * 30}" y="-200" width="${14 + number() * 30}" height="900"/>`,
  ).join('')

function made(name: string): Pick<Team, 'colors'> {
  const [, main, , accent] = paletteOf(name)
  return { colors: [main, accent] }
}
