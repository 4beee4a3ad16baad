/*
 * Draws two SVG pictures as strings while the module loads, and serves them from fixed paths.
 * around spreads shapes evenly over a circle and yields the rays and sparks, the cards are laid
 * out as a fan, and opening stacks these layers with the style that times them. No chance is
 * involved and requests change nothing, so the same text goes out each time.
 */
import { site } from '../site.ts'

/**
 * The opening of a reveal, 4.6 s: a pack trembles, tears, and lets its cards go in a burst of light. An animated SVG,
 * which an <img> plays; it starts when the picture loads, so each showing needs an address of its own ("?t=…").
 */

const WIDTH = 750
const HEIGHT = 1623
/**
 * Hands draw the index and its angle in degrees, with count steps to a full turn: 36 shapes stand
 * at 0, 10, 20 and so on to 350.
 */
const around = <T>(count: number, draw: (index: number, angle: number) => T) =>
  Array.from({ length: count }, (_, index) => draw(index, (index * 360) / count))

/**
 * Triangles with their tip at the centre, by turns 80 and 140 wide at the far end. Their length of
 * 1300 reaches past the corners, which lie about 894 from the centre, so no end shows while they
 * spin.
 */
const rays = around(
  18,
  (index, angle) =>
    `<path d="M0 0L${index % 2 ? 70 : 40} -1300L-${index % 2 ? 70 : 40} -1300Z" transform="rotate(${angle})"/>`,
)

const sparks = around(36, (index, angle) => {
  // Multiplying by 137 and taking the rest by 420 scatters the distances without chance: index 0
  // flies 380, index 1 flies 517, index 4 flies 508.
  const far = 380 + ((index * 137) % 420)
  const colour = ['#ffe9a8', '#9ff3ff', '#ffb3e6'][index % 3]
  // The group carries the rotation and the circle the animation. On one element the animated CSS
  // transform would replace the attribute, and all sparks would fly straight up.
  return `<g transform="rotate(${angle + (index % 5) * 3})"><circle class="spark" r="${4 + (index % 4) * 2}" fill="${colour}" style="--far:${-far}px;animation-delay:${2.45 + (index % 6) * 0.06}s"/></g>`
})

/**
 * The middle card stands upright and highest. Each place outwards adds 17 degrees, 92 to the side
 * and 46 downwards, and starts 0.07 s later: place 2 has 34deg, 184px, -98px and a delay of 2.64
 * s.
 */
const cards = [-2, -1, 0, 1, 2].map(
  (
    place,
  ) => `<g class="card" style="--turn:${place * 17}deg;--x:${place * 92}px;--y:${-190 + Math.abs(place) * 46}px;animation-delay:${2.5 + Math.abs(place) * 0.07}s">
  <rect x="-105" y="-150" width="210" height="300" rx="14" fill="url(#card)" stroke="#fff" stroke-opacity=".7" stroke-width="3"/>
  <path d="M0 -62l18 40 44 5 -33 30 9 43 -38 -22 -38 22 9 -43 -33 -30 44 -5z" fill="#fff" fill-opacity=".85"/></g>`,
)

/**
 * The times in the style depend on one another. The pack trembles from 1.1 s for 13 × 0.09 s,
 * until 2.27 s; the strip tears at 2.3 s, the cards fly from 2.5 s, the pack sinks from 2.55 s,
 * and the flash runs from 3.5 s to the end at 4.6 s. Later elements are painted on top, so the
 * pack hides the cards at first and the flash covers everything. The inner svg moves the origin to
 * the middle, and needs its visible overflow because the shapes reach into negative coordinates.
 */
const opening = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}" preserveAspectRatio="xMidYMid slice">
<defs>
  <radialGradient id="night" cy=".5"><stop stop-color="#3b1f78"/><stop offset=".55" stop-color="#150b34"/><stop offset="1" stop-color="#05030f"/></radialGradient>
  <radialGradient id="glow"><stop stop-color="#fff"/><stop offset=".3" stop-color="#ffe9a8" stop-opacity=".9"/><stop offset="1" stop-color="#ff9bd2" stop-opacity="0"/></radialGradient>
  <linearGradient id="foil" x2="1" y2="1"><stop stop-color="#1d2b8f"/><stop offset=".28" stop-color="#7a5cff"/><stop offset=".46" stop-color="#c9f6ff"/><stop offset=".6" stop-color="#5a45e0"/><stop offset="1" stop-color="#12103f"/></linearGradient>
  <linearGradient id="card" x2="1" y2="1"><stop stop-color="#ffd977"/><stop offset=".5" stop-color="#ff7eb6"/><stop offset="1" stop-color="#6a5cff"/></linearGradient>
</defs>
<style>
  g,rect,circle,path{transform-box:view-box}
  .rays{opacity:0;animation:spin 12s linear infinite,shine 4.6s both}
  .pack{animation:arrive .9s cubic-bezier(.2,1.3,.4,1) both,tremble .09s 1.1s 13 alternate,sink .6s 2.55s ease-in forwards}
  .strip{animation:tear .55s 2.3s cubic-bezier(.3,0,.8,.4) forwards}
  .seam{opacity:0;animation:seam 1.3s 1.1s ease-in forwards}
  .card{opacity:0;animation:fly 1s cubic-bezier(.15,.9,.3,1) both}
  .spark{opacity:0;animation:burst 1.5s ease-out both}
  .flash{opacity:0;animation:flash 1.1s 3.5s ease-in forwards}
  @keyframes spin{to{transform:rotate(360deg)}}
  @keyframes shine{0%,24%{opacity:0}52%{opacity:.35}70%,100%{opacity:.8}}
  @keyframes arrive{from{transform:translateY(900px) rotate(-14deg) scale(.6)}}
  @keyframes tremble{from{transform:translate(-5px,2px) rotate(-1.4deg)}to{transform:translate(5px,-2px) rotate(1.4deg)}}
  @keyframes tear{to{transform:translate(430px,-520px) rotate(75deg);opacity:0}}
  @keyframes seam{to{opacity:1}}
  @keyframes sink{to{transform:translateY(1000px) scale(.9);opacity:0}}
  @keyframes fly{from{opacity:0;transform:translateY(40px) scale(.4)}20%{opacity:1}to{opacity:1;transform:translate(var(--x),var(--y)) rotate(var(--turn)) scale(1.12)}}
  @keyframes burst{from{opacity:1;transform:translateY(-60px)}to{opacity:0;transform:translateY(var(--far))}}
  @keyframes flash{from{opacity:0;transform:scale(.2)}to{opacity:1;transform:scale(3.4)}}
</style>
<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#night)"/>
<svg x="${WIDTH / 2}" y="${HEIGHT / 2}" overflow="visible">
  <g class="rays" fill="#cdb8ff" fill-opacity=".28">${rays.join('')}</g>
  ${sparks.join('')}
  ${cards.join('')}
  <g class="pack">
    <rect x="-170" y="-235" width="340" height="480" rx="10" fill="url(#foil)"/>
    <path d="M-170 215h340v30h-340z" fill="#fff" fill-opacity=".18"/>
    <text y="20" fill="#fff" font-family="Georgia,serif" font-size="62" font-weight="700" font-style="italic" text-anchor="middle">Lumivex</text>
    <text y="66" fill="#fff" fill-opacity=".75" font-family="sans-serif" font-size="20" letter-spacing="9" text-anchor="middle">TEAM CARD</text>
    <ellipse class="seam" cy="-232" rx="210" ry="34" fill="url(#glow)"/>
    <path class="strip" d="M-170 -285h340v52h-340z" fill="url(#foil)" stroke="#fff" stroke-opacity=".4"/>
  </g>
  <circle class="flash" r="420" fill="url(#glow)"/>
</svg></svg>`

/** The closed face of a team card. */
const teamCard = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 484 712">
<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="#2a1463"/><stop offset=".5" stop-color="#7b3ff2"/><stop offset="1" stop-color="#120833"/></linearGradient>
<linearGradient id="b" x2="1" y2="1"><stop stop-color="#fff3c4"/><stop offset=".5" stop-color="#f2b632"/><stop offset="1" stop-color="#fff0b0"/></linearGradient></defs>
<rect width="484" height="712" rx="28" fill="url(#b)"/><rect x="12" y="12" width="460" height="688" rx="20" fill="url(#a)"/>
<svg x="12" y="12" width="460" height="688"><g transform="translate(230 318)"><g fill="#fff" fill-opacity=".07">${around(12, (_, angle) => `<path d="M0 0L34 -420L-34 -420Z" transform="rotate(${angle})"/>`).join('')}</g>
<path d="M0 -150L130 -100V20C130 100 70 150 0 184C-70 150 -130 100 -130 20V-100Z" fill="#1a0c44" stroke="url(#b)" stroke-width="10"/>
<path d="M0 -78l26 58 63 7 -47 43 13 62 -55 -32 -55 32 13 -62 -47 -43 63 -7z" fill="url(#b)"/></g></svg>
<text x="242" y="610" fill="url(#b)" font-family="Georgia,serif" font-size="58" font-weight="700" letter-spacing="10" text-anchor="middle">TEAM</text></svg>`

/**
 * The first path ends in .mp4 but delivers an SVG, so the content-type below is what tells the
 * browser how to read it. The second path is also written out in cardKey of views.ts; change both
 * together.
 */
const files: Record<string, string> = {
  '/media/video/animation_open_card_video.mp4': opening,
  '/media/card/team.svg': teamCard,
}

for (const [path, drawing] of Object.entries(files)) {
  // The max-age of 86400 seconds lets a client keep a drawing for a day, so a changed one may show
  // up that much later under the same address.
  site.get(path, (context) =>
    context.body(drawing, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=86400' }),
  )
}
