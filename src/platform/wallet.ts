import { callPlugin, plugin } from './native'

/** The phone's payment services, as the shell around the app offers them; a browser has none. */
type Provider = 'alipay' | 'wxpay' | 'alipay-mini' | 'wxpay-mini'

export async function requestPayment(provider: Provider, order: unknown): Promise<void> {
  const payment = callPlugin<Promise<void>>(plugin('payment'), 'request', provider, order)
  if (!payment) throw new Error(`no wallet for ${provider}`)
  await payment
}
