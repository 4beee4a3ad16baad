/*
 * Lets tests use the client's endpoint objects against the server's `app` in the same process.
 * `call` turns an endpoint and its arguments into a path with a body or query. It and `post` both
 * go through `request`, which adds the cookie that picks the world and the current token. `logIn`
 * stores that token, so calls before it carry an empty one.
 */
import { app } from '../../server/app.ts'
import type { Envelope } from '../../src/api/endpoint.ts'

// biome-ignore lint/suspicious/noExplicitAny: any endpoint will do
type AnyEndpoint = ((...args: any[]) => Promise<Envelope<any>> | undefined) & { method: string; path: string }
type Reply<E extends AnyEndpoint> = Awaited<NonNullable<ReturnType<E>>>

/** A browser that lives in a world of its own and calls the server without a port: `call(getUserInfo)`. */
export function browser(world: string, legacy = false) {
  const browser = {
    token: '',

    request: (path: string, init: RequestInit = {}) =>
      app.request(`http://localhost${path}`, {
        ...init,
        headers: { cookie: `world=${world}`, 'x-token': `Bearer ${browser.token}`, ...init.headers },
      }),

    post: async (path: string, data: unknown): Promise<Envelope<unknown>> => {
      const init = { method: 'POST', body: JSON.stringify(data), headers: { 'content-type': 'application/json' } }
      return (await browser.request(path, init)).json()
    },

    async call<E extends AnyEndpoint>(endpoint: E, ...args: Parameters<E>): Promise<Reply<E>> {
      // A copy, because filling the path uses values up: `/x/:id` with `7` and `{ page: 1 }`
      // becomes `/x/7`, and the object is left as data.
      const values: unknown[] = [...args]
      const path = `${legacy ? '//api/' : '/api/'}${endpoint.path.replace(/:\w+/g, () => encodeURIComponent(String(values.shift())))}`
      const [data = {}] = values
      if (endpoint.method === 'POST') return (await browser.post(path, data)) as Reply<E>
      const query = new URLSearchParams(data as Record<string, string>)
      return (await browser.request(`${path}${path.includes('?') ? '&' : '?'}${query}`)).json()
    },

    async logIn(phone: string) {
      const { data } = await browser.post('/control/login', { phone })
      browser.token = (data as { token: string }).token
    },
  }
  return browser
}
