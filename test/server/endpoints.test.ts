// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { answered } from '../../server/core/endpoints.ts'
import { browser } from './browser.ts'

// Checks rules that hold across the server's endpoints: which handler a path reaches, how unknown,
// empty and cross-site requests are turned down, and how an uploaded picture is recognised. Each
// test uses a world name of its own.
test('no handler stands in the way of another', async () => {
  const person = browser('routes')
  await person.logIn('13800000000')
  const missed: string[] = []
  const paths = new Set<string>()
  for (const route of answered()) {
    const name = `${route.method} ${route.path}`
    if (paths.has(name)) continue // areas that share a call
    paths.add(name)
    // Replaced by a stub, so no handler does its work and only the routing is tried.
    const run = vi.spyOn(route, 'run').mockReturnValue(undefined)
    const { method, path } = route
    const endpoint = Object.assign(async (..._: number[]) => ({}) as never, { method, path })
    // Each `:name` in the path is filled with 7, so a path with two of them gets two arguments.
    await person.call(endpoint, ...(path.match(/:\w+/g) ?? []).map(() => 7))
    // A count of 0 means that a handler registered for another path has caught the request.
    if (run.mock.calls.length !== 1) missed.push(`${method} ${path}`)
    run.mockRestore()
  }
  expect(missed).toEqual([])
})

test('what nobody answers is said with 404, below every prefix of the server', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const person = browser('nowhere')
  // The doubled slash and the bare `/pay/` must end in a 404, too.
  for (const path of ['/api/no/such', '//api/no/such', '/control/nothing', '/uploads/none.png', '/pay/', '/media/x']) {
    expect((await person.request(path)).status, path).toBe(404)
  }
})

test('a request without a record is refused like an empty one', async () => {
  const person = browser('nothing')
  await person.logIn('13800000000')
  for (const body of [null, {}]) expect(await person.post('/api/order/create', body)).toMatchObject({ status: 400 })
})

test('control calls answer neither other machines nor other sites', async () => {
  const person = browser('levers')
  expect((await person.request('/control/state')).status).toBe(200)
  expect((await person.request('/control/state', { headers: { 'sec-fetch-site': 'cross-site' } })).status).toBe(403)
})

test('an upload is a picture by its bytes, not by its name', async () => {
  const person = browser('uploads')
  await person.logIn('13800000000')
  const send = async (bytes: BlobPart) => {
    const body = new FormData()
    // Both uploads carry the same name and type, so only their bytes can explain the different
    // answers.
    body.append('file', new File([bytes], 'me.png', { type: 'image/png' }))
    return (await person.request('/api/upload/image', { method: 'POST', body })).json()
  }
  expect(await send('<svg onload="alert(1)"/>')).toMatchObject({ status: 400 })
  const { data } = await send(new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0]))
  expect((await person.request(data.path)).headers.get('content-type')).toBe('image/png')
})
