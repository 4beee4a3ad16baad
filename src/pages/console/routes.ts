/*
 * Maps the addresses of the merchant and shop order pages to their views and page settings. Each
 * view is imported by a function, so its code loads only when that function is called. Several
 * addresses share one view, and the pages behind them read the address to learn which kind they
 * show.
 */
import type { Route } from '@/platform/pages'

/**
 * Four addresses lead here, and `useEntry` reads them: the ending `carmi_fuhe_list` means a lucky
 * box, `more_edit` means several editors. Renaming one changes how the page behaves.
 */
const keyList: Route = { title: '卡密列表', bar: false, fixed: true, view: () => import('./KeyList.vue') }
/**
 * It has no title of its own; the two addresses that spread it below each add theirs.
 */
const sales: Route = { fixed: true, view: () => import('./SalesList.vue') }
/**
 * `useSalesKind` tells the two addresses of this view apart by `fu_box` in the path.
 */
const soldBreak: Route = { title: '数据详情', view: () => import('./SalesDetail.vue') }

/**
 * `satisfies` checks each entry but keeps the exact addresses in the exported type, which an
 * annotation with `Record<string, Route>` would widen to any string.
 */
export default {
  'pages/users/business_center/business_center': { title: '卡商中心', view: () => import('./MerchantMenu.vue') },
  'pages/users/live_open_card/card_live_result': {
    title: '录入直播结果',
    bar: false,
    fixed: true,
    // Opened twice in one entry: with `form_page_type` 1 from the broadcaster's list, and with 2
    // for the photos after the keys.
    view: () => import('./ResultEntry.vue'),
  },
  'pages/users/live_open_card/carmi_fuhe_list': keyList,
  'pages/users/live_open_card/carmi_list': keyList,
  'pages/users/live_open_card/live_result': { title: '录入直播结果', view: () => import('./LiveResult.vue') },
  'pages/users/live_open_card/more_edit/carmi_fuhe_list': keyList,
  'pages/users/live_open_card/more_edit/carmi_list': keyList,
  'pages/users/live_open_card/open_live_list': {
    title: '开播列表',
    fixed: true,
    // `useEntry` goes back to this address when an entry is left, so both must change together.
    view: () => import('./OpenLiveList.vue'),
  },
  // preview and publication of a live result
  'pages/users/live_open_card/preview': { bar: false, view: () => import('./ResultPreview.vue') },
  'pages/admin/delivery/index': { title: '订单发货', view: () => import('./orders/Delivery.vue') },
  'pages/admin/order/index': { title: '订单首页', view: () => import('./orders/OrderHome.vue') },
  'pages/admin/orderDetail/index': { title: '订单详情', view: () => import('./orders/ShopOrder.vue') },
  'pages/admin/orderList/index': { title: '订单列表', view: () => import('./orders/ShopOrderList.vue') },
  'pages/admin/order_cancellation/index': { title: '订单核销', view: () => import('./orders/Verification.vue') },
  'pages/admin/statistics/index': { title: '订单数据统计', view: () => import('./orders/Statistics.vue') },
  'pages/cardList/card_details/fu_box_card_details': soldBreak,
  'pages/cardList/card_details/index': soldBreak,
  'pages/cardList/fu_box_card_list': { ...sales, title: '福盒数据' },
  'pages/cardList/index': { ...sales, title: '搓卡数据' },
  // the merchant management web page
  'pages/web_admin/web_admin': {
    bar: { background: '#fff', divider: '#E5E5E5' },
    fixed: true,
    view: () => import('./WebConsole.vue'),
  },
} satisfies Record<string, Route>
