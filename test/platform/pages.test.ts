/*
 * Drives the page stack through the history of the test browser, with empty components as pages.
 * startPages runs once for the whole file, so the tests share one stack and one history, and most
 * begin with relaunch to get a known state. History moves finish later than the call that starts
 * them, which is why the tests wait for `over`, the number of sheets in the current entry, before
 * they go on.
 */
import { expect, test, vi } from 'vitest'
import {
  back,
  backTo,
  closeByBack,
  openPage,
  type Page,
  type PageName,
  pageStack,
  redirectPage,
  relaunch,
  startPages,
  switchTab,
  topPage,
} from '@/platform/pages'

const HOME = 'pages/home/home'
const LOGIN = 'pages/users/login/index'
const ARTICLE = 'pages/news_details/index'
const SETTINGS = 'pages/users/user_setting/index'

const view = async () => ({ default: {} })
// The address must be in place before startPages, which takes the first page from it.
history.replaceState(null, '', `/${ARTICLE}?id=1`)
const started = startPages({
  routes: Object.fromEntries([HOME, LOGIN, ARTICLE, SETTINGS].map((route) => [route, { view }])),
  tabs: [{ route: HOME, text: '', icon: '' }],
  missing: view,
})
/**
 * Read before the start is awaited, to show that the first page is known synchronously.
 */
const atOnce = topPage.value?.route
await started

/** Waits until the browser's entry is that of a page with so many sheets over it. */
const settled = (sheets = 0) => vi.waitFor(() => expect(history.state.over).toBe(sheets), 5000)

/** The phone's back, and what follows from it. */
async function press(sheets = 0) {
  // Listens before going back, since popstate arrives some time after the call.
  const moved = new Promise((done) => addEventListener('popstate', done, { once: true }))
  history.back()
  await moved
  await settled(sheets)
}

/** Something that lies open until it is closed, over the whole app unless it belongs to a page. */
function open(page?: Page) {
  // `release` is assigned on the next line, which is early enough because close isn't run before
  // then.
  const close = vi.fn(() => release())
  const release = closeByBack(close, page)
  return close
}

test.each<[string, () => unknown, string]>([
  ['a page that a link has opened', () => {}, ARTICLE],
  ['a tab', () => switchTab(HOME), HOME],
  ['the login', () => relaunch(LOGIN), LOGIN],
  ['a page over another', () => openPage(ARTICLE, { id: 2 }), ARTICLE],
])('back on %s closes what lies open, one by one, and nothing else', async (_, go, route) => {
  await go()
  // One sheet belongs to the page and two lie over the whole app, and back treats them as one
  // pile.
  const opened = [open(topPage.value), open(), open()]
  await settled(3)
  const pages = pageStack()
  for (const left of [2, 1, 0]) {
    await press(left)
    // The last one opened closes first: with two left the calls are [0, 0, 1], then [0, 1, 1],
    // then [1, 1, 1].
    expect(opened.map((close) => close.mock.calls.length)).toEqual(opened.map((_, place) => (place < left ? 0 : 1)))
    expect([topPage.value?.route, pageStack()]).toEqual([route, pages])
  }
})

/** What closes without back leaves no entry behind that back would have to pass. */
test.each<[string, (close: () => void) => unknown]>([
  ['by itself', (close) => close()],
  [
    'by the tap that opens a page',
    async (close) => {
      // Not awaited on purpose: the sheet's entry is still being removed when the new page asks
      // for its own.
      close()
      await openPage(SETTINGS)
      await press()
    },
  ],
  [
    'under an open page',
    async (close) => {
      await openPage(SETTINGS)
      close()
      await press()
    },
  ],
  [
    'along with its page',
    async (close) => {
      // The redirect takes the page away along with its sheet, so the close after it has nothing
      // left to undo.
      await redirectPage(SETTINGS)
      close()
    },
  ],
])('a sheet closed %s', async (_, leave) => {
  await relaunch(HOME)
  await openPage(ARTICLE)
  const close = open(topPage.value)
  await settled(1)
  await leave(close)
  await settled()
  expect(pageStack()).toHaveLength(2)
  // A second sheet shows that the count of entries is still right. Once it is closed, a single
  // back must reach home at position 0.
  const closeNext = open(topPage.value)
  await settled(1)
  expect(location.pathname, 'what a reload would show').toBe(`/${topPage.value!.route}`)
  closeNext()
  await settled()
  await press()
  expect([topPage.value?.route, location.pathname, history.state.pos]).toEqual([HOME, `/${HOME}`, 0])
})

test('the launch knows at once on which page it begins', () => expect(atOnce).toBe(ARTICLE))

test('a sheet that stays open under a page is there after it, and back closes it then', async () => {
  await relaunch(HOME)
  const close = open(topPage.value)
  await settled(1)
  await openPage(SETTINGS)
  // Back from the settings lands on the entry of the open sheet, so one is still counted and close
  // hasn't been called.
  await press(1)
  expect([topPage.value?.route, close.mock.calls.length]).toEqual([HOME, 0])
  await press()
  expect([topPage.value?.route, close.mock.calls.length]).toEqual([HOME, 1])
})

test.each<[string, () => Promise<unknown>]>([
  ['the login itself', async () => {}],
  ['the page that needed it', () => redirectPage(SETTINGS as PageName)],
])('home lies beneath %s', async (_, go) => {
  // Only the login is asked for, yet home is put beneath it, so back has somewhere to go.
  await relaunch(LOGIN)
  await go()
  await back()
  expect([topPage.value?.route, history.state.pos]).toEqual([HOME, 0])
})

/** A task ends where it began, over however many pages and sheets; a login in between has closed them. */
test.each<[string, () => unknown, boolean]>([
  ['is still there', () => {}, true],
  ['was closed meanwhile', () => relaunch(SETTINGS), false],
])('the way back to a page that %s', async (_, happens, isFound) => {
  await relaunch(HOME)
  await openPage(LOGIN)
  await openPage(ARTICLE)
  open(topPage.value)
  await settled(1)
  await openPage(SETTINGS)
  await happens()
  // Stands for a double tap. Both calls must give the same answer and together go back just once,
  // or the second would overshoot the login.
  const secondTap = backTo(LOGIN)
  expect(await Promise.all([backTo(LOGIN), secondTap])).toEqual([isFound, isFound])
  // Position 1 holds in both cases: home is at 0, with either the login or the relaunched settings
  // above it.
  expect([topPage.value?.route, history.state.pos]).toEqual([isFound ? LOGIN : SETTINGS, 1])
  await back()
  expect([topPage.value?.route, history.state.pos]).toEqual([HOME, 0])
})
