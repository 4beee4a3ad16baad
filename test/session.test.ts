/*
 * Plays logins through the real session, login and store modules, with a faked host, faked page
 * changes and faked time. `start` loads a run of the app and hands out its functions; what a run
 * keeps in memory ends with `vi.resetModules`, what it puts into storage does not. Two runs in one
 * test therefore act as two windows over the same storage. The checks read the calls of `relaunch`
 * and of the carrier's view, the values of the store, and the cache.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { cache } from '@/platform/cache'
import { setStorage } from '@/platform/storage'
import { pause } from '@/utils/time'

const LOGIN = 'pages/users/login/index'
const relaunch = vi.fn(async (_: string) => true)
// The factory needs `relaunch` as soon as the module is first loaded. A static import that reaches
// this module would run before that constant exists, so the session modules are imported inside
// functions.
vi.mock('@/platform/pages', async (original) => ({ ...(await original<object>()), relaunch }))

/** A run of the app on a phone whose carrier takes `wait` ms to get ready, with its view left open. */
async function start(wait?: number) {
  const login = {
    providers: () => ['carrier'],
    prepareCarrier: () => new Promise((done) => setTimeout(done, wait, true)),
    carrierUser: vi.fn(() => new Promise(() => {})),
  }
  // Without `wait` the phone has no plug-ins at all, and a login can go no other way than through
  // the page.
  const plugins = wait === undefined ? {} : { BasicFunctionModule: { hasUniOnceLogin: 1 }, login }
  vi.stubGlobal('lumivexHost', { plugins })
  // Imported after the stub, so that a module which looks at the host while it loads finds these
  // plug-ins.
  const { toLogin, checkLogin, forAsker } = await import('@/services/session')
  const { keepLogin } = await import('@/services/login')
  const { commit, uid } = await import('@/store/app')
  const { prepareOneKeyLogin } = await import('@/services/oneKeyLogin')
  const enter = (user: number) =>
    keepLogin({ token: `of ${user}`, exp: 60, user: { uid: user } } as Parameters<typeof keepLogin>[0])
  return { toLogin, checkLogin, forAsker, enter, commit, uid, prepareOneKeyLogin, view: login.carrierUser }
}

// On a busy machine the first import takes longer than a test may.
beforeAll(() => import('@/services/session'), 60_000)
// Storage is not emptied here: a login outlasts its test, which is why the guest's test clears UID
// itself. The returned function is the clean-up after each test.
beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
  relaunch.mockClear()
  return () => vi.useRealTimers()
})

test('several calls for a login open one login page', async () => {
  // This promise never settles, so the first call is still at work when the other four come.
  relaunch.mockReturnValueOnce(new Promise(() => {})) // the pages that are open take a moment to close
  const { toLogin } = await start()
  for (let call = 0; call < 5; call += 1) toLogin()
  expect(relaunch.mock.calls).toEqual([[LOGIN]])
})

test("the carrier's view opens by itself once, over the login page", async () => {
  const { toLogin, prepareOneKeyLogin, view } = await start(100)
  const ready = prepareOneKeyLogin()
  // 200 ms are more than the carrier's 100, so it is ready before the login is called for.
  await vi.advanceTimersByTimeAsync(200)
  await ready
  toLogin()
  // The view comes at once and the page is still missing; the page follows within the next 600 ms,
  // beneath the view.
  expect([view.mock.calls.length, relaunch.mock.calls.length]).toEqual([1, 0])
  await vi.advanceTimersByTimeAsync(600)
  expect(relaunch.mock.calls).toEqual([[LOGIN]])
  toLogin()
  await vi.advanceTimersByTimeAsync(600)
  // The second call brings the page again (2) but not the view (still 1).
  expect([view.mock.calls.length, relaunch.mock.calls.length]).toEqual([1, 2])
})

test('a slow carrier disturbs nobody who has logged in meanwhile', async () => {
  const { toLogin, commit, view } = await start(5000)
  toLogin()
  expect(relaunch.mock.calls).toEqual([[LOGIN]])
  commit.LOGIN({ token: 'new', time: 60 })
  // Runs past the 5000 ms at which the carrier gets ready: by then there is a login, so neither
  // the view nor a second page may come.
  await vi.advanceTimersByTimeAsync(9000)
  expect(view).not.toHaveBeenCalled()
  expect(relaunch).toHaveBeenCalledTimes(1)
})

test('a window that still shows somebody else leaves login and gifts to who is here now', async () => {
  const gift = () => cache.get('giftid')
  const one = await start()
  one.enter(1)
  // The second `start` gets modules with a memory of their own; user 1 reaches them through
  // storage.
  vi.resetModules()
  const other = await start()
  expect(other.uid.value).toBe(1)
  one.toLogin()
  one.enter(2)
  cache.set('giftid', 'for 2')

  other.toLogin() // the server refuses the login that it remembers
  // The other window drops user 1 from its own memory only. Login and gift in storage belong to
  // user 2 by now and must survive; `checkLogin` then takes user 2 over from there.
  expect([other.uid.value, cache.get('UID'), gift()]).toEqual([null, 2, 'for 2'])
  expect([other.checkLogin(), other.uid.value]).toEqual([true, 2])

  other.enter(1)
  // The gift is out of sight for user 1 but not lost: it is back once user 2 logs in again.
  expect(gift()).toBeUndefined()
  other.toLogin()
  other.enter(2)
  expect(gift()).toBe('for 2')
})

test('a window goes on with the login that its user has renewed in another one, and ends that by a logout', async () => {
  const one = await start()
  one.enter(1)
  vi.resetModules()
  const other = await start()
  // No reset since the last `start`, so these imports yield the modules of `other`, not those of
  // `one`.
  const { token } = await import('@/store/app')
  const { endLogin, heedLogin } = await import('@/services/session')
  one.commit.LOGIN({ token: 'renewed', time: 60 })
  other.toLogin() // the server refuses the former one
  // The stored login has the same user and a newer token, so it is taken over and no login page
  // opens.
  expect([token.value, relaunch.mock.calls.length]).toEqual(['renewed', 0])

  one.commit.LOGIN({ token: 'renewed again', time: 60 })
  endLogin()
  // The logout must also end the token that this window has not seen yet, or `checkLogin` would
  // bring the user back from storage.
  expect([cache.get('UID'), other.checkLogin()]).toEqual([undefined, false])

  one.enter(2)
  heedLogin({ route: 'pages/users/user_info/index' }) // a page that a guest has opened comes to the front
  expect(other.uid.value).toBe(2)
})

test('who has logged in with an older version, which kept his number as a text, keeps his notes', async () => {
  cache.set('UID', '7')
  setStorage('unanswered', [{ uid: '7', about: 'a purchase', time: Date.now() }])
  const { uid } = await start()
  const { personalNotes } = await import('@/services/personalNotes')
  // The stored number comes out as 7, and the note marked '7' still counts as his.
  expect([uid.value, personalNotes('unanswered').find('a purchase')?.about]).toEqual([7, 'a purchase'])
})

test('a guest keeps the notes of an older version, which left out his number', async () => {
  cache.clear('UID')
  setStorage('drafts', [{ about: 'a form', time: Date.now() }])
  await start()
  const { personalNotes } = await import('@/services/personalNotes')
  const drafts = personalNotes('drafts')
  expect(drafts.find('a form')).toBeDefined()
  // Keeping the same subject again must replace the old note, although that one carries no user;
  // otherwise there would be two.
  drafts.keep('a form', {})
  expect(drafts.all()).toHaveLength(1)
})

test('what one user has asked for is not answered to the next', async () => {
  const { enter, forAsker } = await start()
  enter(1)
  const answers = [forAsker(Promise.resolve('in time')), forAsker(pause(100).then(() => 'late'))]
  // Listens before the second answer is rejected, since a rejection that nobody handles would fail
  // the run.
  const settled = Promise.allSettled(answers)
  // Lets the first answer arrive while user 1 is still there; the second one comes 100 ms later,
  // under user 2.
  await answers[0]
  enter(2)
  await vi.advanceTimersByTimeAsync(100)
  expect((await settled).map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
})
