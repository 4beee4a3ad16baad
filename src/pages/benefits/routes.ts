/*
 * Maps the page paths for likes, points, addresses, favourites and coupons to their titles and
 * views. Each view is imported inside a function, so its code loads only when that function is
 * called.
 */
import type { Route } from '@/platform/pages'

/**
 * The keys are the very strings that `openPage` receives elsewhere, such as
 * `pages/users/user_address/index` from the gift receipt and `pages/coupon/index` from the redeem
 * form. Renaming one, even to mend its spelling, means changing its callers too. `satisfies`
 * checks every entry against Route while keeping the literal paths in the type.
 */
export default {
  'pages/users/my_like/index': { title: '我喜欢的', view: () => import('./favourites/Likes.vue') },
  'pages/users/point_total/index': {
    title: '我的积分',
    bar: false,
    light: true,
    view: () => import('./points/MyPoints.vue'),
  },
  'pages/users/receivecoupon/index': { title: '领取优惠券', view: () => import('./coupons/SingleCoupon.vue') },
  'pages/users/user_address/index': { title: '添加地址', view: () => import('./AddressEditor.vue') },
  'pages/users/user_address_list/index': { title: '地址管理', view: () => import('./AddressList.vue') },
  'pages/users/user_collcetion/index': { title: '收藏/关注', view: () => import('./favourites/Favourites.vue') },
  'pages/users/user_coupon/index': { title: '优惠券', view: () => import('./coupons/MyCoupons.vue') },
  'pages/users/user_get_coupon/index': {
    title: '领取优惠券',
    bar: false,
    view: () => import('./coupons/ClaimList.vue'),
  },
  'pages/users/user_goods_collection/index': {
    title: '收藏商品',
    view: () => import('./favourites/FavouriteGoods.vue'),
  },
  'pages/users/user_integral/index': { title: '积分详情', view: () => import('./points/PointRecords.vue') },
  'pages/users/user_point_detail/index': {
    title: '积分明细',
    bar: false,
    view: () => import('./points/PointLedger.vue'),
  },
  'pages/coupon/index': { title: '优惠礼包', view: () => import('./coupons/GiftPackage.vue') },
  'pages/coupon_center/coupon_center': {
    title: '领券中心',
    bar: false,
    light: true,
    refresh: 0,
    view: () => import('./coupons/CouponCentre.vue'),
  },
} satisfies Record<string, Route>
