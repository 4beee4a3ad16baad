/*
 * Merges the areas' route tables into one object keyed by path, then hands its type to the page
 * stack by declaration merging. A path that two areas share goes silently to the one spread later.
 */
import type { TABS } from './config/tabs'
import account from './pages/account/routes'
import benefits from './pages/benefits/routes'
import breaks from './pages/breaks/routes'
import club from './pages/club/routes'
import console from './pages/console/routes'
import draws from './pages/draws/routes'
import frame from './pages/frame/routes'
import home from './pages/home/routes'
import live from './pages/live/routes'
import mall from './pages/mall/routes'
import payment from './pages/payment/routes'
import records from './pages/records/routes'
import service from './pages/service/routes'
import teams from './pages/teams/routes'
import warehouse from './pages/warehouse/routes'

/** Every screen of the app, from its area. The paths are a contract with the server's menus and with links. */
export const routes = {
  ...account,
  ...benefits,
  ...breaks,
  ...club,
  ...console,
  ...draws,
  ...frame,
  ...home,
  ...live,
  ...mall,
  ...payment,
  ...records,
  ...service,
  ...teams,
  ...warehouse,
  ...(__DEV_TOOLS__ && { 'pages/dev/widgets': { title: '组件', view: () => import('./pages/dev/Widgets.vue') } }),
}

type Routes = typeof routes
/**
 * Turns the union of the tabs' routes into keys; only the keys carry meaning, `true` just fills
 * the values.
 */
type Tabs = Record<(typeof TABS)[number]['route'], true>
/**
 * Merges into the stack's own interfaces, at compile time only. An interface can't extend a
 * `typeof` expression directly, hence the two aliases above.
 */
declare module './platform/pages/stack' {
  interface AppRoutes extends Routes {}
  interface AppTabs extends Tabs {}
}
