/*
 * Holds the app's tab list as constant data, which the startup code hands to the page system
 * together with the routes.
 */
import type { Tab } from '@/platform/pages'

/**
 * Each route must match a key of the route tables, as 'pages/user/index' does in the account
 * routes. The icons are SVG path data. `as const` keeps the routes as literal types, while
 * `satisfies` checks the entries against Tab.
 */
export const TABS = [
  {
    route: 'pages/home/home',
    text: '球星卡',
    icon: 'M6.5 3h11A1.5 1.5 0 0 1 19 4.500v15a1.5 1.5 0 0 1-1.5 1.500h-11A1.5 1.5 0 0 1 5 19.500v-15A1.5 1.5 0 0 1 6.5 3zM12 7.500l1.3 2.7 2.9.4-2.1 2 .5 2.9-2.6-1.4-2.6 1.4.5-2.9-2.1-2 2.9-.4z',
  },
  {
    route: 'pages/card/index',
    text: '卡社',
    icon: 'M4 9l1.5-5h13L20 9M4 9a2.7 2.7 0 0 0 5.3 0 2.7 2.7 0 0 0 5.4 0A2.7 2.7 0 0 0 20 9M5.5 12v8h13v-8M10 20v-4.500h4V20',
  },
  {
    route: 'pages/liveHomeList/live_home_list',
    text: '拆卡',
    icon: 'M3.5 9.500L12 13l8.5-3.500M12 13v8M3.5 9.500v7.800L12 21l8.5-3.700V9.500L12 6zM8.5 4.500L7 2.500M12 3.500V1.500M15.5 4.500l1.5-2',
  },
  {
    route: 'pages/collectCards/collect_cards_index',
    text: '集卡',
    icon: 'M9.5 6.500h9A1.5 1.5 0 0 1 20 8v11.500a1.5 1.5 0 0 1-1.5 1.500h-9A1.5 1.5 0 0 1 8 19.500V8a1.5 1.5 0 0 1 1.5-1.500zM5 17.500l-1.5-11a1.5 1.5 0 0 1 1.3-1.700l9-1.300M11.5 17.500h5',
  },
  {
    route: 'pages/user/index',
    text: '我的',
    icon: 'M12 3.500a4 4 0 1 1 0 8 4 4 0 0 1 0-8zM4.5 20.500c.5-4 3.5-6 7.5-6s7 2 7.5 6z',
  },
] as const satisfies Tab[]
