/*
 * Ties the paths of the live pages to their views and screen settings. Each view is a function
 * around import(), so a page's code is loaded when that function is called and not along with this
 * table. satisfies checks the entries against Route and still keeps the exact paths as keys of the
 * type.
 */
import type { Route } from '@/platform/pages'

export default {
  'pages/liveHomeList/live_home_list': {
    title: '拆卡',
    bar: false,
    light: true,
    fixed: true,
    view: () => import('./LiveTab.vue'),
  },
  // the end-of-live screen
  'pages/live/room/live_end': {
    bar: false,
    light: true,
    fixed: true,
    awaited: '#000',
    view: () => import('./LiveEnd.vue'),
  },
  // the live playback
  'pages/live/room/live_playback': {
    bar: false,
    light: true,
    fixed: true,
    awaited: '#000',
    view: () => import('./playback/LivePlayback.vue'),
  },
  // where a shared live leads
  'pages/live/index': {
    title: '直播',
    bar: { background: '#151316' },
    light: true,
    background: '#151316',
    view: () => import('./SharedLive.vue'),
  },
  // the live room
  'pages/live/room/live_room': {
    bar: false,
    light: true,
    fixed: true,
    awaited: '#16141a',
    view: () => import('./room/LiveRoom.vue'),
  },
} satisfies Record<string, Route>
