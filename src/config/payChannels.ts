/*
 * Expands a compact table into the list of payment channel records, one for each row and in the
 * same order, with every payStatus starting at 0.
 */
import type { PayChannel } from '../api/shared'

/**
 * Rows may share name and icon: 支付宝 stands for four different values. The third column tells the
 * channels apart, so it must stay unique.
 */
const ROWS: [name: string, icon: string, value: string, title: string][] = [
  ['支付宝', 'public_icon_alipay', 'KjAliWap', '支付宝(kw)'],
  ['支付宝', 'public_icon_alipay', 'alipayApp', '支付宝(a)'],
  ['支付宝', 'public_icon_alipay', 'KjAliApp', '支付宝(ka)'],
  ['支付宝', 'public_icon_alipay', 'SxyAliLife', '支付宝(sl)'],
  ['点券支付', 'public_icon_dq', 'balance', '可用点券:'],
  ['微信支付', 'public_icon_wechat_pay', 'KjWxPub', '微信公众号'],
  ['微信支付', 'public_icon_wechat_pay', 'KjWxApp', '微信支付(ka)'],
  ['微信支付', 'public_icon_wechat_pay', 'KjWxWap', '微信支付(kw)'],
  ['微信支付', 'public_icon_wechat_pay', 'kjWxJs', '小程序(kj)'],
  ['微信支付', 'public_icon_wechat_pay', 'SxyWxApp', '微信支付(sa)'],
  ['仓库提取', 'icon-yinhangqia', 'storeItem', '仓库提取'],
]

/** The ways to pay until the server has named its own; none is offered before that. */
export const PAY_TYPE: PayChannel[] = ROWS.map(([name, icon, value, title]) => ({
  name,
  icon,
  value,
  title,
  payStatus: 0,
}))
