import type { OrderPayResult } from '@/api/checkout'
import type { Envelope } from '@/api/endpoint'
import { hasNoReply } from '@/platform/http'

/** Nobody knows whether the server has done what it was asked for. */
export const isUnanswered = (error: unknown): boolean =>
  hasNoReply(error) || error === '网络异常' || error instanceof Error

const CLOSED = 501 // the operator has closed the shop
const hasBroken = (status: number) => status >= 500 && status < 600 && status !== CLOSED

/** The server has said no: asking the same again changes nothing. */
export const isRefusal = (error: unknown): error is string => typeof error === 'string' && !isUnanswered(error)

/**
 * The server's word about a payment, a refusal too. Undefined for all that may hide a purchase: no reply, an error page,
 * half a record, or an order of which nothing is told.
 */
export async function answerTo(
  send: () => Promise<Envelope<OrderPayResult>>,
): Promise<Envelope<OrderPayResult> | undefined> {
  let reply: Partial<Envelope<OrderPayResult>> | null
  try {
    reply = await send()
  } catch (error) {
    if (isUnanswered(error)) return undefined
    reply = typeof error === 'string' ? { status: 400, message: error } : (error as Envelope<OrderPayResult>)
  }
  const status = Number(reply?.status)
  if (!reply || !status || hasBroken(status)) return undefined
  if (status === 200 && !reply.data?.status && !reply.data?.result) return undefined
  return { message: '', data: { status: '', result: {} }, ...reply, status }
}

/** Points are taken at once, and the reply names only the order. */
export async function bookedAtOnce(
  reply: Promise<Envelope<{ order_id?: OrderPayResult['result']['order_id'] } | null>>,
): Promise<Envelope<OrderPayResult>> {
  const { data, ...told } = await reply
  return { ...told, data: { status: 'success', result: { order_id: data?.order_id } } }
}
