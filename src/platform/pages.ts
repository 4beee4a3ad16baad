import {
  type Component,
  computed,
  type InjectionKey,
  inject,
  nextTick,
  onBeforeUnmount,
  onScopeDispose,
  ref,
  shallowReactive,
  watch,
} from 'vue'
import { pageUrl, parsePageUrl, type Query } from './address'

export interface TitleBar {
  background?: string
  color?: string
  divider?: string
  picture?: string
  buttons?: { text: string }[]
}

/** How a page's window looks. Without a word about it, it has a white title bar with its title and a back button. */
export interface PageWindow {
  title?: string
  /** `false`: the page draws its own header. */
  bar?: TitleBar | false
  /** Light text in the status bar and the title bar. */
  light?: boolean
  background?: string
  /** Pull-down refresh; the indicator appears that many px below the top. */
  refresh?: number
  /** The page as a whole doesn't scroll, only areas in it. */
  fixed?: boolean
}

export interface Route extends PageWindow {
  /** Missing while a page isn't built yet. */
  view?: () => Promise<{ default: Component }>
}

export interface Tab {
  route: string
  text: string
  /** Outlines on a 24 x 24 field. */
  icon: string
}

type Hook = 'show' | 'hide' | 'pullDown' | 'scroll' | 'reachBottom' | 'systemBack' | 'barButton'

export interface Page {
  /** Rising, and the order of the layers: none is ever moved in the document, which would lose its scroll places. */
  id: number
  /** The place of its entry in the browser's history. */
  pos: number
  route: string
  query: Record<string, string>
  window: Route
  title: string
  view?: Component
  state: 'loading' | 'failed' | 'ready'
  hooks: Record<Hook, Set<(value?: number) => unknown>>
  answers: Map<object, (value: never) => void>
}

interface Setup {
  routes: Record<string, Route>
  tabs: Tab[]
  /** Shown for routes without a view. */
  missing: () => Promise<{ default: Component }>
  /** Whether an address that was typed or linked to from elsewhere may open its page; without it every one may. */
  welcomes?: (address: string) => boolean
  /** Runs before a page's own hooks of that name. */
  before?: { load?: (page: Page) => void; show?: (page: Page) => void }
}

let setup: Setup = { routes: {}, tabs: [], missing: () => Promise.reject() }
const stack = shallowReactive<Page[]>([])
const keptTabs = shallowReactive(new Map<string, Page>())

export const topPage = computed(() => stack.at(-1))
/** Pages that still run, in the order of their layers. */
export const livePages = computed(() => [...new Set([...keptTabs.values(), ...stack])].sort((a, b) => a.id - b.id))
export const pageStack = (): readonly Page[] => [...stack]
export const tabs = (): readonly Tab[] => setup.tabs
export const isTab = (route: string) => setup.tabs.some((tab) => tab.route === route)
export const isRoute = (route: string) => Object.hasOwn(setup.routes, route)
/** Some pages are known and not built yet. */
export const isBuilt = (route: string) => Boolean(setup.routes[route]?.view)
/** How the latest change moves: a page slides in, slides out, or simply stands there. */
export const motion = ref<'open' | 'back' | 'none'>('none')
/** False while the app is in the background. */
export const inFront = ref(!document.hidden)

// --- A page's own view of itself -----------------------------------------------------------------------------------

export const PAGE: InjectionKey<Page> = Symbol('page')

export function usePage(): Page {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage() outside a page')
  return page
}

const hook = (name: Hook) => (run: () => unknown) => {
  const hooks = usePage().hooks[name].add(run)
  onScopeDispose(() => hooks.delete(run))
}
const valueHook = (name: Hook) => (run: (value: number) => unknown) => hook(name)(run as () => unknown)
const addShow = hook('show')
/** Runs each time the page comes into sight; for a part that appears on a page in sight, also at once. */
export function onShow(run: () => unknown) {
  addShow(run)
  if (usePage() === shown) void nextTick(run)
}
export const onHide = hook('hide')
export const onPullDown = hook('pullDown')
export const onReachBottom = hook('reachBottom')
/** With how far the page is scrolled, in px. */
export const onPageScroll = valueHook('scroll')
/** Taps on the title bar's buttons, by their place. */
export const onBarButton = valueHook('barButton')
export const onUnload = onBeforeUnmount

/** Asked before the phone's own back and the title bar's, never for a `back()` of the code. True holds it. */
export const onSystemBack = (hold: () => boolean | Promise<boolean>) => hook('systemBack')(hold)

interface CloseWatcher {
  onclose: () => void
  destroy: () => void
}
const { CloseWatcher } = globalThis as { CloseWatcher?: new () => CloseWatcher }

/** Of what lies open over the whole app, whichever page is on top. */
const appHolds: Page['hooks']['systemBack'] = new Set()
/** The latest first, so that an open popup closes before its page is asked. */
const holdsOf = (page: Page) => [...page.hooks.systemBack, ...appHolds].reverse()

/**
 * For what lies open over a page, or over the whole app: the phone's back closes it and leaves the page alone, until the
 * returned step is called. Newer browsers ask for that before they move, so that back doesn't leave the app from its
 * first page.
 */
export function closeByBack(close: () => void, page?: Page): () => void {
  const holds = page?.hooks.systemBack ?? appHolds
  const hold = () => {
    close()
    return true
  }
  holds.add(hold)
  const watcher = CloseWatcher && new CloseWatcher()
  if (watcher) watcher.onclose = () => (page && page !== topPage.value ? history.back() : close())
  return () => {
    holds.delete(hold)
    watcher?.destroy()
  }
}

/** One hook's failure doesn't keep the others from running. */
export const fire = (page: Page, name: Hook, value?: number) =>
  Promise.all([...page.hooks[name]].map(async (run) => run(value)))

async function holdsBack(page: Page): Promise<boolean> {
  for (const hold of holdsOf(page)) if ((await hold()) === true) return true
  return false
}

// --- Answers for pages below ---------------------------------------------------------------------------------------

export interface AnswerSlot<T> {
  name: string
  /** Only for the type. */
  value?: T
}

/** Names what a page can be given by one that was opened over it: `const chosenAddress = answerSlot<Address>('address')`. */
export const answerSlot = <T>(name: string): AnswerSlot<T> => ({ name })

export function onAnswer<T>(slot: AnswerSlot<T>, take: (value: T) => void) {
  const { answers } = usePage()
  answers.set(slot, take as (value: never) => void)
  onScopeDispose(() => answers.delete(slot))
}

/** Hands the value to the nearest page below that waits for it; false when none does. */
export function giveAnswer<T>(slot: AnswerSlot<T>, value: T): boolean {
  const take = stack
    .slice(0, -1)
    .findLast((page) => page.answers.has(slot))
    ?.answers.get(slot)
  take?.(value as never)
  return take !== undefined
}

// --- Navigation: each call resolves with whether it could be done; where not, nothing has moved ---------------------

const TWO_TAPS = 500
let lastOpened = { url: '', id: 0, time: 0 }

export const openPage = navigation(async (address: string, query?: Query) => {
  const url = normalize(address, query)
  if (!leadsTo(url, false)) return false
  const { id, time } = lastOpened
  const isSecondTap = url === lastOpened.url && id === topPage.value?.id && Date.now() - time < TWO_TAPS
  if (isSecondTap) return true
  const page = pageAt(url)
  lastOpened = { url, id: page.id, time: Date.now() }
  put(page, stack.length, here() + 1, url, 'open')
  return true
})

export const redirectPage = navigation(async (address: string, query?: Query) => {
  const url = normalize(address, query)
  if (!leadsTo(url, false) || !topPage.value) return false
  keptTabs.delete(topPage.value.route)
  return replaceFrom(stack.length - 1, url)
})

export const switchTab = navigation(async (address: string) => {
  const url = normalize(address)
  return leadsTo(url, true) && replaceFrom(0, url, 0)
})

/** Closes every page, kept tabs too, and opens one. */
export const relaunch = navigation(async (address: string, query?: Query) => {
  const url = normalize(address, query)
  if (!isRoute(parsePageUrl(url).route)) return false
  keptTabs.clear()
  return replaceFrom(0, url, 0)
})

/** Goes back from the page that is on top now: a second tap, which a slow phone hears late, closes no further page. */
export const back = (pages = 1): Promise<boolean> => backOver(pages, topPage.value)

const backOver = navigation(async (pages: number, from?: Page) => {
  if (topPage.value !== from) return false
  const only = stack.length === 1 && from
  if (only && !isTab(only.route)) return leaveOnlyPage(only, pages)
  const to = Math.max(0, stack.length - 1 - pages)
  if (to === stack.length - 1) return false
  await travel(stack[to]!.pos - here())
  motion.value = 'back'
  stack.splice(to + 1)
  return true
})

/** For the end of a task: closes the page that started it, unless the user has left that page already. */
export function useLeave() {
  const page = usePage()
  return async () => topPage.value === page && back()
}

/** Begins: shows the page that the browser's address names, else the first tab. */
export async function startPages(table: Setup): Promise<void> {
  setup = table
  addEventListener('popstate', historyMoved)
  document.addEventListener('visibilitychange', () => {
    inFront.value = !document.hidden
  })
  await showHistoryEntry()
}

function normalize(address: string, more?: Query): string {
  const { route, query } = parsePageUrl(address)
  return pageUrl(route, { ...query, ...more })
}

function leadsTo(url: string, tab: boolean): boolean {
  const { route } = parsePageUrl(url)
  return isRoute(route) && isTab(route) === tab
}

/** The browser's history moves asynchronously, so navigation is done one call at a time. */
let lastMove: Promise<unknown> = Promise.resolve()
function navigation<A extends unknown[]>(move: (...args: A) => Promise<boolean>) {
  return (...args: A): Promise<boolean> => {
    const done = lastMove.then(() => move(...args))
    lastMove = done.catch(() => {})
    return done
  }
}

let lastId = 0
/** The page for an address: a new one, or the tab that was kept. */
function pageAt(url: string): Page {
  const { route, query } = parsePageUrl(url)
  const kept = keptTabs.get(route)
  if (kept) return kept
  const window = setup.routes[route]!
  const hooks = () => new Set<(value?: number) => unknown>()
  const page: Page = shallowReactive({
    id: ++lastId,
    pos: 0,
    route,
    query: shallowReactive(query),
    window,
    title: window.title ?? '',
    view: undefined,
    state: 'loading',
    hooks: {
      show: hooks(),
      hide: hooks(),
      pullDown: shallowReactive(hooks()),
      scroll: hooks(),
      reachBottom: hooks(),
      systemBack: hooks(),
      barButton: hooks(),
    },
    answers: new Map(),
  })
  setup.before?.load?.(page)
  void loadView(page)
  return page
}

/** Code that is here already: its page is drawn along with its frame, one picture earlier. */
const views = new Map<string, Component>()

async function fetchView(route: string): Promise<Component> {
  const view = (await (setup.routes[route]?.view ?? setup.missing)()).default
  views.set(route, view)
  return view
}

/** The page's frame stands before its code is there; without a network the frame offers to try again. */
async function loadView(page: Page): Promise<void> {
  page.state = 'loading'
  try {
    page.view = views.get(page.route) ?? (await fetchView(page.route))
    page.state = 'ready'
  } catch (error) {
    console.warn(`page ${page.route}:`, error)
    page.state = 'failed'
  }
}

/** Fetches the code of a page that is likely to be opened next. */
export const loadAhead = (route: string) => void fetchView(route).catch(() => {})

/** A new version of the app takes the old one's code off the server; then only a fresh start finds the page. */
export async function loadViewAgain(page: Page): Promise<void> {
  await loadView(page)
  if (page.state === 'failed' && navigator.onLine) location.reload()
}

/** Puts a page at `at` in the stack, in place of all from there on. A tab page is always the bottom. */
function put(page: Page, at: number, pos: number, url: string, how: 'open' | 'none') {
  page.pos = pos
  motion.value = how
  if (isTab(page.route)) {
    keptTabs.set(page.route, page)
    stack.splice(0, Infinity, page)
  } else stack.splice(at, Infinity, page)
  history[how === 'open' ? 'pushState' : 'replaceState']({ pos }, '', url)
}

async function replaceFrom(at: number, url: string, pos = stack[at]!.pos): Promise<boolean> {
  await travel(pos - here())
  put(pageAt(url), at, here(), url, 'none')
  return true
}

/** After a reload or a link from outside a page can be the only one: what lay below is opened anew, else the first tab. */
async function leaveOnlyPage(page: Page, pages: number): Promise<boolean> {
  if (page.pos > 0) {
    await travel(-Math.min(pages, page.pos))
    await showHistoryEntry()
    return true
  }
  return replaceFrom(0, `/${setup.tabs[0]!.route}`)
}

const here = () => (history.state as { pos?: number } | null)?.pos ?? 0

const LONGEST_TRAVEL = 2000 // a busy phone takes its time, and going on too early would show the wrong page
let arrived: (() => void) | undefined
async function travel(entries: number): Promise<void> {
  if (!entries) return // history.go(0) would reload
  if (Math.abs(entries) >= history.length) return // browsers forget entries beyond some 50, and then nothing moves
  await new Promise<void>((done) => {
    arrived = done
    history.go(entries)
    setTimeout(done, LONGEST_TRAVEL)
  })
  arrived = undefined
}

/** The browser moved by itself: back, forward, a gesture or the phone's key. */
function historyMoved() {
  if (arrived) return arrived()
  const page = topPage.value
  if (!history.state) return history.back() // a "#" link in an article: the same page, which needs no entry of its own
  if (page && holdsOf(page).length && here() < page.pos) void askBeforeBack(page)
  else void showHistoryEntry()
}

async function askBeforeBack(page: Page) {
  const way = here() - page.pos
  await moveBy(-way) // or a second press during the question would leave the app
  if (await mayLeave(page)) await moveBy(way)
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

const moveBy = navigation(async (entries: number) => {
  await travel(entries)
  await showHistoryEntry()
  return true
})

/** Shows the page of the history entry that the browser is at: as it was left, or opened anew from the address. */
async function showHistoryEntry(): Promise<void> {
  const pos = here()
  const kept = stack.findIndex((page) => page.pos === pos)
  motion.value = 'none' // the browser's own gesture has already moved the picture
  if (kept >= 0) return void stack.splice(kept + 1)
  const address = location.pathname + location.search
  const opens = isRoute(parsePageUrl(address).route) && (history.state || setup.welcomes?.(address) !== false)
  const url = opens ? address : `/${setup.tabs[0]!.route}`
  put(pageAt(url), stack.filter((page) => page.pos < pos).length, pos, url, 'none')
}

// --- Show and hide: a page covered by another is hidden, and so is the top one when the app leaves the front --------

let shown: Page | undefined
watch(
  () => (inFront.value && topPage.value?.state === 'ready' ? topPage.value : undefined),
  async (page) => {
    await nextTick() // the page's own set-up has run
    if (page === shown) return
    if (shown && livePages.value.includes(shown)) void fire(shown, 'hide')
    shown = page
    if (!page) return
    setup.before?.show?.(page)
    void fire(page, 'show')
  },
  { flush: 'post' },
)
