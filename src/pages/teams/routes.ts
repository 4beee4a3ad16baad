/*
 * Maps the paths of the team and chicken-draw pages to their titles, display settings and
 * components. Each `view` is a function around a dynamic import, so a component is requested only
 * when that function is called. The paths are plain object keys, so a renamed one no longer
 * matches whoever still asks for the old one.
 */
import type { Route } from '@/platform/pages'

const NIGHT = '#112d2f' // as the pages' upper halves
/**
 * Shared by the three entries that set `light`; the two others with an `awaited` colour take
 * NIGHT.
 */
const STAGE = '#0b0a0c'

export default {
  'pages/users/kunorderdetail/index': { title: '福盒详情', view: () => import('./chicken/RoundOrder.vue') },
  'pages/users/user_join_cards/index': { title: '我的车队', view: () => import('./MyTeams.vue') },
  'pages/users/user_lucky_box/lucky_box_detail': { title: '参与详情', view: () => import('./chicken/MyRounds.vue') },
  'pages/users/user_lucky_box/lucky_box_open_card': {
    title: '搓卡',
    bar: false,
    light: true,
    awaited: STAGE,
    view: () => import('./chicken/KeyReveal.vue'),
  },
  // joining the chicken draw
  'pages/users/user_lucky_box/lucky_box_opened_rewards': {
    bar: false,
    light: true,
    awaited: STAGE,
    // This entry and the next have no title, and both switch the bar off.
    view: () => import('./chicken/FinalDraw.vue'),
  },
  // chicken results and the user's tickets
  'pages/users/user_lucky_box/lucky_box_public_summons': {
    bar: false,
    light: true,
    awaited: STAGE,
    view: () => import('./chicken/FinalResults.vue'),
  },
  'pages/users/user_lucky_box/lucky_box_publicity': {
    title: '吃鸡公示',
    view: () => import('./chicken/FinalPublicity.vue'),
  },
  'pages/users/user_lucky_box/mine_lucky_box': { title: '吃鸡福盒', view: () => import('./chicken/MyBoxes.vue') },
  'pages/kun/eatkun': { title: '吃鸡福盒', bar: false, awaited: NIGHT, view: () => import('./chicken/ChickenBox.vue') },
  'pages/motorcade/index': { title: '车队', bar: false, view: () => import('./Fleet.vue') },
  'pages/motordetail/carList': { title: '车队列表', bar: false, view: () => import('./BreakLists.vue') },
  'pages/motordetail/motordetail': {
    title: '小车队',
    bar: false,
    awaited: NIGHT,
    view: () => import('./TeamBreak.vue'),
  },
} satisfies Record<string, Route>
