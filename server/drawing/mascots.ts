/*
 * Draws two kinds of picture from a name: an animal mascot and a golden object. For the mascot,
 * the first pattern that fits the name picks a row of colours and part keys, the keys fetch shapes
 * from two tables, and the shapes are stacked from back to front in one SVG. Scarf and pompom take
 * their colours from the name's palette, and chance only tilts the threads of the pompom. The
 * golden object uses none of these tables and has its own ground.
 */
import { chanceOf, escaped, gradient, paletteOf, svg } from './svg.ts'

/** Animals that cheer: what kind a name says, its fur, its face, and what grows on its head. */
interface Animal {
  fur: string
  face: string
  ears: keyof typeof EARS
  /**
   * Besides adding a shape, the key steers the drawing: pet() compares it with 'patches',
   * 'bulges', 'mane' and 'antlers'.
   */
  more?: keyof typeof MORE
}

/**
 * Bare path data in the mascot's box of 200 by 200. pet() supplies the fill and paints the head
 * afterwards, which hides the lower ends.
 */
const EARS = {
  round: 'M38 62a24 24 0 1 0 48 0a24 24 0 1 0-48 0M114 62a24 24 0 1 0 48 0a24 24 0 1 0-48 0',
  small: 'M48 60a16 16 0 1 0 32 0a16 16 0 1 0-32 0M120 60a16 16 0 1 0 32 0a16 16 0 1 0-32 0',
  pointed: 'M42 88L44 30Q48 24 56 30L92 62ZM158 88L156 30Q152 24 144 30L108 62Z',
  hanging: 'M50 58Q22 56 24 104Q26 126 42 120Q54 108 56 80ZM150 58Q178 56 176 104Q174 126 158 120Q146 108 144 80Z',
  long: 'M58 74Q42 8 62 4Q82 4 88 66ZM142 74Q158 8 138 4Q118 4 112 66Z',
  none: '',
}
/**
 * Finished markup with its own colours, unlike the ears. A stroke as short as "v.1" shows as a
 * round dot, because its caps are round.
 */
const MORE = {
  mane: '<path d="M100 16L118 30L138 22L146 42L168 44L166 66L186 80L174 100L186 120L166 132L166 154L142 156L130 174L100 166L70 174L58 156L34 154L34 132L14 120L26 100L14 80L34 66L32 44L54 42L62 22L82 30Z" fill="#c8631a"/>',
  antlers:
    '<path d="M74 54Q64 34 48 30M66 40Q66 24 58 14M126 54Q136 34 152 30M134 40Q134 24 142 14" fill="none" stroke="#9a6a3a" stroke-width="9" stroke-linecap="round"/>',
  horn: '<path d="M88 96Q98 52 108 48Q112 70 112 96Z" fill="#f4efe2"/>',
  crest: '<path d="M100 46Q78 30 84 8Q96 14 100 26Q106 10 120 8Q122 32 100 46Z" fill="#ffd166"/>',
  spots:
    '<path d="M62 70v.1M80 56v.1M120 56v.1M138 70v.1M100 50v.1" stroke="#6d4a20" stroke-width="11" stroke-linecap="round"/>',
  patches:
    '<ellipse cx="74" cy="98" rx="18" ry="21" transform="rotate(24 74 98)" fill="#2a2a30"/><ellipse cx="126" cy="98" rx="18" ry="21" transform="rotate(-24 126 98)" fill="#2a2a30"/>',
  bulges:
    '<circle cx="74" cy="52" r="24" fill="#74c365"/><circle cx="126" cy="52" r="24" fill="#74c365"/><circle cx="74" cy="54" r="15" fill="#fff"/><circle cx="126" cy="54" r="15" fill="#fff"/>',
}

/**
 * Order matters, as the first match wins. 熊猫 has to stand before 熊 and 猫: a name with 熊猫 would
 * otherwise become a plain bear without patches. The last pattern matches any text, so it must
 * stay last, and the search in pet() always finds a row.
 */
const ANIMALS: [RegExp, Animal][] = [
  [/狮/, { fur: '#f6b042', face: '#ffe3ad', ears: 'round', more: 'mane' }],
  [/狐/, { fur: '#f4f1ff', face: '#ffffff', ears: 'pointed' }],
  [/鹰/, { fur: '#5a6fd8', face: '#f3f5ff', ears: 'none', more: 'crest' }],
  [/鹿/, { fur: '#d99a5b', face: '#ffe9cf', ears: 'hanging', more: 'antlers' }],
  [/犀/, { fur: '#93a3b5', face: '#cdd7e1', ears: 'small', more: 'horn' }],
  [/豹/, { fur: '#f0c25c', face: '#fff0c9', ears: 'round', more: 'spots' }],
  [/兔/, { fur: '#ffd9e2', face: '#fff6f8', ears: 'long' }],
  [/熊猫/, { fur: '#ffffff', face: '#ffffff', ears: 'round', more: 'patches' }],
  [/熊/, { fur: '#a9764b', face: '#eccfa9', ears: 'round' }],
  [/猫/, { fur: '#f59a4a', face: '#ffe6cc', ears: 'pointed' }],
  [/犬/, { fur: '#e0b27a', face: '#fff1dc', ears: 'hanging' }],
  [/鹅/, { fur: '#3f4c63', face: '#ffffff', ears: 'none' }],
  [/鼠/, { fur: '#e9bd82', face: '#fff3df', ears: 'small' }],
  [/蛙/, { fur: '#74c365', face: '#d8f3c6', ears: 'none', more: 'bulges' }],
  [/^/, { fur: '#cfc8dc', face: '#ffffff', ears: 'round' }],
]
/**
 * Tested against the name, not the chosen row: a new bird in the table needs its sign here too, or
 * it gets a muzzle.
 */
const BEAKED = /鹰|鹅/

/** A mascot with a scarf and a pompom, on no ground at all. */
export function pet(name: string): string {
  const { fur, face, ears, more } = ANIMALS.find(([pattern]) => pattern.test(name))![1]
  const [dark, middle, , accent] = paletteOf(name)
  // The patches stand for the whole panda look: dark ears and body, and white eyes that show up on
  // the dark patches.
  const isPanda = more === 'patches'
  const eyes = isPanda ? '#fff' : '#2b2230'
  // With bulges the eyes move up from 96 to 54, the centre of the white circles drawn there.
  const eyeY = more === 'bulges' ? 54 : 96
  // Mane and antlers are painted before ears and head, so that the head covers their inner part.
  // The other extras come after the face, but before the eyes, which therefore stay visible on the
  // patches.
  const under = more === 'mane' || more === 'antlers'
  const mouth = BEAKED.test(name)
    ? '<path d="M86 108Q100 100 114 108Q106 126 100 128Q94 126 86 108Z" fill="#ffab2e"/>'
    : '<path d="M92 108Q100 104 108 108Q104 116 100 116Q96 116 92 108Z" fill="#3a2a2e"/><path d="M100 116Q98 126 88 124M100 116Q102 126 112 124" fill="none" stroke="#3a2a2e" stroke-width="3.500" stroke-linecap="round"/>'
  const { number } = chanceOf(name)
  const threads = Array.from({ length: 14 }, (_, at) => {
    // Threads stand about 25.7 degrees apart and lean up to 12 further, so neighbours never meet.
    // The third one with a draw of 0.5 gets 51.4 + 6, written as rotate(57).
    const angle = (at * 360) / 14 + number() * 12
    return `<path d="M0 0L0 -25" transform="rotate(${angle.toFixed(0)})"/>`
  }).join('')
  return svg(
    200,
    200,
    `${more && under ? MORE[more] : ''}<path d="${EARS[ears]}" fill="${isPanda ? '#2a2a30' : fur}" stroke="#0002" stroke-width="2"/>
<path d="M62 200Q58 150 100 148Q142 150 138 200Z" fill="${isPanda ? '#2a2a30' : fur}"/>
<path d="M100 42C148 42 166 74 164 104C162 140 134 156 100 156C66 156 38 140 36 104C34 74 52 42 100 42Z" fill="${fur}" stroke="#0002" stroke-width="2"/>
<path d="M100 92C128 84 146 104 142 122C138 142 120 150 100 150C80 150 62 142 58 122C54 104 72 84 100 92Z" fill="${face}"/>
${more && !under ? MORE[more] : ''}
<circle cx="74" cy="${eyeY}" r="8" fill="${eyes}"/><circle cx="126" cy="${eyeY}" r="8" fill="${eyes}"/><path d="M77 ${eyeY - 3}v.1M129 ${eyeY - 3}v.1" stroke="${isPanda ? '#2a2a30' : '#fff'}" stroke-width="5" stroke-linecap="round"/>
<ellipse cx="58" cy="116" rx="9" ry="6" fill="#ff7d8c" fill-opacity=".45"/><ellipse cx="142" cy="116" rx="9" ry="6" fill="#ff7d8c" fill-opacity=".45"/>${mouth}
<path d="M56 148Q100 178 144 148L148 164Q100 194 52 164Z" fill="${middle}"/><path d="M122 168L136 196L118 200L108 174Z" fill="${dark}"/>
<g transform="translate(164 164)" stroke="${accent}" stroke-width="7" stroke-linecap="round">${threads}<circle r="8" fill="#fff" stroke="none"/></g>`,
  )
}

/** Something small made of gold, in its case. */
export function gold(name: string): string {
  // 珠 is tested before 卡, so a name with both gets the ball; one with neither gets the medal. The
  // shapes are filled from "#g", which the SVG below must define.
  const shape = /珠/.test(name)
    ? '<circle cx="200" cy="196" r="62" fill="url(#g)"/><path d="M158 176Q200 150 242 176M152 204Q200 236 248 204" fill="none" stroke="#a8741a" stroke-width="5"/>'
    : /卡/.test(name)
      ? '<rect x="142" y="118" width="116" height="160" rx="12" fill="url(#g)"/><path d="M200 156L212 184L242 187L219 207L226 236L200 220L174 236L181 207L158 187L188 184Z" fill="#fff3c4"/>'
      : '<path d="M200 104v28" stroke="#c98f22" stroke-width="9"/><path d="M200 130L258 152V206Q250 256 200 276Q150 256 142 206V152Z" fill="url(#g)"/><circle cx="200" cy="200" r="34" fill="none" stroke="#fff3c4" stroke-width="7"/>'
  return svg(
    400,
    400,
    `<title>${escaped(name)}</title><defs>${gradient('b', ['#5a1320', '#2b0a12'])}${gradient('g', ['#fff0b0', '#f0b93a', '#c98419', '#ffe08a'])}</defs>
<rect width="400" height="400" fill="url(#b)"/><ellipse cx="200" cy="300" rx="130" ry="26" fill="#000" fill-opacity=".3"/><path d="M60 306Q200 262 340 306V400H60Z" fill="#7a1c2c"/>${shape}`,
  )
}
