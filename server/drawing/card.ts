/*
 * Draws a trading card as SVG from nothing but its name. The name is first read into a player, a
 * team and a finish; the finish decides on foil, refraction, shirt piece and signature, the team
 * on the colours. What looks random comes from one chance made from the title and handed to the
 * helpers in turn. The helpers return fragments that refer to gradients by id, so they work only
 * inside a picture that defines these ids.
 */
import { players, type Team, teams } from '../core/names.ts'
import { hash } from '../core/world.ts'
import { portrait } from './portrait.ts'
import { type Chance, chanceOf, glow, gradient, line, paletteOf, svg } from './svg.ts'

const [WIDTH, HEIGHT] = [400, 588]
const GOLD = ['#fff3c4', '#d9a02b', '#fff0b8', '#a86f12', '#ffe69a']

/** What the finish of a card is called decides on the colour of its frame. */
const FOILS: [RegExp, string[]][] = [
  [/金|gold|全队/i, GOLD],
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
  // A name may hold the Chinese or the English form. A team that is named goes before the player's
  // own, so a card can show him in other colours.
  const player = players.find((one) => name.includes(one.name) || name.includes(one.en))
  const team = teams.find((one) => name.includes(one.name) || name.includes(one.en)) ?? player?.team
  const words = name.split(/[\s_]+/).filter((word) => word && word !== player?.name && word !== team?.name)
  // The order matters, as every shift takes a word away from the finish. For a stranger the first
  // word is the title, and the second is the team only if another follows: with one word left,
  // that word stays the finish and teamName is empty.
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
  // Strangers with the same team word ask for the same palette; without such a word the title is
  // used.
  const [main, accent] = (team ?? made(teamName || title)).colors
  // The first pattern that fits wins, so the colours must stand before the general foils: 金折射 fits
  // both the first and the last entry and gets gold.
  const foil = FOILS.find(([pattern]) => pattern.test(finish))?.[1] ?? PLAIN
  // Made from the title, not the whole name, so a player's cards start from the same chance
  // whatever their finish.
  const chance = chanceOf(title)
  const isTeamCard = team && finish.includes('全队')
  // Cuts the art and draws its rim, so the two fit exactly.
  const edge = 'M44 18H356L382 44V544L356 570H44L18 544V44Z'
  // Later shapes cover earlier ones: ground, light, foil pattern, player, shade, extras, then the
  // coloured band and the text. The template also sets the order in which rays, hero and extras
  // draw from chance, so another draw in one of them moves the numbers of those after it. The rays
  // are turned by 18 to 41 degrees, depending on the whole name.
  return svg(
    WIDTH,
    HEIGHT,
    `<defs>${gradient('f', foil)}${glow('b', [accent, main, '#0b0b12'], 'cx=".5" cy=".36" r=".78"')}
${gradient('s', ['#fff0', '#ffffff8c', '#fff0'], 'x1="0" y1="0" x2="1" y2="0"')}${gradient('p', ['#0000', '#05050add'], 'x1="0" y1="0" x2="0" y2="1"')}
<clipPath id="c"><path d="${edge}"/></clipPath></defs>
<rect width="${WIDTH}" height="${HEIGHT}" rx="20" fill="url(#f)"/>
<rect x="3" y="3" width="394" height="582" rx="18" fill="none" stroke="#ffffff99" stroke-width="2"/>
<g clip-path="url(#c)"><rect width="${WIDTH}" height="${HEIGHT}" fill="url(#b)"/>
<g transform="rotate(${18 + (hash(name) % 24)} 200 230)" fill="url(#s)" opacity=".55">${rays(chance.number)}</g>
${/折射|refractor|prism/i.test(finish) ? REFRACTION : ''}
${isTeamCard ? lineUp(team) : hero(chance, main, accent, number)}
<rect y="350" width="${WIDTH}" height="238" fill="url(#p)"/>
${extras(finish, main, accent, chance)}
<path d="M0 474L400 440V588H0Z" fill="${main}"/><path d="M0 474L400 440V447L0 481Z" fill="url(#f)"/>
<path d="M-40 588L158 0H208L10 588Z" fill="#fff" opacity=".1"/></g>
<path d="${edge}" fill="none" stroke="url(#f)" stroke-width="3"/>
${line(isTeamCard ? team.name : title, { x: 38, y: 518, width: 324, size: isTeamCard ? 37 : 32, weight: 700 })}
${line(isTeamCard ? team.en.toUpperCase() : [en.toUpperCase(), teamName].filter(Boolean).join('  ·  '), { x: 38, y: 546, width: 310, size: 15, weight: 500, fill: '#ffffffd0' })}
<text x="40" y="62" font-size="20" font-weight="700" fill="#fff" letter-spacing="2">${team?.short ?? 'LMX'}</text>
${finish && `<rect x="232" y="40" width="130" height="30" rx="15" fill="#0009"/>${line(finish, { x: 297, y: 61, width: 112, size: 16, anchor: 'middle' })}`}`,
  )
}

const hero = (chance: Chance, main: string, accent: string, number: number) =>
  `<text x="200" y="262" font-size="250" font-weight="700" text-anchor="middle" fill="#fff" opacity=".13" letter-spacing="-12">${number}</text>
<g transform="translate(16 104) scale(1.84)">${portrait(chance, main, accent, String(number))}</g>`

/** The best five, the first of them in front. */
function lineUp({ id, short, colors: [main, accent] }: Team): string {
  // Left, top and scale of each place. They are painted in this order, so the last and largest one
  // overlaps those before it.
  const places = [
    [-88, 150, 1.45],
    [198, 150, 1.45],
    [-28, 168, 1.55],
    [118, 168, 1.55],
    [30, 190, 1.7],
  ]
  // Cut to the number of places, which keeps places[at] defined; a team with fewer players leaves
  // the last places empty.
  const five = players.filter(({ team }) => team.id === id).slice(0, places.length)
  return `<text x="196" y="186" font-size="104" font-weight="700" font-style="italic" text-anchor="middle" fill="url(#f)" opacity=".9" letter-spacing="2">${short}</text>
${five.map((player, at) => `<g transform="translate(${places[at]![0]} ${places[at]![1]}) scale(${places[at]![2]})">${portrait(chanceOf(player.name), main, accent, String(player.number))}</g>`).join('')}`
}

/** Light that breaks in the foil behind the player. */
const REFRACTION = `<defs>${gradient('r', ['#ff8fb8', '#ffe08a', '#8affd0', '#8ab8ff', '#c08aff', '#ff8fb8'])}
<pattern id="h" width="48" height="48" patternUnits="userSpaceOnUse" patternTransform="rotate(20)"><path d="M0 48L24 0L48 48Z" fill="#fff" fill-opacity=".35"/></pattern></defs>
<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#r)" opacity=".4"/><rect width="${WIDTH}" height="${HEIGHT}" fill="url(#h)" opacity=".5"/>`

/** What else makes a card dear: a piece of his shirt, his name in his own hand. */
function extras(finish: string, main: string, accent: string, { number }: Chance): string {
  const shirt = `<g transform="translate(276 336) rotate(3)"><rect x="-6" y="-6" width="96" height="96" rx="8" fill="url(#f)"/><rect width="84" height="84" rx="4" fill="${main}"/><path d="M0 58L84 22V48L0 84Z" fill="${accent}"/>
<path d="M8 0V84M20 0V84M32 0V84M44 0V84M56 0V84M68 0V84M80 0V84" stroke="#000" stroke-opacity=".22" stroke-width="4" stroke-dasharray="4 5"/><rect width="84" height="84" rx="4" fill="none" stroke="#000" stroke-opacity=".45" stroke-width="3"/></g>`
  const name = `<path d="${signature(number)}" transform="translate(44 418) rotate(-7)" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`
  // RPA gets both, with the name over the shirt. From the finishes with a price, 球衣切片 Patch /75
  // gets the shirt only and 签字卡 Auto /25 the name only.
  return (/切片|patch|RPA/i.test(finish) ? shirt : '') + (/签|auto|RPA/i.test(finish) ? name : '')
}

function signature(number: () => number): string {
  const loops = Array.from({ length: 7 }, (_, at) => {
    // Loops 0 and 4 are the tall ones, like capitals, 58 to 74 high against 12 to 28 for the
    // others.
    const height = (at % 4 ? 12 : 58) + number() * 16
    const width = 16 + number() * 16
    // Both curves are relative, so a loop starts where the last one ended. It moves on by 0.4 and
    // 0.6 of its width and its heights of 0.2 cancel out, which keeps the writing on one line: a
    // width of 24 ends 24 further right at the same height.
    return `c${width} ${-height} ${width * 1.3} ${-height * 0.6} ${width * 0.4} ${height * 0.2}s${width * 0.3} ${-height * 0.3} ${width * 0.6} ${-height * 0.2}`
  })
  return `M0 0${loops.join('')}q40 -14 70 -8`
}

/**
 * The bars reach at least 430 from the point they are turned around and the farthest corner of the
 * card is about 410 away, so their ends stay out of sight.
 */
const rays = (number: () => number) =>
  Array.from(
    { length: 9 },
    (_, at) => `<rect x="${-120 + at * 72 + number() * 30}" y="-200" width="${14 + number() * 30}" height="940"/>`,
  ).join('')

function made(name: string): Pick<Team, 'colors'> {
  const [, main, , accent] = paletteOf(name)
  return { colors: [main, accent] }
}
