import { nextTick, watch } from 'vue'
import { pageUrl, parsePageUrl, type Query } from '../address'
import { hasArrived, here, oldest, over, placeBelow, placeOfPage, travelTo, write, written } from './entries'
import { usePage } from './hooks'
import { closeDownTo, inSight } from './overlays'
import {
  app,
  forgetTabs,
  inFront,
  isRoute,
  isTab,
  layPage,
  type Page,
  type PageName,
  pageAt,
  pageStack,
  type RouteName,
  type Setup,
  type TabName,
  topPage,
  uncover,
} from './stack'

// --- Navigation: each call resolves with whether it could be done; where not, nothing has moved ---------------------

const TWO_TAPS = 500
let lastOpened = { url: '', id: 0, time: 0 }

export const openPage = navigation(async (route: PageName, query?: Query) => {
  const url = pageUrl(route, query)
  const { id, time } = lastOpened
  const isSecondTap = url === lastOpened.url && id === topPage.value?.id && Date.now() - time < TWO_TAPS
  if (isSecondTap) return true
  await nextTick() // a sheet that closes by the same tap is gone, and the page takes its entry
  const page = pageAt(url)
  lastOpened = { url, id: page.id, time: Date.now() }
  page.pos = Math.min(here(), placeOfPage() + inSight.value.length) + 1
  const isFree = page.pos <= here()
  if (isFree) await travelTo(page.pos)
  layPage(page, pageStack().length, 'open')
  write(isFree ? 'replaceState' : 'pushState', url, page.pos)
  return true
})

export const redirectPage = navigation(async (route: PageName, query?: Query) => {
  const page = topPage.value
  if (!page) return false
  forgetTabs(page.route)
  return replaceFrom(pageStack().length - 1, pageUrl(route, query), page.pos)
})

/** After a change of the page's query: a reload shows the same. */
export function keepAddress(page: Page): void {
  if (page === topPage.value) history.replaceState(history.state, '', pageUrl(page.route, page.query))
}

export const switchTab = navigation((route: TabName) => replaceFrom(0, pageUrl(route)))

/** Closes every page, kept tabs too, and opens one. The way back from it leads to the first tab. */
export const relaunch = navigation(async (route: RouteName, query?: Query) => {
  forgetTabs()
  if (isTab(route)) return replaceFrom(0, pageUrl(route, query))
  await travelTo(oldest())
  write('replaceState', firstTab(), here())
  const page = pageAt(pageUrl(route, query))
  page.pos = here() + 1
  layPage(page, 0, 'none')
  write('pushState', pageUrl(route, query), page.pos)
  return true
})

/** The same, with no way back. */
export const relaunchAlone = navigation((route: RouteName) => {
  forgetTabs()
  return replaceFrom(0, pageUrl(route))
})

/** Goes back from the page that is on top now: a second tap, which a slow phone hears late, closes no further page. */
export const back = (pages = 1): Promise<boolean> => backOver(pages, topPage.value)

const backOver = navigation(async (pages: number, from?: Page) => {
  const stack = pageStack()
  if (!from || topPage.value !== from) return false
  if (stack.length <= pages && !isTab(stack[0]!.route)) return leaveOldest(from, pages)
  const place = Math.max(0, stack.length - 1 - pages)
  return stack[place] !== from && closeAbove(place)
})

async function closeAbove(place: number): Promise<boolean> {
  const page = pageStack()[place]!
  await travelTo(page.pos)
  uncover(place, 'back')
  if (page.pos === here()) return true
  page.pos = here() // its own entry was forgotten
  write('replaceState', pageUrl(page.route, page.query), page.pos)
  return true
}

/**
 * Back to the nearest page of that route, however many lie over it. False where there is none, such as after a login in
 * between: `(await backTo(LIST)) || redirectPage(LIST)`.
 */
export const backTo = (route: RouteName): Promise<boolean> => backToFrom(route, topPage.value)

const backToFrom = navigation(async (route: RouteName, from?: Page) => {
  if (topPage.value !== from) return true // a second tap
  const kept = pageStack().findLastIndex((page) => page.route === route && page !== from)
  if (kept >= 0) return closeAbove(kept)
  const place = placeBelow(route)
  if (place < oldest()) return false
  await travelTo(place)
  return showEntry()
})

/** For the end of a task: closes the page that started it, or several, unless the user has left that page already. */
export function useLeave(pages = 1) {
  const page = usePage()
  return async () => topPage.value === page && back(pages)
}

/** For what follows a request: opens a page over this one, unless the user has left it meanwhile. */
export function useGoOn(): (route: PageName, query?: Query) => Promise<boolean> {
  const page = usePage()
  return async (route, query) => topPage.value === page && openPage(route, query)
}

/** Begins: shows the page that the browser's address names, else the first tab. */
export async function startPages(table: Setup): Promise<void> {
  Object.assign(app, table)
  addEventListener('popstate', historyMoved)
  document.addEventListener('visibilitychange', () => {
    inFront.value = !document.hidden
  })
  await showEntry() // at once, since the launch asks which page it is
  await settle() // drops the entry of a sheet that a reload has closed
}

const firstTab = () => pageUrl(app.tabs[0]!.route)

/** The browser's history moves asynchronously, so navigation is done one call at a time. */
let lastMove: Promise<unknown> = Promise.resolve()
function navigation<A extends unknown[]>(move: (...args: A) => Promise<boolean>) {
  return (...args: A): Promise<boolean> => {
    const done = lastMove.then(() => move(...args))
    lastMove = done
      .catch(() => {})
      .then(settleOverlays)
      .catch(() => {})
    return done
  }
}

async function replaceFrom(place: number, url: string, pos = oldest()): Promise<boolean> {
  await travelTo(pos)
  const page = pageAt(url)
  page.pos = here()
  layPage(page, place, 'none')
  write('replaceState', url, page.pos)
  return true
}

/** After a reload or a link from outside nothing lies below a page: what lay there is opened anew, else the first tab. */
async function leaveOldest({ pos }: Page, pages: number): Promise<boolean> {
  if (pos <= oldest()) return replaceFrom(0, firstTab())
  await travelTo(pos - pages)
  return showEntry()
}

// --- What the browser does by itself, and what it must know of open sheets ------------------------------------------

/** Entries of what has closed go, and what has opened gets one: the same again, if back has just left it. */
async function settleOverlays(): Promise<void> {
  const open = inSight.value.length
  if (over() > open) await travelTo(placeOfPage() + open)
  while (over() < open) {
    const next = here() + 1
    if (written[next] === placeOfPage()) await travelTo(next)
    else write('pushState', location.pathname + location.search, next, over() + 1)
  }
}
const settle = navigation(async () => true)
watch(inSight, () => setTimeout(settle)) // after the page that the same tap opens

/** The browser moved by itself: back, forward, a gesture or the phone's key. */
function historyMoved() {
  if (hasArrived()) return
  const page = topPage.value
  if (!history.state) return history.back() // a "#" link in an article: the same page, which needs no entry of its own
  if (page?.pos === placeOfPage()) {
    closeDownTo(over())
    void settle()
  } else if (page?.hooks.systemBack.size && here() < page.pos) void askBeforeBack(page)
  else void showEntryNext()
}

async function askBeforeBack(page: Page) {
  const goal = here()
  await moveTo(page.pos) // or a second press during the question would leave the app
  if (await mayLeave(page)) await moveTo(goal)
}

/** For the title bar's back button, which asks as the phone's own back does. */
export const backFrom = async (page: Page) => (await mayLeave(page)) && back()

let isAsking = false
async function mayLeave(page: Page): Promise<boolean> {
  if (isAsking) return false
  isAsking = true
  const holds = await holdsBack(page).finally(() => {
    isAsking = false
  })
  return !holds && topPage.value === page
}

/** The latest first. */
async function holdsBack(page: Page): Promise<boolean> {
  for (const hold of [...page.hooks.systemBack].reverse()) if ((await hold()) === true) return true
  return false
}

const moveTo = navigation(async (pos: number) => {
  await travelTo(pos)
  return showEntry()
})

/** Shows the page of the history entry that the browser is at: as it was left, or opened anew from the address. */
async function showEntry(): Promise<boolean> {
  const pos = placeOfPage()
  const kept = pageStack().findIndex((page) => page.pos === pos)
  if (kept >= 0) {
    uncover(kept, 'none') // the browser's own gesture has already moved the picture
    return true
  }
  const address = location.pathname + location.search
  const wanted = history.state || !app.entrance ? address : app.entrance(address + location.hash)
  const url = wanted && isRoute(parsePageUrl(wanted).route) ? wanted : firstTab()
  const page = pageAt(url)
  page.pos = pos
  layPage(page, pageStack().filter((page) => page.pos < pos).length, 'none')
  write('replaceState', url, here(), over())
  return true
}
const showEntryNext = navigation(showEntry)
