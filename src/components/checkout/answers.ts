import type { OrderPayResult } from '@/api/checkout'
import type { Envelope } from '@/api/endpoint'
import type { Answer } from '@/api/request'

/** A success that tells nothing of an order may hide a purchase as well as no answer. */
export async function payAnswer(sent: Promise<Answer<OrderPayResult>>): Promise<Answer<OrderPayResult>> {
  const answer = await sent.catch((error): Envelope<never> => {
    if (typeof error !== 'string') throw error
    return { status: 400, message: error, data: null as never } // nothing was sent
  })
  if (!answer || (answer.status === 200 && !answer.data?.status && !answer.data?.result)) return undefined
  return { ...answer, data: answer.data ?? { status: '', result: {} } }
}

/** Points are taken at once, and the reply names only the order. */
export async function bookedAtOnce(
  sent: Promise<Answer<{ order_id?: OrderPayResult['result']['order_id'] } | null>>,
): Promise<Answer<OrderPayResult>> {
  const answer = await sent
  return answer && { ...answer, data: { status: 'success', result: { order_id: answer.data?.order_id } } }
}
