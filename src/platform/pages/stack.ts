import { type Component, computed, ref, shallowReactive } from 'vue'
import { parsePageUrl } from '../address'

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
  /** The ground while the page's code is on its way: for dark pages, or a white screen would flash before them. */
  awaited?: string
  /** Pull-down refresh; the indicator appears that many px below the top. */
  refresh?: number
  /** The page as a whole doesn't scroll, only areas in it. */
  fixed?: boolean
}

export interface Route extends PageWindow {
  /** Missing where the server's menus name a page that the app doesn't have. */
  view?: () => Promise<{ default: Component }>
}

export interface Tab {
  route: string
  text: string
  /** Outlines on a 24 x 24 field. */
  icon: string
}

/** The app names its pages and its tabs here, so that a wrong one fails the type check. */
// biome-ignore lint/suspicious/noEmptyInterface: the app fills it
export interface AppRoutes {}
// biome-ignore lint/suspicious/noEmptyInterface: the app fills it
export interface AppTabs {}
export type RouteName = Extract<keyof AppRoutes, string>
export type TabName = Extract<keyof AppTabs, string>
/** What opens over another page. */
export type PageName = Exclude<RouteName, TabName>

export type Hook = 'show' | 'hide' | 'pullDown' | 'scroll' | 'reachBottom' | 'systemBack' | 'barButton'

export interface Page {
  /** Rising, and the order of the layers: none is ever moved in the document, which would lose its scroll places. */
  id: number
  /** The place of its entry in the browser's history. */
  pos: number
  route: RouteName
  query: Record<string, string>
  window: Route
  title: string
  view?: Component
  state: 'loading' | 'failed' | 'ready'
  hooks: Record<Hook, Set<(value?: number) => unknown>>
  answers: Map<object, (value: never) => void>
}

export interface Setup {
  routes: Record<string, Route>
  tabs: readonly Tab[]
  /** Shown for routes without a view. */
  missing: () => Promise<{ default: Component }>
  /** The page for an address that was typed or linked to from elsewhere; without one the first tab opens. */
  entrance?: (address: string) => string | undefined
  /** Runs before a page's own hooks of that name. */
  before?: { load?: (page: Page) => void; show?: (page: Page) => void }
}

/** What the app has told at its start. */
export const app: Setup = { routes: {}, tabs: [], missing: () => Promise.reject() }
const stack = shallowReactive<Page[]>([])
const keptTabs = shallowReactive(new Map<string, Page>())

export const topPage = computed(() => stack.at(-1))
/** Pages that still run, in the order of their layers. */
export const livePages = computed(() => [...new Set([...keptTabs.values(), ...stack])].sort((a, b) => a.id - b.id))
export const pageStack = (): readonly Page[] => [...stack]
export const tabs = () => app.tabs as readonly (Tab & { route: TabName })[]
export const isTab = (route: string): route is TabName => app.tabs.some((tab) => tab.route === route)
export const isRoute = (route: string): route is RouteName => Object.hasOwn(app.routes, route)
/** How the latest change moves: a page slides in, slides out, or simply stands there. */
export const motion = ref<'open' | 'back' | 'none'>('none')
/** False while the app is in the background. */
export const inFront = ref(!document.hidden)

/** Lays a page at `place`, in place of all from there on. A tab page is always the bottom. */
export function layPage(page: Page, place: number, how: 'open' | 'none') {
  motion.value = how
  if (isTab(page.route)) keptTabs.set(page.route, page)
  stack.splice(isTab(page.route) ? 0 : place, Infinity, page)
}

/** Closes the pages above the one at `place`. */
export function uncover(place: number, how: 'back' | 'none') {
  motion.value = how
  stack.splice(place + 1)
}

/** Tabs go on running while another is in sight, until one is forgotten. */
export const forgetTabs = (route?: string) => (route ? keptTabs.delete(route) : keptTabs.clear())

let lastId = 0
/** The page for an address of the app: a new one, or the tab that was kept. */
export function pageAt(url: string): Page {
  const { route, query } = parsePageUrl(url)
  const kept = keptTabs.get(route)
  if (kept) return kept
  const window = app.routes[route]!
  const hooks = () => new Set<(value?: number) => unknown>()
  const page: Page = shallowReactive({
    id: ++lastId,
    pos: 0,
    route: route as RouteName,
    query: shallowReactive(query),
    window,
    title: window.title ?? '',
    view: undefined,
    state: 'loading',
    hooks: {
      show: hooks(),
      hide: hooks(),
      pullDown: hooks(),
      scroll: hooks(),
      reachBottom: hooks(),
      systemBack: hooks(),
      barButton: hooks(),
    },
    answers: new Map(),
  })
  app.before?.load?.(page)
  void loadView(page)
  return page
}

/** Code that is here already: its page is drawn along with its frame, one picture earlier. */
const views = new Map<string, Component>()

async function fetchView(route: string): Promise<Component> {
  const view = (await (app.routes[route]?.view ?? app.missing)()).default
  views.set(route, view)
  return view
}

/** The page's frame stands before its code is there; without a network the frame offers to try again. */
export async function loadView(page: Page): Promise<void> {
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
export const loadAhead = (route: RouteName) => void fetchView(route).catch(() => {})
