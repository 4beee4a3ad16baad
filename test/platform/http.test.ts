/*
 * Checks http and upload against a stubbed fetch: where the data of a request goes, and in what
 * form replies and failures come back. A test calls network() before its request and uses the
 * function it returns afterwards to read the url and options that fetch was given.
 */
import { expect, test, vi } from 'vitest'
import { http, upload } from '@/platform/http'

/** Stands for the network: keeps the request, answers with `text`. */
function network(text = '{"status":200}', status = 200) {
  const fetch = vi.fn(async (_url: string, _init: RequestInit) => new Response(text, { status }))
  vi.stubGlobal('fetch', fetch)
  return () => fetch.mock.calls[0]!
}

// Undefined values are left out, while 0, false and '' are sent. A url that already has a query is
// continued with &, so ?type=2 becomes ?type=2&page=0&on=false.
test.each([
  ['/api/list', { page: 1, word: '球星 &卡' }, '/api/list?page=1&word=%E7%90%83%E6%98%9F+%26%E5%8D%A1'],
  ['/api/list?type=2', { page: 0, on: false }, '/api/list?type=2&page=0&on=false'],
  ['/api/list', { page: undefined, pid: '' }, '/api/list?pid='],
  ['/api/list?type=2', { page: undefined }, '/api/list?type=2'],
  ['/api/list', undefined, '/api/list'],
])('the data of a GET follows the query in %s', async (url, data, sent) => {
  const request = network()
  await http({ method: 'GET', url, data })
  expect(request()[0]).toBe(sent)
  expect(request()[1].body).toBeUndefined()
})

test('a POST carries JSON, and any reply resolves, whatever its status and form', async () => {
  const request = network('<h1>Bad gateway</h1>', 502)
  const reply = await http({ method: 'POST', url: '/api/pay', data: { id: 7 }, headers: { 'X-Token': 't' } })
  expect(request()[1]).toMatchObject({
    body: '{"id":7}',
    headers: { 'content-type': 'application/json', 'X-Token': 't' },
  })
  // A body that isn't JSON is handed on as text, and a 502 doesn't reject.
  expect(reply).toEqual({ status: 502, body: '<h1>Bad gateway</h1>' })
})

test('a request without a reply tells a lost network from a slow server', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await expect(http({ method: 'GET', url: '/' })).rejects.toEqual({ errMsg: 'request:fail' })

  // Never answers by itself and fails just when the signal aborts, so the timeout of 5 ms must do
  // the aborting.
  const silent = (_url: string, { signal }: RequestInit) =>
    new Promise((_, fail) => signal!.addEventListener('abort', () => fail(signal!.reason)))
  vi.stubGlobal('fetch', silent)
  await expect(http({ method: 'GET', url: '/', timeout: 5 })).rejects.toEqual({ errMsg: 'request:fail timeout' })
})

test('an upload leaves the content type to the browser', async () => {
  const request = network()
  const file = new File(['x'], 'face.png', { type: 'image/png' })
  const headers = { 'Content-Type': 'application/json', 'X-Token': 't' }
  await upload({ url: '/api/upload/image', file, name: 'file', headers, data: { kind: 1 } })
  const { headers: sent, body } = request()[1]
  // The browser has to write this header itself, because it adds the boundary between the parts of
  // the form.
  expect(sent).toEqual({ 'X-Token': 't' })
  expect((body as FormData).get('kind')).toBe('1')
  expect((body as FormData).get('file')).toMatchObject({ name: 'face.png' })
})
