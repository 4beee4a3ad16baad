import type { Route } from '@/platform/pages'

export default {
  'pages/users/goods_logistics/index': { title: '物流信息', view: () => import('./orders/Tracking.vue') },
  'pages/users/goods_return/index': { title: '申请退货' },
  'pages/users/order_list/index': { title: '我的订单', bar: false, view: () => import('./orders/OrderList.vue') },
  'pages/users/refund/confirm': { title: '申请退款', background: '#fff' },
  'pages/users/refund/logistics': { title: '物流信息', background: '#fff' },
  'pages/users/refund/select': { title: '选择服务类型', background: '#fff' },
  'pages/users/user_return_list/index': { title: '退货列表' },
  'pages/columnGoods/HotNewGoods/index': { title: '精品推荐' },
  'pages/columnGoods/goods_list/index': { title: '商品列表' },
  'pages/columnGoods/goods_search/index': { title: '搜索商品' },
  'pages/columnGoods/goods_search_con/index': { title: '搜索商品' },
  'pages/goods_cate/goods_cate': { title: '商品分类' },
  // mall goods detail
  'pages/goods_details/index': { bar: false },
  'pages/manghe/mangheDetail/pointPayStatus': { title: '兑换成功' },
  'pages/order_details/index': { title: '订单详情', view: () => import('./orders/OrderDetail.vue') },
  'pages/order_details/stay': { title: '订单详情', view: () => import('./orders/UnpaidDetail.vue') },
  'pages/store/applicationRecord/index': { title: '申请记录' },
  'pages/store/detail/index': { title: '店铺详情' },
  'pages/store/home/index': { title: '店铺首页', bar: false },
  'pages/store/list/index': { title: '商品列表', bar: false },
  'pages/store/merchantDetails/index': { title: '审核通过' },
  'pages/store/settled/index': { title: '商家入驻' },
  'pages/store/shopStreet/index': { title: '店铺街' },
} satisfies Record<string, Route>
