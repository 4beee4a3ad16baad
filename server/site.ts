import { Hono } from 'hono'
import { getCookie } from 'hono/cookie'
import { slice, type World, worldOf } from './world.ts'

/**
 * What the server shows besides the app's calls: pages, pictures, files. Modules add routes to it, each below one of
 * these prefixes; `context.var.world` is the browser's world.
 */
export const site = new Hono<{
  Variables: { world: World }
  Bindings: { incoming?: import('node:http').IncomingMessage }
}>()

const PREFIXES = ['/api/', '//api/', '/pa/log/', '/control/', '/pay/', '/img/', '/uploads/', '/media/']
export const isServers = (url = '') => PREFIXES.some((prefix) => url.startsWith(prefix)) || /^\/update(\?|$)/.test(url)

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

site.use(async (context, next) => {
  const world = worldOfCookie(`world=${getCookie(context, 'world') ?? ''}`)
  context.set('world', world)
  const path = shortPath(context.req.path)
  const force = context.req.path.startsWith('/control/') ? undefined : forces(world)[path]
  if (!force) return next()
  if (force.times !== undefined && --force.times <= 0) delete forces(world)[path]
  if (force.delay) await new Promise((done) => setTimeout(done, force.delay))
  if (force.status === undefined) return next()
  return context.json({ status: force.status, message: force.message ?? '', data: force.data ?? null })
})
