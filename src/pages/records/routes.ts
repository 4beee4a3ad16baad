/*
 * Maps the page paths of the purchase records to their titles, bars, backgrounds and views. Each
 * view is a dynamic import, so its code is fetched only when the page is wanted. Other code opens
 * these pages by the same strings, so a changed path must be changed there too.
 */
import type { Route } from '@/platform/pages'

const STAGE = '#0b0a0c' // or the page would flash white before its cards are there

/**
 * With satisfies the entries are checked against Route, while the type keeps the exact paths.
 */
export default {
  'pages/tear_down_card/fuhe/carmi_fuhe_list': {
    title: '卡密列表',
    fixed: true,
    view: () => import('./KeyList.vue'),
  },
  'pages/tear_down_card/fuhe/open_card_fuhe_list': {
    title: '福盒记录',
    fixed: true,
    view: () => import('./LuckyBoxRecords.vue'),
  },
  'pages/tear_down_card/my_card/details': { title: '中卡详情', view: () => import('./WonCards.vue') },
  'pages/tear_down_card/my_card/index': { title: '我的中卡', view: () => import('./WonBreaks.vue') },
  // flip reveal of bought card keys
  'pages/tear_down_card/my_open_card/box_new_open_card': {
    bar: false,
    light: true,
    background: STAGE,
    view: () => import('./reveal/FlipReveal.vue'),
  },
  // swipe reveal of bought card keys
  'pages/tear_down_card/my_open_card/box_open_card': {
    bar: false,
    light: true,
    background: STAGE,
    // The rub action of useFlipReveal redirects here with the order, type and form.
    view: () => import('./reveal/SwipeReveal.vue'),
  },
  'pages/tear_down_card/my_open_card/carmi_list': {
    title: '卡密列表',
    fixed: true,
    view: () => import('./KeyList.vue'),
  },
  'pages/tear_down_card/my_open_card/details': {
    title: '订单详情',
    bar: { background: '#151316' },
    light: true,
    view: () => import('./details/OrderDetails.vue'),
  },
  // the orders of one product
  'pages/tear_down_card/my_open_card/many': { view: () => import('./ProductOrders.vue') },
  'pages/tear_down_card/my_open_card/open_card_list': {
    title: '搓卡密记录',
    fixed: true,
    view: () => import('./CardKeyRecords.vue'),
  },
  // grid of revealed cards
  'pages/tear_down_card/open_card_grid_list': {
    bar: false,
    light: true,
    fixed: true,
    background: STAGE,
    // Opened by useFlipReveal when an order has no team cards to show.
    view: () => import('./reveal/RevealGrid.vue'),
  },
} satisfies Record<string, Route>
