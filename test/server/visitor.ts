/*
 * Lets a test talk to the app within the same process, through app.request. The world travels in a
 * cookie and the person in a token, both settled once and then sent with each JSON call. Only page
 * differs: it sends forms, carries no token and gives back the raw response.
 */
import { app } from '../../server/app.ts'
import '../../server/breaks/index.ts'
import { logIn, register, userOfPhone } from '../../server/users.ts'
import { worldOf } from '../../server/world.ts'

// biome-ignore lint/suspicious/noExplicitAny: tests say what they expect of a reply
export type Reply = { status: number; message: string; data: any }

/** Somebody who talks to the server of a world as the app does; without a phone a guest. */
export function visitor(world: string, phone?: string) {
  const home = worldOf(world)
  // A phone the world doesn't know is registered on the spot.
  const user = phone ? (userOfPhone(home, phone) ?? register(home, phone)) : undefined
  const headers: Record<string, string> = {
    cookie: `world=${world}`,
    host: 'localhost',
    'content-type': 'application/json',
  }
  if (user) headers['x-token'] = `Bearer ${logIn(home, user).token}`

  const send = async (path: string, body?: unknown): Promise<Reply> => {
    // No body means GET. post and control default to {} so that they remain POST even without
    // data.
    const call = body === undefined ? {} : { method: 'POST', body: JSON.stringify(body) }
    return (await app.request(path, { headers, ...call })).json() as Promise<Reply>
  }
  // user is undefined for a guest, so it can be used only where a phone was given.
  return {
    user: user!,
    get: (path: string) => send(`/api/${path}`),
    post: (path: string, body: unknown = {}) => send(`/api/${path}`, body),
    control: (lever: string, body: unknown = {}) => send(`/control/${lever}`, body),
    // The JSON content type is left out on purpose: URLSearchParams brings the type of a form with
    // it.
    page: (path: string, form?: Record<string, string>) =>
      app.request(path, {
        headers: { cookie: headers.cookie! },
        ...(form && { method: 'POST', body: new URLSearchParams(form) }),
      }),
  }
}
export type Visitor = ReturnType<typeof visitor>
