/*
 * Maps the path of each service page to its title, its look and the view that draws it. Views are
 * given as functions around a dynamic import, so the table can be read without loading any of
 * them.
 */
import type { Route } from '@/platform/pages'

/**
 * `satisfies` checks every entry against `Route` but keeps the exact paths in the exported type;
 * an annotation would widen the keys to string.
 */
export default {
  'pages/users/feedback/detail': {
    title: '反馈内容',
    background: '#fff',
    // The arrow matters: a bare import() would start loading as soon as this table is evaluated.
    view: () => import('./feedback/FeedbackDetail.vue'),
  },
  'pages/users/feedback/index': {
    title: '投诉与建议',
    background: '#fff',
    view: () => import('./feedback/FeedbackForm.vue'),
  },
  'pages/users/feedback/list': {
    title: '反馈记录',
    background: '#fff',
    view: () => import('./feedback/FeedbackList.vue'),
  },
  'pages/users/message_center/message_activity_list': {
    title: '活动消息',
    view: () => import('./messages/ActivityMessages.vue'),
  },
  'pages/users/message_center/message_system_list': {
    title: '系统消息',
    view: () => import('./messages/SystemMessages.vue'),
  },
  'pages/users/message_center/msg_center': { title: '消息中心', view: () => import('./messages/MessageCentre.vue') },
  'pages/users/user_message/index': { title: '消息通知', view: () => import('./messages/Notifications.vue') },
  'pages/chat/customer/customer': {
    title: '在线客服',
    bar: { buttons: [{ text: '浏览器打开' }] },
    // This path and `pages/chat/customer_list/chat` lead to different views, despite their similar
    // titles.
    view: () => import('./chat/OutsideService.vue'),
  },
  'pages/chat/customer_list/chat': { title: '客服聊天', fixed: true, view: () => import('./chat/ServiceChat.vue') },
  'pages/chat/customer_list/index': { title: '消息中心', view: () => import('./chat/Conversations.vue') },
  'pages/news_list/customOnLine': { title: '联系客服', background: '#fff', view: () => import('./Contact.vue') },
  'pages/news_list/customQA': { title: '常见问题', background: '#fff', view: () => import('./Questions.vue') },
  'pages/share/cashOut': {
    title: '提现',
    bar: { background: '#07A0F8' },
    light: true,
    // This page and the two cash-out pages below share title, bar and `light`; a change of their
    // look has to be made in all three entries.
    view: () => import('./cashOut/CashOutAmount.vue'),
  },
  'pages/share/cashOutOver': {
    title: '提现',
    bar: { background: '#07A0F8' },
    light: true,
    view: () => import('./cashOut/CashOutDone.vue'),
  },
  'pages/share/cashOuting': {
    title: '提现',
    bar: { background: '#07A0F8' },
    light: true,
    view: () => import('./cashOut/CashOutCheck.vue'),
  },
  'pages/share/index': { title: '邀请好友', view: () => import('./invitation/Invitation.vue') },
} satisfies Record<string, Route>
