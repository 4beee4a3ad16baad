import { readFile } from 'node:fs/promises'
import type { ArenaType } from '../../src/api/club.ts'
import { passTime, secondsTo } from '../core/clock.ts'
import { Refusal } from '../core/endpoints.ts'
import { balance } from '../core/money.ts'
import { site } from '../core/site.ts'
import { type User, userOfToken } from '../core/users.ts'
import { type World, worldOf } from '../core/world.ts'
import { enterRoom, entryOf, lastOf, nextRound, openArenas, roundOf, STAKES } from './rounds.ts'

/** The game host: two small games that speak with the app as the real ones do. */
const PLACE = '/outside/games'
const GAMES = { BasketballDevelop: 'training', BasketballManager: 'manager' }
const file = (name: string) => readFile(new URL(`./games/${name}`, import.meta.url), 'utf8')

/** Their frame belongs to no site. */
site.use(`${PLACE}/*`, async (context, next) => {
  await next()
  context.header('access-control-allow-origin', '*')
})

for (const [folder, name] of Object.entries(GAMES)) {
  site.get(`${PLACE}/${folder}/web-mobile/index.html`, async (context) => {
    const page = await file(`${name}.html`)
    return context.html(page.replace('data-world="main"', `data-world="${context.var.world.name}"`))
  })
}
site.get(`${PLACE}/bridge.js`, async (context) =>
  context.body(await file('bridge.js'), 200, { 'content-type': 'text/javascript; charset=utf-8' }),
)

function state(world: World, user: User, arena: ArenaType) {
  const last = lastOf(world, user, arena)
  const { put, win, unit } = STAKES[arena]
  return {
    name: user.nickname,
    players: balance(user, 'players') / 100,
    stars: balance(user, 'stars'),
    round: roundOf(world),
    left: secondsTo(world, nextRound(world)),
    arenas: openArenas(world),
    room: entryOf(world, user, arena)?.room ?? 0,
    put: put / unit,
    win: win / unit,
    last,
  }
}

/**
 * What the games ask. They run in a frame apart from the app's site, where no cookie goes along: so the address names the
 * world, and the token in the text the player.
 */
site.post(`${PLACE}/:world`, async (context) => {
  const world = worldOf(context.req.param('world'))
  passTime(world)
  const { token = '', room, ...asked } = JSON.parse(await context.req.text())
  const arena = asked.arena === 'star' ? 'star' : 'player'
  const user = userOfToken(world, token)
  if (!user) return context.json({ problem: '请先登录' })
  try {
    if (room) enterRoom(world, user, arena, room)
    return context.json(state(world, user, arena))
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
    return context.json({ ...state(world, user, arena), problem: String(refusal) })
  }
})
