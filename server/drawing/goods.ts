/*
 * Draws merchandise from its name, on a square of 600 by 600. The name is matched twice, once for
 * the kind of thing and once for a colour, and the kind's function gets the dyes and returns only
 * its own shapes. Ground, shadow and the gradients m and g are added by goods, so a drawing that
 * fills with url(#m) depends on it. Cards and figures inside the goods are borrowed from the
 * player drawings.
 */
import { playerCard } from './playerCard.ts'
import { portrait } from './portrait.ts'
import { chanceOf, glow, gradient, paletteOf, svg } from './svg.ts'

/** What a piece of merchandise is made in, unless its name says a colour. */
interface Dyes {
  /**
   * The full name of the goods, from which sleeve and stand get their card and figure its chance.
   */
  name: string
  dark: string
  middle: string
  light: string
  accent: string
}

const COLOURS: [RegExp, dark: string, middle: string][] = [
  [/云白/, '#c9ccd6', '#f4f5f8'],
  [/墨黑|曜石黑/, '#0f0f13', '#34343c'],
  [/海盐蓝/, '#3c6e8f', '#86b6d1'],
  [/焦糖棕/, '#7a4520', '#b87338'],
]

/**
 * Drawn around the point 0 0 with a reach of about 51, so translate sets its middle and scale its
 * size.
 */
const STAR = 'M0-50L14-17 49-15 22 7 31 41 0 22-31 41-22 7-49-15-14-17Z'

const SLEEVE = 'fill="#fff" fill-opacity=".5" stroke="#8fa3ba" stroke-width="4"'
/**
 * The sheets lie around 0 0, so each turns about its own middle. Two empty ones come first and
 * show behind the third, which holds the card; the streak of light is painted last, over the card.
 */
const sleeve = ({ name }: Dyes) =>
  `<g transform="translate(300 296)"><rect x="-136" y="-190" width="272" height="380" rx="22" transform="rotate(-17)" ${SLEEVE}/><rect x="-136" y="-190" width="272" height="380" rx="22" transform="rotate(12)" ${SLEEVE}/>
<rect x="-136" y="-190" width="272" height="380" rx="22" transform="rotate(-3)" ${SLEEVE}/><g transform="rotate(-3) translate(-104 -148) scale(1.040)">${playerCard(name)}</g>
<path d="M-120-176H20L-90 176H-120Z" transform="rotate(-3)" fill="#fff" fill-opacity=".22"/></g>`

/**
 * Nine pockets in one path, at 216, 300 and 384 across and 140, 252 and 364 down. The album
 * colours the middle one again at 300 252, and its star sits at 333 298, half of 66 and 92 further
 * on. Whoever moves the grid must move both.
 */
const POCKETS = [0, 1, 2]
  .flatMap((row) => [0, 1, 2].map((at) => `M${216 + at * 84} ${140 + row * 112}h66v92h-66z`))
  .join('')
const album = ({ dark, middle, accent }: Dyes) =>
  `<path d="M176 500L470 490 486 506 196 522Z" fill="#fff" stroke="#c7ccd6" stroke-width="3"/><rect x="136" y="92" width="350" height="410" rx="18" fill="url(#m)"/><path d="M154 92H184V502H154A18 18 0 0 1 136 484V110A18 18 0 0 1 154 92Z" fill="${dark}"/>
<path d="${POCKETS}" fill="#fff" fill-opacity=".2" stroke="#fff" stroke-opacity=".6" stroke-width="3"/><path d="M300 252h66v92h-66z" fill="${accent}"/><path d="${STAR}" transform="translate(333 298) scale(.480)" fill="${middle}"/>`

/**
 * The lines of collar and sleeves start from corners of the outline, such as 222 104 and 164 270,
 * and have to move with it.
 */
const shirt = ({ dark, accent }: Dyes) =>
  `<path d="M222 104Q300 158 378 104L474 148 544 262 464 306 436 270V508H164V270L136 306 56 262 126 148Z" fill="url(#m)" stroke="${dark}" stroke-width="4" stroke-linejoin="round"/>
<path d="M222 104Q300 182 378 104M164 270L158 214M436 270L442 214" fill="none" stroke="${dark}" stroke-width="9" stroke-linecap="round"/><circle cx="300" cy="300" r="68" fill="${accent}"/>
<path d="M232 300H368M300 232V368M252 252Q294 300 252 348M348 252Q306 300 348 348" fill="none" stroke="#2a1b14" stroke-width="6"/>`

const cap = ({ dark, accent }: Dyes) =>
  `<path d="M112 356Q104 158 290 152Q470 158 470 356Z" fill="url(#m)"/><path d="M290 152Q232 240 240 356M290 152Q372 232 372 356" fill="none" stroke="${dark}" stroke-width="5"/><circle cx="290" cy="150" r="14" fill="${dark}"/>
<path d="M108 346Q290 296 474 342Q560 376 566 424Q420 376 250 396Q120 400 108 346Z" fill="${dark}"/><path d="${STAR}" transform="translate(306 262)" fill="${accent}"/>`

const storage = ({ dark, accent }: Dyes) =>
  `<path d="M228 190V138A22 22 0 0 1 250 116H350A22 22 0 0 1 372 138V190" fill="none" stroke="${dark}" stroke-width="20"/><rect x="86" y="186" width="428" height="300" rx="28" fill="url(#m)"/>
<path d="M86 290H514M150 186V486M450 186V486" stroke="#fff" stroke-opacity=".35" stroke-width="8"/><path d="M186 264h44v60h-44zM370 264h44v60h-44z" fill="${accent}"/><path d="${STAR}" transform="translate(300 396)" fill="#fff" fill-opacity=".8"/>`

/**
 * The card is painted before the wood, so the base covers whatever reaches below it.
 */
const stand = ({ name }: Dyes) =>
  `<g transform="translate(186 84) scale(1.140)">${playerCard(name)}</g><path d="M110 424H490L526 500H74Z" fill="#c58d55"/><path d="M74 500H526V524H74Z" fill="#8d5a2c"/><path d="M128 424H472L476 436H124Z" fill="#8d5a2c"/>`

/**
 * Circles of 190, 160 and 126 leave a golden ring 30 wide and a dark one of 34. The star, doubled,
 * reaches about 103 and stays within the inner circle.
 */
const badge = ({ dark, middle, accent }: Dyes) =>
  `<circle cx="300" cy="296" r="190" fill="url(#g)"/><circle cx="300" cy="296" r="160" fill="${dark}"/><circle cx="300" cy="296" r="126" fill="${middle}"/><path d="${STAR}" transform="translate(300 300) scale(2)" fill="${accent}"/><path d="M176 240A138 138 0 0 1 270 162" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="12" stroke-linecap="round"/>`

/**
 * The two ellipses, 20 apart, make the thickness of the base. The portrait takes the dark dye as
 * its main colour and gets no number.
 */
const figure = ({ name, dark, middle, accent }: Dyes) =>
  `<ellipse cx="300" cy="482" rx="190" ry="44" fill="${dark}"/><ellipse cx="300" cy="462" rx="190" ry="44" fill="${middle}"/><g transform="translate(110 74) scale(1.900)">${portrait(chanceOf(name), dark, accent)}</g>`

const bag = ({ dark, accent }: Dyes) =>
  `<path d="M220 214V170A80 80 0 0 1 380 170V214" fill="none" stroke="${dark}" stroke-width="16"/><path d="M132 196H468L500 508H100Z" fill="url(#m)"/><path d="${STAR}" transform="translate(300 356) scale(1.900)" fill="${accent}"/>`

/**
 * The first pattern that fits wins: a name with both 卡套 and 收纳盒 becomes a storage box, as that
 * entry comes before the sleeves. The last entry gathers small things that share one picture, the
 * bag.
 */
const KINDS: [RegExp, (dyes: Dyes) => string][] = [
  [/收藏册|卡册/, album],
  [/收纳盒/, storage],
  [/展示架/, stand],
  [/卡砖|卡套|胶套|密封袋|护卡/, sleeve],
  [/T ?恤|穿戴/, shirt],
  [/帽/, cap],
  [/徽章/, badge],
  [/手办|摆件/, figure],
  [/毛巾|迷你篮球|水壶|护腕|贴纸|战术板|福袋|周边/, bag],
]

/** Merchandise on a light ground; undefined for what comes in a sealed box. */
export function goods(name: string): string | undefined {
  const draw = KINDS.find(([pattern]) => pattern.test(name))?.[1]
  if (!draw) return
  // The first element is the pattern and is dropped. Without a colour in the name the palette is
  // empty, and dark and middle both come from paletteOf.
  const [, ...palette] = COLOURS.find(([pattern]) => pattern.test(name)) ?? []
  const [dark, middle, light, accent] = paletteOf(name)
  // A named colour replaces only dark and middle: 墨黑 gives #0f0f13 and #34343c, while light and
  // accent still follow the name.
  const dyes = { name, dark: palette[0] ?? dark, middle: palette[1] ?? middle, light, accent }
  return svg(
    600,
    600,
    `<defs>${glow('b', ['#ffffff', light], 'cx=".5" cy=".42" r=".95"')}${gradient('m', [dyes.middle, dyes.dark])}${gradient('g', ['#fff0b0', '#f0b93a', '#c98419', '#ffe08a'])}</defs>
<rect width="600" height="600" fill="#fff"/><rect width="600" height="600" fill="url(#b)" opacity=".6"/><ellipse cx="300" cy="522" rx="220" ry="26" fill="#1d1b20" fill-opacity=".14"/>${draw(dyes)}`,
  )
}
