/*
 * Maps the paths of the payment pages to their titles and views; each view is a function around a
 * dynamic import, so a page's code is loaded only when it is called for.
 */
import type { Route } from '@/platform/pages'

/**
 * satisfies checks the entries against Route but keeps the exact paths in the type.
 */
export default {
  'pages/users/order_confirm/index': {
    title: '提交订单',
    bar: false,
    view: () => import('./checkout/TemplateOrder.vue'),
  },
  'pages/users/order_confirm/order_pay': {
    title: '提交订单',
    bar: false,
    view: () => import('./checkout/Checkout.vue'),
  },
  'pages/users/payurl/index': { title: '支付跳转', view: () => import('./PayAddress.vue') },
  'pages/directPay/directPay': { title: '微信支付', bar: false, view: () => import('./MiniProgramPay.vue') },
  'pages/order_pay_back/index': { title: '支付提示', bar: false, view: () => import('./PayNotice.vue') },
  'pages/order_pay_status/index': { title: '支付成功', view: () => import('./PayResult.vue') },
} satisfies Record<string, Route>
