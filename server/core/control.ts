/**
 * The levers that a person or a test needs and that no screen has. Each acts on the caller's world alone (cookie
 * `world`) and answers only to this machine:
 *
 *     POST /control/reset  { texts? }                                  the world begins anew; `texts`: see texts.ts
 *     GET  /control/state  ?place=users.1001                           what it remembers
 *     POST /control/set    { place: 'config.hide_mer_status', value }  changes it
 *     POST /control/force  { path: 'user', status?, message?, data?, delay?, times? }   delay in milliseconds
 *     POST /control/clock  { ahead }                                   puts the clock forward, in seconds
 *     POST /control/login  { phone }                                   a login without its screen
 *
 * Other modules add their own with `control('name', ({ world }, body) => reply)`.
 */
import type { Context } from 'hono'
import { passTime } from './clock.ts'
import { forces, shortPath, site } from './site.ts'
import { resetWorld, type World, wholeState } from './world.ts'

type Body = Record<string, unknown>
type Lever = (context: { world: World }, body: Body) => unknown
const levers = new Map<string, Lever>()
export const control = (name: string, lever: Lever) => void levers.set(name, lever)

const LOOPBACK = /^(::1|127\.\d+\.\d+\.\d+|::ffff:127\.\d+\.\d+\.\d+)$/

/** A page of another site, open in the same browser, is on this machine too. */
function isTrusted({ req, env }: Context): boolean {
  const from = env?.incoming?.socket.remoteAddress
  const site = req.header('sec-fetch-site')
  return (!from || LOOPBACK.test(from)) && (!site || site === 'same-origin' || site === 'none')
}

site.all('/control/:name', async (context) => {
  if (!isTrusted(context)) return context.json({ status: 403, message: 'Only from this machine', data: null }, 403)
  const name = context.req.param('name')
  const lever = context.req.method === 'POST' || name === 'state' ? levers.get(name) : undefined
  if (!lever) return context.json({ status: 404, message: `Known: ${[...levers.keys()].join(', ')}`, data: null }, 404)
  const body = context.req.method === 'GET' ? context.req.query() : await context.req.json().catch(() => ({}))
  try {
    const data = await lever({ world: context.var.world }, body)
    return context.json({ status: 200, message: 'success', data: data ?? null })
  } catch (error) {
    return context.json({ status: 400, message: String(error), data: null }, 400)
  }
})

function walk(world: World, place: string): { holder: Body; key: string } {
  const keys = place.split('.')
  const key = keys.pop()!
  let holder = wholeState(world) as Body
  for (const name of keys) {
    if (!Object.hasOwn(holder, name)) throw new Error(`Nothing at ${place}`)
    holder = holder[name] as Body
    if (typeof holder !== 'object' || holder === null) throw new Error(`Nothing at ${place}`)
  }
  return { holder, key }
}

control('reset', ({ world }, { texts }) => void resetWorld(world.name, Boolean(texts)))

control('state', ({ world }, { place }) => {
  if (!place) return wholeState(world)
  const { holder, key } = walk(world, String(place))
  return Object.hasOwn(holder, key) ? holder[key] : undefined
})

control('set', ({ world }, { place, value }) => {
  const { holder, key } = walk(world, String(place))
  if (key === '__proto__') throw new Error('No such place')
  holder[key] = value
})

control('force', ({ world }, { path, ...force }) => {
  forces(world)[shortPath(String(path))] = force
})

control('clock', ({ world }, { ahead }) => {
  if (!Number.isFinite(ahead)) throw new Error('`ahead` is a number of seconds')
  world.ahead = Number(ahead)
  passTime(world)
  return { now: world.now() }
})
