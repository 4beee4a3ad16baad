/*
 * Maps the paths of the warehouse, its pickups, gifts and sales, and the exchange market to
 * titles, display settings and components. As each component sits behind a function with a dynamic
 * import, listing a page here doesn't load it.
 */
import type { Route } from '@/platform/pages'

/**
 * The first two paths open the same component under different titles, so a change to it reaches
 * both pages. `satisfies` checks each entry against `Route` and still keeps the exact paths in the
 * type.
 */
export default {
  'pages/users/tradingMarket/my_offer_trading': { title: '我的出价', view: () => import('./trading/MyTrades.vue') },
  'pages/users/tradingMarket/my_publish_trading': { title: '卖出商品', view: () => import('./trading/MyTrades.vue') },
  'pages/users/tradingMarket/publish_trading': { title: '交换', view: () => import('./trading/Publish.vue') },
  'pages/users/tradingMarket/publish_trading_select_goods': {
    title: '选择商品',
    view: () => import('./trading/ChooseGoods.vue'),
  },
  'pages/users/user_gift_record/cardkey_index': {
    title: '收赠记录',
    view: () => import('./gifts/CardKeyGifts.vue'),
  },
  'pages/users/user_gift_record/index': { title: '赠送记录', view: () => import('./gifts/GoodsGifts.vue') },
  'pages/users/user_store_sell/index': { title: '出售物品', view: () => import('./selling/Selling.vue') },
  'pages/users/warehouse/order_pay_result': { title: '支付订单', view: () => import('./pickup/PickupResult.vue') },
  'pages/users/warehouse/submit_order': { title: '提交订单', view: () => import('./pickup/PickupOrder.vue') },
  'pages/users/warehouse/warehouse': { title: '仓库', fixed: true, view: () => import('./store/Warehouse.vue') },
  'pages/exchange_search/community_detail': {
    title: '社区详情',
    bar: { background: '#fff', divider: '#E5E5E5' },
    // The bar of this page gets its own colours through an object, where the item page below
    // switches it off with false.
    view: () => import('./trading/Listing.vue'),
  },
  'pages/exchange_search/index': { title: '交换市场', view: () => import('./trading/Market.vue') },
  'pages/manghe/goodsDetail/singleSlide': {
    title: '商品详情',
    bar: false,
    view: () => import('./item/ItemDetail.vue'),
  },
} satisfies Record<string, Route>
