/**
 * How the server answers the app's calls. A handler is declared for the very function that the app calls, so both sides
 * share method, path and types, and neither can drift:
 *
 *     import { userEdit } from '../../src/api/account.ts'
 *     import { getSubMenuList } from '../../src/api/app.ts'
 *     import { answer, refuse } from './endpoints.ts'
 *
 *     answer(getSubMenuList, { guest: true }, ({ world }, id) => ({ menu: menus(world)[id] ?? [] }))
 *
 *     answer(userEdit, ({ user }, { nickname }) => {
 *       if (!nickname) throw refuse(400, '请填写昵称')
 *       user.nickname = nickname // `user` is the record itself: a change stays
 *     })
 *
 * - The arguments are the app's own: the path's `:names` in their order, then the data record.
 * - What is returned becomes the reply's `data` (status 200); `said('已领取', data)` gives it a message too. `throw
 *   refuse(status, message, data?)` gives any other status.
 * - Without `{ guest: true }` only logged-in users get here, all others hear 410000. With it, `user` may be missing.
 * - A GET's texts that look like numbers arrive as numbers, so compare identifiers with `==`-like care: `String(id)`.
 * - Several areas may answer one call: who finds that it's about another area's thing says `throw notMine('商品已下架')`
 *   before it has changed anything. The text is told when nobody knows the thing.
 * - Time is `world.now()`, chance is `world.random()`, state lies in slices (see world.ts).
 * - `lists.ts` cuts a page out of a list, and names drawn pictures.
 * - Some of the app's functions only wrap an endpoint (`getMenuList` calls `menus`): answer the endpoint itself.
 * - Every file in a folder of `server/` is found by itself. An endpoint that nobody answers says so in the log, once.
 */
import type { Envelope } from '../../src/api/endpoint.ts'
import { type User, userOfToken } from './users.ts'
import type { World } from './world.ts'

// biome-ignore lint/suspicious/noExplicitAny: any endpoint will do; its own signature types the handler
type AnyEndpoint = ((...args: any[]) => Promise<Envelope<any>> | undefined) & { method: string; path: string }
type Data<E extends AnyEndpoint> = Awaited<NonNullable<ReturnType<E>>>['data']
/** Records may lack fields that only some replies carry. */
type Loose<T> = T extends (infer Row)[] ? Loose<Row>[] : T extends object ? { [K in keyof T]?: Loose<T[K]> } : T
type Answer<E extends AnyEndpoint> = Loose<Data<E>> | Said<Loose<Data<E>>>
/** In an address "12" and 12 are the same. */
type Heard<T> = T extends `${infer N extends number}`
  ? N
  : string extends T
    ? string | number
    : T extends object
      ? { [K in keyof T]: Heard<T[K]> }
      : T
type HeardAll<A extends unknown[], M> = { [K in keyof A]: M extends 'GET' ? Heard<A[K]> : A[K] }
type Handler<E extends AnyEndpoint, C> = (
  context: C,
  ...args: HeardAll<Required<Parameters<E>>, E['method']>
) => Answer<E> | Promise<Answer<E>>

export interface Call {
  world: World
  user: User
  token: string
  headers: Headers
}
export type GuestCall = Omit<Call, 'user'> & { user?: User }

interface Route {
  method: string
  path: string
  guest: boolean
  // biome-ignore lint/suspicious/noExplicitAny: the types were checked where the handler was declared
  run: (context: any, ...args: any[]) => unknown
}
const routes: Route[] = []
export const answered = (): readonly Route[] => routes

export function answer<E extends AnyEndpoint>(endpoint: E, handler: Handler<E, Call>): void
export function answer<E extends AnyEndpoint>(
  endpoint: E,
  options: { guest: true },
  handler: Handler<E, GuestCall>,
): void
export function answer(endpoint: AnyEndpoint, ...rest: unknown[]) {
  const run = rest.pop() as Route['run']
  routes.push({ method: endpoint.method, path: endpoint.path, guest: rest.length > 0, run })
}

export class Refusal {
  constructor(
    readonly envelope: Envelope,
    readonly isOthers = false,
  ) {}
  toString = () => this.envelope.message
}
export const refuse = (status: number, message: string, data: unknown = null) => new Refusal({ status, message, data })
export const notMine = (message: string) => new Refusal({ status: 400, message, data: null }, true)

class Said<T> {
  constructor(
    readonly message: string,
    readonly data: T,
  ) {}
}
export const said = <T = undefined>(message: string, data?: T) => new Said(message, data as T)

const success = (data: unknown, message = 'success'): Envelope => ({ status: 200, message, data: data ?? null })

/** Finds the handlers whose path says most: "user/cart/list" goes before "user/cart/:id", whoever came first. */
function find(method: string, path: string, query: Record<string, string>) {
  const parts = path.split('/')
  const found = routes.flatMap((route) => {
    const match = route.method === method && compare(route.path, parts, query)
    return match ? [{ route, ...match }] : []
  })
  const best = found
    .map(({ rank }) => rank)
    .sort()
    .at(-1)
  return found.filter(({ rank }) => rank === best)
}

function compare(pattern: string, parts: string[], query: Record<string, string>) {
  const [place = '', fixed = ''] = pattern.split('?')
  const names = place.split('/')
  if (names.length !== parts.length) return undefined
  const args: string[] = []
  let rank = ''
  for (const [at, name] of names.entries()) {
    const part = parts[at]!
    if (name.startsWith(':')) args.push(part)
    else if (name !== part) return undefined
    rank += name.startsWith(':') ? '0' : '1'
  }
  const rest = { ...query }
  for (const [key, value] of new URLSearchParams(fixed)) {
    const given = rest[key]
    delete rest[key]
    if (value.startsWith(':')) args.push(given ?? '')
    else if (given !== value) return undefined
    rank += '1'
  }
  return { args, rest, rank }
}

/** "12" becomes 12, "0012" and "1e3" stay texts. */
export const entered = (text: string): string | number =>
  /^(0|-?[1-9]\d{0,14}|-?\d+\.\d*[1-9])$/.test(text) && String(Number(text)) === text ? Number(text) : text

const unanswered = new Set<string>()

export interface ApiRequest {
  world: World
  method: string
  /** Behind "/api/", without the query. */
  path: string
  query: Record<string, string>
  body: () => Promise<unknown>
  headers: Headers
}

export async function callEndpoint({ world, method, path, query, body, headers }: ApiRequest): Promise<Envelope> {
  const found = find(method, path, query)
  if (!found.length) {
    const name = `${method} ${path}`
    if (!unanswered.has(name)) console.warn(`[本地服务器] 还没有这个接口：${name}`)
    unanswered.add(name)
    return { status: 404, message: `本地服务器还没有这个接口：${path}`, data: null }
  }
  const token = headers.get('x-token')?.replace(/^Bearer /, '') ?? ''
  const user = userOfToken(world, token)
  const data = method === 'GET' ? {} : await body()
  let last: Envelope | undefined
  for (const { route, args, rest } of found) {
    if (!user && !route.guest) return { status: 410000, message: '请登录', data: null }
    const values = Object.entries(rest).map(([key, value]) => [key, entered(value)])
    const sent = method === 'GET' ? Object.fromEntries(values) : data
    try {
      const reply = await route.run({ world, user, token, headers }, ...args.map(entered), sent)
      return reply instanceof Said ? success(reply.data, reply.message) : success(reply)
    } catch (error) {
      if (!(error instanceof Refusal)) {
        console.error(`[本地服务器] ${method} ${path}`, error)
        return { status: 500, message: '服务器开小差了，请稍后再试', data: null }
      }
      last = error.envelope
      if (!error.isOthers) break
    }
  }
  return last!
}
