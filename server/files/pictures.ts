import { site } from '../core/site.ts'
import { card } from '../drawing/card.ts'
import { code } from '../drawing/code.ts'
import { icon } from '../drawing/icons.ts'
import { licence } from '../drawing/licence.ts'
import { gold, pet } from '../drawing/mascots.ts'
import { reel } from '../drawing/reel.ts'
import { avatar, banner, blank, box, front, head, placeholder, shop } from '../drawing/scenes.ts'

/**
 * Draws the pictures that nobody shipped, from their names: `/img/card/<player team finish>.svg`, `/img/box/<title>.svg`
 * and so on. Names that end in ".png" get a drawing too; sizes asked for in the query don't matter to it.
 * `/img/slow/…` takes its time, to see what a list looks like meanwhile.
 */
const KINDS: Record<string, (name: string) => string> = {
  card,
  blank,
  box,
  banner,
  head,
  avatar,
  shop,
  front,
  icon,
  licence,
  reel,
  code,
  pet,
  gold,
}

const SLOW = 3000

site.get('/img/*', async (context) => {
  const path = new URL(context.req.url).pathname.slice('/img/'.length)
  const [kind = '', ...rest] = path.split('/').map(decoded)
  const name = rest
    .join(' ')
    .replace(/\.(svg|png|jpe?g|webp|gif)$/i, '')
    .slice(0, 80)
  if (kind === 'slow') await new Promise((done) => setTimeout(done, SLOW))
  const draw = Object.hasOwn(KINDS, kind) && name ? KINDS[kind]! : placeholder
  return context.body(draw(name || kind), 200, {
    'content-type': 'image/svg+xml; charset=utf-8',
    'cache-control': 'public, max-age=604800',
    'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
    'x-content-type-options': 'nosniff',
  })
})

function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
