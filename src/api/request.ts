import { type HttpReply, type HttpRequest, hasNoReply, http } from '../platform/http.ts'
import { networkType } from '../platform/network.ts'
import { pause } from '../utils/time.ts'
import type { Envelope, Id } from './endpoint.ts'

export interface RequestOptions {
  /** Resolve with every reply; the caller reads its `status` itself. */
  noVerify?: boolean
  /** Guests may call it. Only the legacy server's transport looks at this. */
  noAuth?: boolean
  /** Goes to the legacy server. */
  legacy?: boolean
  /** Its reply is a list; see `list` in `endpoint.ts`. */
  isList?: boolean
}

/** The server's own word, a refusal too. Undefined: nobody knows whether it has done what it was asked for. */
export type Answer<T = unknown> = Envelope<T> | undefined

/** What the transport must know and what it calls; given once at start-up, so that nothing imports in a circle. */
export interface TransportSetup {
  address: string
  legacyAddress: string
  /** A new record for each request, with the token while there is one. */
  headers: () => Record<string, string>
  /** Secrets are masked by the log itself. */
  log: (label: string, value: unknown) => void
  logReplies: boolean
  hasLogin: () => boolean
  onUserRecord: (uid: number) => void
  onExpired: () => void
  onClosed: () => void
  onRealName: (message: string) => void
}

let setup: TransportSetup
export const startTransport = (given: TransportSetup) => {
  setup = given
}

const SUCCESS = 200
const REAL_NAME = 450
const CLOSED = 501
const NO_WORDS = '网络异常'
const TOKEN = 'X-Token'

/** The login has ended. */
export const isExpired = (status: number): boolean => [410000, 410001, 410002, 40000].includes(status)

/**
 * Sends one request and settles once: with the envelope, or with a rejection that `failureText` puts into words: the
 * envelope for statuses that are handled here, the server's message for any other, or the record of a request without
 * a reply.
 */
export async function request(method: string, path: string, data: unknown = {}, options: RequestOptions = {}) {
  const { reply, headers } = await exchange(method, path, data, options)
  return options.noVerify ? reply : verified(reply, headers, options.legacy)
}

/**
 * For what takes something from a person, where "no" and "nobody knows" are two things: a lost reply, a gateway's page, a
 * broken record or a server in trouble may all come after the deed. It rejects only when nothing was sent.
 */
export async function answerTo(method: string, path: string, data: unknown = {}, options: RequestOptions = {}) {
  let instead: string
  try {
    const { reply, code } = await exchange(method, path, data, options)
    const answer = definite(reply)
    if (answer) return answer
    instead = `HTTP ${code}, status ${reply?.status}`
  } catch (error) {
    if (!hasNoReply(error)) throw error
    instead = error.errMsg
  }
  setup.log(`没有答复：${path}`, instead) // whoever looks for a lost payment begins here
  return undefined
}

function definite(reply: Partial<Envelope> | null): Answer {
  const status = Number(reply?.status)
  const hasBroken = status >= 500 && status < 600 && status !== CLOSED
  return status && !hasBroken ? ({ message: '', data: null, ...reply, status } as Envelope) : undefined
}

async function exchange(method: string, path: string, data: unknown, options: RequestOptions) {
  const { legacy, noAuth } = options
  if (legacy && !noAuth && !setup.hasLogin()) {
    setup.onExpired()
    throw { msg: '未登录' }
  }
  const url = legacy ? `${setup.legacyAddress}//api/${path}` : `${setup.address}/api/${path}`
  const headers = setup.headers()
  if (!legacy) {
    setup.log('请求地址：url', url)
    setup.log('请求参数：', data)
    if (path === 'config') setup.log('请求头参数：', headers)
  }

  const { status: code, body } = await (method === 'GET' ? insist : http)({ method, url, headers, data })
  const reply = body as Envelope
  if (options.isList && reply && typeof reply === 'object') reply.data ??= [] // a gateway's page is a text
  dropNulls(reply?.data)
  if (!legacy && setup.logReplies) setup.log(`响应url：${url}\n结果：`, reply)

  const uid = path === 'user' && Number((reply?.data as { uid?: Id } | null)?.uid)
  if (uid && headers[TOKEN] === setup.headers()[TOKEN]) setup.onUserRecord(uid)
  return { reply, code, headers }
}

/** The server leaves fields out or writes null, as it pleases: from here on both are missing. Only a `list` is empty then. */
function dropNulls(value: unknown): void {
  if (typeof value !== 'object' || value === null) return
  const record = value as Record<string, unknown>
  for (const name in record) {
    if (record[name] !== null) dropNulls(record[name])
    else if (name === 'list') record[name] = []
    else if (!Array.isArray(value)) delete record[name]
  }
}

const PAUSES = [400, 800, 1600]
const GATEWAY_TROUBLE = [502, 503, 504]

/** A question that got lost on the way is asked again, ever more rarely; without a network that waits for one. */
async function insist(question: HttpRequest): Promise<HttpReply> {
  for (const rest of PAUSES) {
    try {
      const reply = await http(question)
      if (!GATEWAY_TROUBLE.includes(reply.status)) return reply
    } catch (error) {
      if (!hasNoReply(error) || error.errMsg !== 'request:fail' || networkType() === 'none') throw error
    }
    await pause(rest)
  }
  return http(question)
}

/** What every caller gets for a reply: the envelope of a success, else a rejection. Uploads end here too. */
export function verified<T>(reply: Envelope<T>, sent: Record<string, string>, legacy?: boolean): Envelope<T> {
  if (reply?.status === SUCCESS) return reply
  throw handled(reply, sent, legacy) ? reply : reply?.message || NO_WORDS
}

/** The three answers that no screen has to know about. */
export function handled(reply: Envelope | null, sent = setup.headers(), legacy?: boolean): boolean {
  const status = reply?.status
  if (status === undefined) return false
  if (isExpired(status)) {
    if (!legacy) console.warn('++toLogin++', status)
    // The late answer to an earlier login must not end the one that has taken its place.
    if (sent[TOKEN] === setup.headers()[TOKEN]) setup.onExpired()
  } else if (status === CLOSED) setup.onClosed()
  else if (status === REAL_NAME && !legacy) setup.onRealName(reply!.message)
  else return false
  return true
}

/** The server has said no, and not only because the login has ended: it knows no such thing, or won't do it. */
export const isRefusal = (answer: Answer): boolean =>
  answer !== undefined && answer.status !== SUCCESS && !handled(answer)
