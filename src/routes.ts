import type { Route } from './platform/pages'

/** Every screen of the app, from its area. The paths are a contract with the server's menus and with links. */
const areas = import.meta.glob<Record<string, Route>>('./pages/*/routes.ts', { eager: true, import: 'default' })

export const routes: Record<string, Route> = Object.assign({}, ...Object.values(areas))

if (__DEV_TOOLS__) routes['pages/dev/widgets'] = { title: '组件', view: () => import('./pages/dev/Widgets.vue') }
