/*
 * Maps three page addresses to their settings and to a view that is imported only when its loader
 * is called.
 */
import type { Route } from '@/platform/pages'

export default {
  // a web page inside the app
  'pages/users/official/index': { title: '', fixed: true, view: () => import('./WebPage.vue') },
  'pages/auth/index': { title: 'Movrin', bar: false, view: () => import('./StartPicture.vue') },
  'pages/error/index': { title: '网站已关闭', bar: false, view: () => import('./SiteClosed.vue') },
} satisfies Record<string, Route>
