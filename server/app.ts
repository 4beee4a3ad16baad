/*
 * Connects the endpoints to the web server. Loading the folders' modules registers their answers;
 * `api` then turns each request into a plain call and sends the result as JSON.
 */
import { getRequestListener } from '@hono/node-server'
import type { Context } from 'hono'
import { callEndpoint } from './core/endpoints.ts'
import { site } from './core/site.ts'

/** Every file in a folder here takes part by itself. */
import.meta.glob('./*/*.ts', { eager: true })

/** Replies are JSON whatever happened; the app reads their `status`. */
async function api(context: Context) {
  const { req } = context
  const { pathname } = new URL(req.url)
  const reply = await callEndpoint({
    world: context.var.world,
    method: req.method,
    path: pathname.replace(/^\/+api\//, ''),
    query: req.query(),
    // Read only when asked for. A missing or broken body becomes an empty object.
    body: async () => (await req.json().catch(() => undefined)) ?? {},
    headers: req.raw.headers,
  })
  // Only 404 shows in the HTTP status; a refusal such as 470 travels as 200 with its status
  // inside.
  return context.json(reply, reply.status === 404 ? 404 : 200)
}

site.all('/api/*', api)
// Also answers addresses with a doubled slash.
site.all('//api/*', api)
site.notFound((context) => context.json({ status: 404, message: 'Not found', data: null }, 404))
site.onError((error, context) => {
  console.error(`[本地服务器] ${context.req.method} ${context.req.path}`, error)
  return context.json({ status: 500, message: '服务器开小差了，请稍后再试', data: null }, 500)
})

export const listen = getRequestListener(site.fetch)
export { closeSockets, upgrade } from './core/sockets.ts'
export { site as app }
