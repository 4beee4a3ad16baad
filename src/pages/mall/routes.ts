/*
 * Maps the path of each mall page to its view and, where given, its title, background and bar. The
 * keys are what other code opens pages by, so one can't be renamed alone: `useOrder` leads to the
 * order list by its path, and `useExchange` ends at `pointPayStatus`. The views are imported
 * inside functions, so a page's code is asked for only when its function is called.
 */
import type { Route } from '@/platform/pages'

/**
 * `satisfies` checks each entry against Route and still keeps the exact paths in the type, which
 * an annotation would widen to string.
 */
export default {
  'pages/users/goods_logistics/index': { title: '物流信息', view: () => import('./orders/Tracking.vue') },
  'pages/users/goods_return/index': { title: '申请退货', view: () => import('./refunds/ReturnForm.vue') },
  'pages/users/order_list/index': { title: '我的订单', bar: false, view: () => import('./orders/OrderList.vue') },
  'pages/users/refund/confirm': {
    title: '申请退款',
    background: '#fff',
    // A form of its own for 退款; 退货 has another under `goods_return`.
    view: () => import('./refunds/RefundForm.vue'),
  },
  'pages/users/refund/logistics': {
    title: '物流信息',
    background: '#fff',
    // Has the same title as `goods_logistics` but another view, so only the path tells the two
    // apart.
    view: () => import('./refunds/ReturnParcel.vue'),
  },
  'pages/users/refund/select': {
    title: '选择服务类型',
    background: '#fff',
    // `useRefund` looks for this path right beneath its form when it closes, and then goes back
    // two pages; a new path has to be entered there as well.
    view: () => import('./refunds/ServiceChoice.vue'),
  },
  'pages/users/user_return_list/index': { title: '退货列表', view: () => import('./refunds/RefundList.vue') },
  'pages/columnGoods/HotNewGoods/index': { title: '精品推荐', view: () => import('./shelves/HotGoods.vue') },
  'pages/columnGoods/goods_list/index': { title: '商品列表', view: () => import('./shelves/GoodsList.vue') },
  'pages/columnGoods/goods_search/index': { title: '搜索商品', view: () => import('./shelves/Search.vue') },
  'pages/columnGoods/goods_search_con/index': { title: '搜索商品', view: () => import('./shelves/Found.vue') },
  'pages/goods_cate/goods_cate': { title: '商品分类', view: () => import('./shelves/Categories.vue') },
  // mall goods detail
  'pages/goods_details/index': { bar: false, view: () => import('./goods/GoodsDetail.vue') },
  'pages/manghe/mangheDetail/pointPayStatus': { title: '兑换成功', view: () => import('./goods/ExchangeDone.vue') },
  'pages/order_details/index': { title: '订单详情', view: () => import('./orders/OrderDetail.vue') },
  'pages/order_details/stay': { title: '订单详情', view: () => import('./orders/UnpaidDetail.vue') },
  'pages/store/applicationRecord/index': { title: '申请记录', view: () => import('./application/Applications.vue') },
  'pages/store/detail/index': { title: '店铺详情', view: () => import('./shops/ShopCard.vue') },
  'pages/store/home/index': { title: '店铺首页', bar: false, view: () => import('./shops/ShopHome.vue') },
  'pages/store/list/index': { title: '商品列表', bar: false, view: () => import('./shops/ShopGoods.vue') },
  'pages/store/merchantDetails/index': { title: '审核通过', view: () => import('./application/Approved.vue') },
  'pages/store/settled/index': { title: '商家入驻', view: () => import('./application/Apply.vue') },
  'pages/store/shopStreet/index': { title: '店铺街', view: () => import('./shops/ShopStreet.vue') },
} satisfies Record<string, Route>
