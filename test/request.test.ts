/*
 * Runs the transport against a stubbed `fetch` and checks how each answer ends: as a resolved
 * value, a rejection or a call to a handler. `beforeEach` starts the transport with closures over
 * `token`, and the stub reads `reply`, so a test steers both sides by setting these two variables.
 * `settled` and `calls` turn outcomes and handler calls into plain data that the tables can
 * compare.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { answerTo, request, startTransport } from '@/api/request'

const called = {
  onExpired: vi.fn(),
  onClosed: vi.fn(),
  onRealName: vi.fn(),
  onUserRecord: vi.fn(),
}
const log = vi.fn()
let token = ''
let reply: unknown
/**
 * Builds a new `Response` per call, because a body can be read only once. A `reply` of null is
 * sent as the text `null`, not as zero bytes.
 */
const fetched = vi.fn(async (..._: [url: string, init: RequestInit]) => new Response(JSON.stringify(reply)))

beforeEach(() => {
  // Forgets the recorded calls only; `fetched` keeps its implementation.
  vi.clearAllMocks()
  vi.stubGlobal('fetch', fetched)
  vi.spyOn(console, 'warn').mockReturnValue()
  token = 'Bearer first'
  startTransport({
    address: 'https://api.example',
    legacyAddress: 'https://old.example',
    // A function, so a token that changes in the middle of a test reaches the next request.
    headers: (): Record<string, string> => (token ? { 'X-Token': token } : {}),
    log,
    logReplies: false,
    hasLogin: () => token !== '',
    ...called,
  })
})

/**
 * Gives rows such as `['onRealName', 'words']`. They follow the order of the keys in `called`, not
 * the time of the calls.
 */
const calls = () => Object.entries(called).flatMap(([name, { mock }]) => mock.calls.map((args) => [name, ...args]))
/**
 * Handles both outcomes at once, so a test can hold the promise for a while without an unhandled
 * rejection.
 */
const settled = (pending: Promise<unknown>) =>
  pending.then(
    (value) => ({ resolved: value }),
    (reason) => ({ rejected: reason }),
  )

const envelope = (status: number, message = 'words') => ({ status, message, data: null })
const [ok, expired, closed, realName] = [envelope(200), envelope(410000), envelope(501), envelope(450)]

test.each([
  ['a success', {}, ok, { resolved: ok }, []],
  [
    'fields that are null are missing',
    {},
    { ...ok, data: { name: null, list: [{ image: null, price: 0 }] } },
    { resolved: { ...ok, data: { list: [{ price: 0 }] } } },
    [],
  ],
  ['no list', { isList: true }, ok, { resolved: { ...ok, data: [] } }, []],
  ['no list in a record', {}, { ...ok, data: { list: null } }, { resolved: { ...ok, data: { list: [] } } }, []],
  ['an ended login', {}, expired, { rejected: expired }, [['onExpired']]],
  ['an invalid login', {}, envelope(40000), { rejected: envelope(40000) }, [['onExpired']]],
  ['an ended login that the caller reads itself', { noVerify: true }, expired, { resolved: expired }, []],
  ['a closed site', {}, closed, { rejected: closed }, [['onClosed']]],
  ['a missing check of the name', {}, realName, { rejected: realName }, [['onRealName', 'words']]],
  ['the same from the legacy server', { legacy: true }, realName, { rejected: 'words' }, []],
  ['any other failure', {}, envelope(400, 'sold out'), { rejected: 'sold out' }, []],
  ['a failure without words', {}, envelope(400, ''), { rejected: '网络异常' }, []],
  ['no envelope at all', { isList: true }, 'Bad gateway', { rejected: '网络异常' }, []],
  ['an empty body', {}, null, { rejected: '网络异常' }, []],
])('%s', async (_, options, answer, outcome, handlers) => {
  reply = answer
  // `toEqual` ignores keys that are undefined but not those that are null: the plain success must
  // keep its `data: null`, while nulls inside `data` have to go.
  expect(await settled(request('POST', 'cart', {}, options))).toEqual(outcome)
  expect(calls()).toEqual(handlers)
})

test('the user record is told about whatever its status, and no other path is taken for it', async () => {
  reply = { status: 400, message: 'words', data: { uid: 57 } }
  await settled(request('GET', 'user'))
  // Gets the same reply with the same `uid`; the single row below shows that a path merely
  // beginning with `user` does not count.
  await settled(request('POST', 'user/bind_cid'))
  expect(calls()).toEqual([['onUserRecord', 57]])
})

test('a late answer to an earlier login leaves the new one alone', async () => {
  reply = expired
  const late = settled(request('GET', 'cart'))
  // The login changes after the request has started and before its answer is handled. The caller
  // still gets the rejection, but the new login must not be ended by it.
  token = 'Bearer second'
  expect(await late).toEqual({ rejected: expired })
  expect(called.onExpired).not.toHaveBeenCalled()
})

test('the legacy server hears nothing from guests, except where they may call', async () => {
  token = ''
  reply = ok
  expect(await settled(request('POST', 'check', {}, { legacy: true }))).toEqual({ rejected: { msg: '未登录' } })
  expect(called.onExpired).toHaveBeenCalledTimes(1)
  // The refusal happens before the network is touched, though `onExpired` is told.
  expect(fetched).not.toHaveBeenCalled()

  await request('POST', 'check', {}, { legacy: true, noAuth: true })
  expect(fetched.mock.calls[0]![0]).toBe('https://old.example//api/check')
})

const lost = new TypeError('Failed to fetch')
/**
 * Gives no answer of its own and fails only when the signal aborts, so the transport's time limit
 * has to end it.
 */
const late = (_: string, { signal }: RequestInit) =>
  new Promise<never>((_, fail) => signal!.addEventListener('abort', () => fail(new Error('late'))))
const busy = () => new Response('', { status: 502 })

test.each([
  ['a question that got lost is asked again', 'GET', [lost, busy()], { resolved: ok }, 3],
  ['but not for ever', 'GET', [lost, lost, lost, lost], { rejected: { errMsg: 'request:fail' } }, 4],
  ['nor after a timeout', 'GET', [late], { rejected: { errMsg: 'request:fail timeout' } }, 1],
  ['a change is never sent again', 'POST', [lost], { rejected: { errMsg: 'request:fail' } }, 1],
] as const)('%s', async (_, method, failures, outcome, times) => {
  // Has to precede the request, or its timers would be real ones and the test would wait for them.
  vi.useFakeTimers()
  reply = ok
  // Each failure serves one call, in order; after them `fetched` answers `ok` again. Two failures
  // therefore make 3 calls, and with four failures a fifth call would have succeeded, so the
  // rejection proves the limit.
  for (const failure of failures)
    fetched.mockImplementationOnce(
      failure === late ? late : async () => (failure instanceof Response ? failure : Promise.reject(failure)),
    )
  const asked = settled(request(method, 'cart'))
  await vi.runAllTimersAsync()
  expect(await asked).toEqual(outcome)
  expect(fetched).toHaveBeenCalledTimes(times)
  vi.useRealTimers()
})

test.each([
  ['a refusal', envelope(400), envelope(400)],
  ['a refusal in texts', { status: '400', message: 'words' }, envelope(400)],
  ['a closed site', closed, closed],
  ['an ended login', expired, expired],
  ['a server in trouble that has words for it', envelope(500), undefined],
  ["a gateway's page", 'Bad gateway', undefined],
  ['an empty body', null, undefined],
])('what became of a deed: %s', async (_, body, answer) => {
  reply = body
  expect(await answerTo('POST', 'cart')).toEqual(answer)
  expect(calls()).toEqual([])
  // An undefined answer means that the outcome is unknown, and exactly then the log must say so. A
  // status of `'400'` counts as an answer and comes back as the number 400.
  expect(log.mock.calls.some(([label]) => label === '没有答复：cart')).toBe(!answer)
})
