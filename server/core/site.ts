import { Hono } from 'hono'
import { getCookie } from 'hono/cookie'
import { passTime } from './clock.ts'
import { asTexts } from './texts.ts'
import { slice, type World, worldOf } from './world.ts'

/**
 * What the server shows besides the app's calls: pages, pictures, files. Modules add routes to it, each below one of
 * the prefixes in plugin.ts; `context.var.world` is the browser's world.
 */
export const site = new Hono<{
  Variables: { world: World }
  Bindings: { incoming?: import('node:http').IncomingMessage }
}>()

export const worldOfCookie = (cookie = '') => {
  const name = /(?:^|;\s*)world=([\w-]{1,64})(?:;|$)/.exec(cookie)?.[1]
  return worldOf(name)
}

/** Forced by `/control/force`, by path without "api/". */
export interface Force {
  status?: number
  message?: string
  data?: unknown
  delay?: number
  times?: number
}
export const forces = slice('forces', (): Record<string, Force> => ({}))
export const shortPath = (path: string) => path.replace(/^\/*(api\/)?/, '').replace(/\?.*/, '')

/** What shows or changes the world; pictures and files don't wait for it. */
const MOVES = /^\/+(api|control|pay)\//
const isLever = (path: string) => path.startsWith('/control/')

/** The edge where calls come in and replies leave. */
site.use(async (context, next) => {
  const world = worldOfCookie(`world=${getCookie(context, 'world') ?? ''}`)
  context.set('world', world)
  if (MOVES.test(context.req.path)) passTime(world)
  await next()
  const isJson = context.res.headers.get('content-type')?.includes('json')
  if (!world.writesTexts || !isJson || isLever(context.req.path)) return
  const { data, ...envelope } = await context.res.json()
  context.res = Response.json({ ...envelope, data: asTexts(data) }, { status: context.res.status })
})

site.use(async (context, next) => {
  const { world } = context.var
  const path = shortPath(context.req.path)
  const force = isLever(context.req.path) ? undefined : forces(world)[path]
  if (!force) return next()
  if (force.times !== undefined && --force.times <= 0) delete forces(world)[path]
  if (force.delay) await new Promise((done) => setTimeout(done, force.delay))
  if (force.status === undefined) return next()
  return context.json({ status: force.status, message: force.message ?? '', data: force.data ?? null })
})
