/*
 * Maps the paths of the break pages to their titles, display options and views. The views are
 * dynamic imports, so a page's code is fetched when its `view` is called.
 */
import type { Route } from '@/platform/pages'

/**
 * `satisfies` checks the entries against `Route` and still keeps the exact paths in the type.
 */
export default {
  'pages/tear_down_card/activitys/activity_page': { title: '邀请有奖', view: () => import('./InviteActivity.vue') },
  'pages/tear_down_card/fuhe/tear_down_card_fuhe_details': {
    title: '商品详情',
    bar: false,
    refresh: 70,
    view: () => import('./LuckyBoxBreak.vue'),
  },
  'pages/tear_down_card/fuhe/tear_down_card_fuhe_order': {
    title: '确认订单',
    // The same component as for the ordinary order path below, so a change to it affects both
    // kinds of purchase.
    view: () => import('./order/OrderPage.vue'),
  },
  // full-screen picture viewer
  'pages/tear_down_card/show_card_swiper': {
    bar: false,
    light: true,
    background: '#000',
    view: () => import('./PictureViewer.vue'),
  },
  'pages/tear_down_card/tdc_details_carmi_list': {
    title: '卡片列表',
    fixed: true,
    view: () => import('./Checklist.vue'),
  },
  'pages/tear_down_card/tear_down_card_details': {
    title: '商品详情',
    bar: false,
    refresh: 70,
    view: () => import('./CardKeyBreak.vue'),
  },
  'pages/tear_down_card/tear_down_card_order': { title: '确认订单', view: () => import('./order/OrderPage.vue') },
  'pages/tear_down_card/tear_down_card_publicity': {
    title: '卡密随机公示',
    view: () => import('./Publicity.vue'),
  },
  // the report of a break
  'pages/tear_down_card/tear_down_card_report': { bar: false, fixed: true, view: () => import('./Report.vue') },
} satisfies Record<string, Route>
