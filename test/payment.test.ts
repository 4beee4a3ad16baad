import { beforeEach, expect, test, vi } from 'vitest'
import type { PaymentLaunch } from '@/api/checkout'
import { useMiniProgramPay } from '@/pages/payment/useMiniProgramPay'
import { dialogs } from '@/platform/dialogs'
import { payFormPage, payUnion } from '@/services/payment'
import { payForm } from '@/shell/payFormOf'
import { commit } from '@/store/app'

vi.mock('@/config/app', async (original) => ({ ...(await original<object>()), TRUSTED_HOSTS: ['pay.example'] }))

const sent: unknown[][] = []
/**
 * Makes a channel that notes its name and arguments and then succeeds.
 */
const note =
  (name: string) =>
  async (...order: unknown[]) =>
    void sent.push([name, ...order])
const tab = {
  location: {
    // Setting the address is what sends a tab somewhere, so a setter can note it without opening
    // anything.
    set href(address: string) {
      sent.push(['tab', address])
    },
  },
}

beforeEach(() => {
  vi.useFakeTimers()
  sent.length = 0
  // The token ends in "=" on purpose: it shows below how that sign is passed on.
  commit.LOGIN({ token: 'key=', time: 9e9 })
  vi.stubGlobal('open', () => tab)
  // The app's native side as a global; tests of failing channels put a poorer one in its place.
  vi.stubGlobal('lumivexHost', {
    plugins: {
      payment: { request: note('wallet') },
      share: { services: () => ['weixin'], launchMiniProgram: note('program') },
      BasicFunctionModule: { ysfPayByTn: note('union'), ysfPayByWX: note('union') },
    },
  })
})

/**
 * Only the path is compared, so other fields of the launch may change freely.
 */
const checkout = (query: string) => ['program', expect.objectContaining({ path: `pages/directPay/directPay?${query}` })]
const bridge = (action: string, endpoint: string) => {
  const request_url = `${location.origin}/api/order/${endpoint}/7`
  // In payData each "=" is written as "*": 'a=' becomes 'a*' and 'key=' becomes 'key*', so the
  // JSON brings no "=" of its own into the query.
  return checkout(
    `action=${action}&payData={"order_id":7,"order_type":"a*","token":"key*","request_url":"${request_url}"}`,
  )
}
const wechat = { order_id: 7, order_type: 'a=' }

// The fields present in the answer choose the channel. The same paytype can lead to two: YeeWxApp
// with a text as config goes to the wallet, with a miniProgramOrgId to the mini program. An answer
// without any known field goes nowhere.
test.each<[PaymentLaunch, unknown[]]>([
  [{ mp_payurl: 'aHR0', payurl: 'https://bank.example/' }, checkout('action=epPay&payUrl=aHR0')],
  [{ paytype: 'YeeAliApp', payurl: 'https://bank.example/?a=1&b=%2F' }, ['tab', 'https://bank.example/?a=1&b=%2F']],
  [{ payhtml: '', config: 'order=1' }, ['wallet', 'alipay', 'order=1']],
  [{ paytype: 'YeeWxApp', config: 'order=1', args: { id: 1 } }, ['wallet', 'wxpay', { id: 1 }]],
  [{ pay_ysf_tn: '81' }, ['union', { tn: '81' }]],
  [{ pay_ylsw_ali: { appPayRequest: { a: 1 } } }, ['union', { appPayRequest: '{"a":1}', channel: 'ali_mini' }]],
  [{ pay_hlb_wx: wechat }, bridge('hlbpay', 'payHlbWxApplet')],
  [{ pay_yee_wx: wechat }, bridge('yeepay', 'payYeeWxApp')],
  [
    { paytype: 'YeeWxApp', config: { miniProgramOrgId: 'gh', prePayTn: 'pay?x' } },
    ['program', { id: 'gh', path: 'pay?x', type: 0 }],
  ],
  [{ order_id: 7, pay_price: '9.90', token: 'abc' }, []],
])('%j goes to its channel', async (result, channel) => {
  // The return value tells whether a channel took the payment.
  expect(payUnion(result)).toBe(channel.length > 0)
  // Lets promises and timers that are already due run before looking.
  await vi.advanceTimersByTimeAsync(0)
  expect(sent).toEqual(channel.length ? [channel] : [])
})

test.each([true, false])('whatever the buyer answers, the server is asked, and once: %s', async (saysPaid) => {
  const check = vi.fn()
  payUnion({ pay_ysf_tn: '81' }, check)
  // By now the question is on screen, but the check has to wait for the answer.
  await vi.advanceTimersByTimeAsync(3000)
  expect(check).not.toHaveBeenCalled()
  dialogs.modals.at(-1)!.answer(saysPaid)
  await vi.advanceTimersByTimeAsync(9000)
  // Nine more seconds bring no second check, and the buyer's answer is passed along.
  expect(check).toHaveBeenCalledExactlyOnceWith(saysPaid)
})

test.each<PaymentLaunch>([
  { mp_payurl: 'aHR0' },
  { pay_hlb_wx: wechat },
  { paytype: 'YeeWxApp', config: { miniProgramOrgId: 'gh', prePayTn: 'pay?x' } },
  { payurl: 'http://elsewhere.example/' },
])(
  '%j: a channel that cannot open blocks nothing, asks nobody whether he has paid, and leads to the server',
  async (result) => {
    // Replaces the host of beforeEach by one without any plugins.
    vi.stubGlobal('lumivexHost', {})
    const check = vi.fn()
    payUnion(result, check)
    await vi.advanceTimersByTimeAsync(5000)
    expect(dialogs.mask).toBeUndefined()
    // Nothing was opened, so the dialog is a message and not the question whether the payment is
    // done.
    expect(dialogs.modals.at(-1)!.content).not.toBe('是否支付完成')
    dialogs.modals.at(-1)!.answer(true)
    await vi.advanceTimersByTimeAsync(0)
    // Confirming that message doesn't mean paid, so the check gets false.
    expect(check).toHaveBeenCalledExactlyOnceWith(false)
    expect(sent).toEqual([])
  },
)

/**
 * FormData leaves out submit buttons, which is why b is missing from the first row below.
 */
const fields = (form?: HTMLFormElement) => form && [form.method, form.action, [...new FormData(form)].join(' ')]

// A form without a method is sent by post, and a relative address belongs to the own origin. A
// wrong name, a script address or plain http to a foreign host gives no form at all.
test.each([
  [
    '<img src=x onerror="alert(1)"><form id="pay_form" action="https://bank.example/pay"><input name="a" value="1&amp;2"><input type="submit" name="b" value="go"><script>alert(1)</script></form>',
    ['post', 'https://bank.example/pay', 'a,1&2'],
  ],
  ['<form name="pay_form" method="GET" action="/pay/7"></form>', ['get', `${location.origin}/pay/7`, '']],
  ['<form name="pay_form" action="javascript:alert(1)"></form>', undefined],
  ['<form name="pay_form" action="http://elsewhere.example/"></form>', undefined],
  ['<form name="other" action="https://bank.example/pay"></form>', undefined],
])('of %s only a safe form is sent', (html, sends) => {
  const form = payForm(encodeURIComponent(html), document)
  expect(fields(form)).toEqual(sends)
  // Only inputs are left inside the form; the script of the first row is gone.
  expect(form?.querySelector(':not(input)')).toBeFalsy()
})

test.each<PaymentLaunch>([{ args: { id: 1 } }, { alipay_mini_data: { trade_no: '7' } }])(
  '%j: a wallet that fails says so in sight, and then the server is asked',
  async (result) => {
    // Takes the place of the wallet that succeeds; this one rejects like a payment that was
    // cancelled.
    vi.stubGlobal('lumivexHost', { plugins: { payment: { request: () => Promise.reject(new Error('cancel')) } } })
    const check = vi.fn()
    payUnion(result, check)
    await vi.advanceTimersByTimeAsync(0)
    // The mask is gone, but the server isn't asked before the message is dismissed.
    expect([dialogs.mask, check.mock.calls]).toEqual([undefined, []])
    dialogs.modals.at(-1)!.answer(true)
    await vi.advanceTimersByTimeAsync(0)
    expect(check).toHaveBeenCalledExactlyOnceWith(false)
  },
)

test('a mini program that never takes the buyer out of the app leaves no mask', async () => {
  payUnion({ mp_payurl: 'aHR0' })
  // The page was never hidden, as it would be had another app come to the front, so the mask must
  // go by itself.
  await vi.advanceTimersByTimeAsync(3000)
  expect(dialogs.mask).toBeUndefined()
  expect(dialogs.modals.at(-1)).toMatchObject({ content: '是否支付完成' })
})

test.each([
  ['the form that the app was given', '<form name="pay_form" action="https://bank.example/"></form>', 1],
  ['a form out of a foreign link', '<form name="pay_form" action="https://evil.example/"></form>', 0],
])('opened with %s, the form page sends it %#', async (_, html, times) => {
  // The app is given this form in both rows; the second row then opens the page with a different
  // one.
  payUnion({ payhtml: '<form name="pay_form" action="https://bank.example/"></form>' })
  // The form page starts with fresh modules, like a newly loaded document, so what payUnion noted
  // has to outlive its own.
  vi.resetModules()
  vi.stubGlobal('alert', () => {})
  const submit = vi.spyOn(HTMLFormElement.prototype, 'submit').mockReturnValue()
  document.body.innerHTML = '<div id="htmls"></div>'
  // The address must be in place first, because importing the module already runs the page.
  history.replaceState(null, '', payFormPage(html))
  await import('@/shell/payForm')
  expect(submit).toHaveBeenCalledTimes(times)
  // The spy sits on the shared prototype and would stay there for later tests.
  submit.mockRestore()
})

// The login code is asked for only when the payment address lies on a host of the list, here
// pay.example.
test.each([
  ['https://evil.example/pay', 0],
  ['https://pay.example/pay', 1],
])('the login code for %s is asked for %i times', async (address, times) => {
  const login = vi.fn(async () => 'code')
  vi.stubGlobal('fetch', async () => Response.json({}))
  // The address travels percent-encoded and then in base64.
  const payUrl = btoa(encodeURIComponent(address))
  useMiniProgramPay({ action: 'epPay', payUrl }, { login, requestPayment: async () => {} })
  await vi.advanceTimersByTimeAsync(0)
  expect(login).toHaveBeenCalledTimes(times)
})
