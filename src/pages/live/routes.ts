import type { Route } from '@/platform/pages'

export default {
  'pages/liveHomeList/live_home_list': { title: '拆卡', bar: false, light: true },
  // the end-of-live screen
  'pages/live/room/live_end': { bar: false, light: true, fixed: true },
  // the live playback
  'pages/live/room/live_playback': { bar: false, light: true, fixed: true },
  // the live room
  'pages/live/room/live_room': { bar: false, light: true, fixed: true },
} satisfies Record<string, Route>
