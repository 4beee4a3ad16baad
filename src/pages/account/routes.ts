/*
 * Maps the route of each account page to its title, its bar and background settings and a loader
 * for its view. The loaders are dynamic imports, so a page's code is fetched when its loader is
 * first called and not at startup. The default export is plain data and has no state.
 */
import type { Route } from '@/platform/pages'

/**
 * The keys are the addresses that other code navigates to, so renaming one means changing its
 * users too, such as the tab list for 'pages/user/index'. `satisfies` checks the entries but keeps
 * the exact keys in the type.
 */
export default {
  'pages/user/index': { title: '我的', bar: false, view: () => import('./Me.vue') },
  'pages/users/authorize/index': { title: '授权登录', view: () => import('./Authorize.vue') },
  'pages/users/login/bind_phone': { title: '绑定手机号', bar: false, view: () => import('./BindPhone.vue') },
  'pages/users/login/index': { title: '登录', bar: false, view: () => import('./Login.vue') },
  'pages/users/private_user_protocol/index': { title: '用户协议与隐私政策', view: () => import('./Agreements.vue') },
  'pages/users/retrievePassword/index': {
    title: '忘记密码',
    bar: false,
    view: () => import('./ForgottenPassword.vue'),
  },
  'pages/users/user_account_cancel/index': { title: '账号注销', view: () => import('./Cancellation.vue') },
  'pages/users/user_info/bindWechatNum': {
    title: '填写微信号',
    background: '#fff',
    view: () => import('./WechatId.vue'),
  },
  'pages/users/user_info/changeNickname': {
    title: '修改昵称',
    background: '#fff',
    view: () => import('./Nickname.vue'),
  },
  'pages/users/user_info/index': { title: '个人资料', view: () => import('./Profile.vue') },
  'pages/users/user_phone/index': { title: '绑定手机', view: () => import('./AddPhone.vue') },
  'pages/users/user_pwd_edit/index': {
    title: '修改密码',
    bar: { background: '#fff' },
    background: '#fff',
    view: () => import('./ChangePassword.vue'),
  },
  'pages/users/user_setting/index': { title: '设置', view: () => import('./Settings.vue') },
  'pages/users/user_verified/index': { title: '实名认证', view: () => import('./CheckStart.vue') },
  'pages/users/user_verified/verified_error': {
    title: '实名认证',
    bar: false,
    // Titles don't identify a page: five routes here are called 实名认证, and the key alone tells them
    // apart.
    view: () => import('./CheckFailed.vue'),
  },
  'pages/users/user_verified/verified_face': { title: '实名认证', view: () => import('./FaceCheck.vue') },
  'pages/users/user_verified/verified_inputname': {
    title: '实名认证',
    bar: { picture: '/static/images/nav_background.svg', color: '#fff' },
    view: () => import('./NameCheck.vue'),
  },
  'pages/users/user_verified/verified_result': {
    title: '实名认证',
    bar: false,
    view: () => import('./CheckPassed.vue'),
  },
} satisfies Record<string, Route>
