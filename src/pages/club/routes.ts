/*
 * Maps the paths of the club's pages to their display options and to a `view` function that
 * imports the component. Reading the table loads no component: a module is fetched when its `view`
 * is first called, and later calls get the same module. An entry either gives a `title` or sets
 * `bar: false`, never both.
 */
import type { Route } from '@/platform/pages'

/**
 * Keys are full paths without a leading slash, the form in which `useBuyButton` hands one to
 * `openPage`. `satisfies` checks each entry against `Route` but keeps the exact keys in the
 * exported type.
 */
export default {
  // the collect-cards tab
  'pages/collectCards/collect_cards_index': {
    bar: false,
    light: true,
    fixed: true,
    view: () => import('./home/CollectCards.vue'),
  },
  // the basketball-manager web game
  'pages/star_club/basketball_manager/basketball_manager_index': {
    bar: false,
    light: true,
    fixed: true,
    awaited: '#1d1720',
    view: () => import('./manager/ManagerGame.vue'),
  },
  'pages/star_club/basketball_manager/evil_coach_record': {
    title: '恶教练记录',
    view: () => import('./manager/CoachRooms.vue'),
  },
  'pages/star_club/basketball_manager/my_record': {
    title: '我的参与记录',
    view: () => import('./manager/MyRounds.vue'),
  },
  'pages/star_club/invite_newcomers/invite_code_bind': {
    title: '邀请码',
    view: () => import('./invitations/BindInviter.vue'),
  },
  // invitation code, inviter and invitees
  'pages/star_club/invite_newcomers/invite_newcomers_index': {
    bar: false,
    view: () => import('./invitations/Invitations.vue'),
  },
  // spend tasks that win players
  'pages/star_club/reward/index': { bar: false, view: () => import('./tasks/SpendTasks.vue') },
  'pages/star_club/reward/receive_record': { title: '领取记录', view: () => import('./tasks/ClaimedTasks.vue') },
  'pages/star_club/star_club_home/gameplay_desc': { title: '玩法说明', view: () => import('./PictureColumn.vue') },
  // goods detail with star-value exchange
  'pages/star_club/star_club_home/star_club_goods_detail': {
    bar: false,
    light: true,
    view: () => import('./shop/StarGoods.vue'),
  },
  // the star-value exchange shop
  'pages/star_club/star_club_home/star_club_home_exchange': {
    bar: false,
    light: true,
    view: () => import('./shop/ExchangeShop.vue'),
  },
  // an empty page
  'pages/star_club/star_club_home/star_club_home_index': {
    bar: false,
    light: true,
    fixed: true,
    // The view is empty, yet the path keeps its entry, so a lookup by this key still finds a
    // route.
    view: () => import('./Nothing.vue'),
  },
  // player ranks of the week and the month
  'pages/star_club/star_club_home/star_club_home_rank': {
    bar: false,
    light: true,
    awaited: '#12343b',
    view: () => import('./ranks/PlayerRanks.vue'),
  },
  'pages/star_club/star_club_home/star_club_score_getrecord': {
    title: '球星值获得记录',
    view: () => import('./StarRecords.vue'),
  },
} satisfies Record<string, Route>
