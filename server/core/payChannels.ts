/*
 * Turns an order and its payment page into the one piece of the reply that tells the app how to
 * pay. `launch` in payPage.ts picks an entry by key, calls it with order, address and form, and
 * spreads the result over its own fields. Without a channel set through the provider control, only
 * `payurl` and `payhtml` are picked.
 */
import type { PaymentLaunch } from '../../src/api/checkout.ts'
import type { Order } from './orders.ts'

interface Payment {
  order: Order
  /** The payment page, and the form that leads there. */
  address: string
  /**
   * Posts to the address without its query; the secret travels in the hidden field `k`.
   */
  form: string
}

/**
 * `order_id` carries the payment's number here, not the order's own `order_id`.
 */
const miniProgram = ({ order }: Payment) => ({ order_id: order.group_order_id, order_type: 1 })
/**
 * `created` is in milliseconds, `timeStamp` in whole seconds as text.
 */
const wallet = ({ order }: Payment) => ({
  timeStamp: String(Math.floor(order.created / 1000)),
  nonceStr: order.page.secret.slice(0, 16),
  package: `prepay_id=wx${order.order_sn}`,
  signType: 'MD5',
  paySign: order.page.secret,
})

/** By the field that each kind of provider fills in the reply to an order. */
export const CHANNELS = {
  mp_payurl: ({ address }: Payment) => ({ mp_payurl: encodeURIComponent(address) }),
  payurl: ({ address }: Payment) => ({ payurl: address }),
  payhtml: ({ form }: Payment) => ({ payhtml: form }),
  config: ({ order }: Payment) => ({ config: `out_trade_no=${order.order_sn}&sign=${order.page.secret}` }),
  args: (payment: Payment) => ({ args: wallet(payment) }),
  pay_ysf_tn: ({ order }: Payment) => ({ pay_ysf_tn: order.order_sn }),
  alipay_mini_data: ({ order }: Payment) => ({ alipay_mini_data: { trade_no: order.order_sn } }),
  pay_ylsw_ali: (payment: Payment) => ({ pay_ylsw_ali: { appPayRequest: wallet(payment) } }),
  pay_ylsw_wx: (payment: Payment) => ({ pay_ylsw_wx: miniProgram(payment) }),
  pay_hlb_wx: (payment: Payment) => ({ pay_hlb_wx: miniProgram(payment) }),
  pay_yee_wx: (payment: Payment) => ({ pay_yee_wx: miniProgram(payment) }),
  pay_hfb_wx: (payment: Payment) => ({ pay_hfb_wx: wallet(payment) }),
  // Its `paytype` replaces the one `launch` has set, because the spread comes last there.
  YeeWxApp: ({ order }: Payment) => ({
    paytype: 'YeeWxApp',
    config: { miniProgramOrgId: 'gh_lumivex', prePayTn: `pages/pay?tn=${order.order_sn}` },
  }),
} satisfies Record<string, (payment: Payment) => PaymentLaunch>
export type Channel = keyof typeof CHANNELS
