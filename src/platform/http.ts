/** Requests over the network. It knows no server: addresses, headers and the meaning of replies are the caller's. */
export interface HttpRequest {
  method: string
  url: string
  headers?: Record<string, string>
  data?: unknown
  /** Milliseconds until a request without a reply fails. */
  timeout?: number
}

export interface HttpReply {
  status: number
  /** The JSON that came, or the text where it is none. */
  body: unknown
}

/** What a request without a reply is rejected with. Callers that try again look for exactly "request:fail". */
export interface RequestFailure {
  errMsg: 'request:fail' | 'request:fail timeout'
}

export const hasNoReply = (error: unknown): error is RequestFailure =>
  typeof (error as RequestFailure | undefined)?.errMsg === 'string'

const TIMEOUT = 60_000
const WITHOUT_BODY = ['GET', 'HEAD']

export function http({ method, url, headers, data, timeout }: HttpRequest): Promise<HttpReply> {
  if (WITHOUT_BODY.includes(method.toUpperCase())) return send(withQuery(url, data), { method, headers }, timeout)
  const body = JSON.stringify(data ?? {})
  return send(url, { method, headers: { 'content-type': 'application/json', ...headers }, body }, timeout)
}

export interface Upload {
  url: string
  file: Blob
  /** The form's field that carries the file. */
  name: string
  headers?: Record<string, string>
  data?: Record<string, string | number>
  timeout?: number
}

export function upload({ url, file, name, headers = {}, data = {}, timeout }: Upload): Promise<HttpReply> {
  const body = new FormData()
  for (const [key, value] of Object.entries(data)) body.append(key, String(value))
  body.append(name, file, file instanceof File ? file.name : `${name}.${file.type.split('/')[1] ?? 'bin'}`)
  // The browser writes the content type itself, with the mark that parts the form's fields.
  const own = Object.entries(headers).filter(([key]) => key.toLowerCase() !== 'content-type')
  return send(url, { method: 'POST', headers: Object.fromEntries(own), body }, timeout)
}

async function send(url: string, init: RequestInit, timeout = TIMEOUT): Promise<HttpReply> {
  const late = new AbortController() // engines that know `AbortSignal.timeout` don't agree on what it throws
  const timer = setTimeout(() => late.abort(), timeout)
  try {
    const reply = await fetch(url, { ...init, signal: late.signal })
    return { status: reply.status, body: parse(await reply.text()) }
  } catch {
    throw { errMsg: late.signal.aborted ? 'request:fail timeout' : 'request:fail' } satisfies RequestFailure
  } finally {
    clearTimeout(timer)
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Adds the data behind a query that the address may have already. Missing values are left out. */
function withQuery(url: string, data: unknown): string {
  const pairs = new URLSearchParams()
  for (const [key, value] of Object.entries(data ?? {})) {
    if (value === undefined || value === null) continue
    pairs.append(key, typeof value === 'object' ? JSON.stringify(value) : String(value))
  }
  const query = pairs.toString()
  return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
}
