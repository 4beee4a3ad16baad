import { readFile } from 'node:fs/promises'
import type { ArenaType } from '../../src/api/club.ts'
import { passTime, secondsTo } from '../core/clock.ts'
import { Refusal } from '../core/endpoints.ts'
import { balance } from '../core/money.ts'
import { site } from '../core/site.ts'
import { type User, userOfToken } from '../core/users.ts'
import { type World, worldOf } from '../core/world.ts'
import { playersOf } from './index.ts'
import { enterRoom, entryOf, lastOf, nextRound, roundOf, STAKES } from './rounds.ts'

/** The game host: two small games that speak with the app as the real ones do. */
const GAMES = { BasketballDevelop: 'training', BasketballManager: 'manager' }

for (const [folder, name] of Object.entries(GAMES)) {
  site.get(`/outside/games/${folder}/web-mobile/index.html`, async (context) => {
    const page = await readFile(new URL(`./games/${name}.html`, import.meta.url), 'utf8')
    return context.html(page.replace('data-world="main"', `data-world="${context.var.world.name}"`))
  })
}

function state(world: World, user: User, arena: ArenaType) {
  const last = lastOf(world, user, arena)
  return {
    name: user.nickname,
    players: playersOf(world, user.uid),
    stars: balance(user, 'stars'),
    round: roundOf(world),
    left: secondsTo(world, nextRound(world)),
    room: entryOf(world, user, arena)?.room ?? 0,
    last: last && { ...last, ...STAKES[arena] },
  }
}

/**
 * What the games ask. They run in a frame apart from the app's site, where no cookie goes along: so the address names the
 * world, and the token in the text the player.
 */
site.post('/outside/games/:world', async (context) => {
  const world = worldOf(context.req.param('world'))
  passTime(world)
  const { token = '', arena = 'player', room } = JSON.parse(await context.req.text())
  const user = userOfToken(world, token)
  context.header('access-control-allow-origin', '*')
  if (!user) return context.json({ problem: '请先登录' })
  try {
    if (room) enterRoom(world, user, arena, room)
    return context.json(state(world, user, arena))
  } catch (refusal) {
    if (!(refusal instanceof Refusal)) throw refusal
    return context.json({ ...state(world, user, arena), problem: String(refusal) })
  }
})
