import { type Answer, answerTo, type RequestOptions, request } from './request.ts'

/** What every reply of the server looks like. 200 is success. */
export interface Envelope<T = unknown> {
  status: number
  message: string
  data: T
}

/** The server writes identifiers, amounts and switches as numbers or as texts, as it pleases. */
export type Id = number | string
export type Amount = number | string
/** 0 or 1, as a number or a digit text: `isOn` reads it. */
export type Switch = number | string

export interface Paging {
  page: number
  limit: number
}

/** A record whose fields no screen reads. */
export type Plain = Record<string, unknown>

/** Guests may call it. */
export const guest = { noAuth: true } as const
/** The reply is a list: an empty one where the server writes null. */
export const list = { isList: true } as const
export const guestList = { noAuth: true, isList: true } as const

// biome-ignore lint/suspicious/noExplicitAny: any signature will do, the endpoint keeps it for its callers
type Signature = (...args: any[]) => unknown

export interface Endpoint<F extends Signature = Signature, M extends 'GET' | 'POST' = 'GET' | 'POST'> {
  (...args: Parameters<F>): Promise<Envelope<ReturnType<F>>>
  /** The same for what takes something from a person: see `useDeed`. */
  answer: (...args: Parameters<F>) => Promise<Answer<ReturnType<F>>>
  method: M
  path: string
}

type Options<F extends Signature> = ReturnType<F> extends unknown[] ? [RequestOptions & typeof list] : [RequestOptions?]

/**
 * Declares an endpoint in one line: the signature says what is sent and what the reply's `data` holds.
 *
 *     export const getMenu = get<() => Menu>('common/menus')
 *     export const getAnswers = get<(id: Id) => Answer[]>('user/feedback/answers/:id', list)
 *     export const addAnswer = post<(answer: { feedback_id: Id; content: string }) => void>('user/feedback/add')
 *
 * Arguments fill the `:names` of the path in their order; the one after them is the data record.
 */
/* @__NO_SIDE_EFFECTS__ */
export function get<F extends Signature>(path: string, ...[options]: Options<F>): Endpoint<F, 'GET'> {
  return declare<F>('GET', path, options) as Endpoint<F, 'GET'>
}

/* @__NO_SIDE_EFFECTS__ */
export function post<F extends Signature>(path: string, ...[options]: Options<F>): Endpoint<F, 'POST'> {
  return declare<F>('POST', path, options) as Endpoint<F, 'POST'>
}

/** 1 for lucky boxes; anything else for card-key breaks. */
export type BreakKind = number | string

/**
 * One call with two paths: its last argument, the page's kind of break, chooses between them. The local server answers
 * `cardKey` and `luckyBox`.
 */
/* @__NO_SIDE_EFFECTS__ */
export function twins<F extends Signature>(cardKey: Endpoint<F>, luckyBox: Endpoint<F>) {
  const chosen = (kind: BreakKind) => (Number(kind) === 1 ? luckyBox : cardKey)
  const args = (value: Parameters<F>[0]) => [value] as Parameters<F>
  const call = (value: Parameters<F>[0], kind: BreakKind = 0) => chosen(kind)(...args(value))
  const answer = (value: Parameters<F>[0], kind: BreakKind = 0) => chosen(kind).answer(...args(value))
  return Object.assign(call, { answer, cardKey, luckyBox })
}

function declare<F extends Signature>(method: Endpoint['method'], path: string, options?: RequestOptions) {
  const names = path.match(/:\w+/g)?.length ?? 0
  const sendBy =
    (transport: typeof request | typeof answerTo) =>
    (...args: unknown[]) => {
      const filled = fillPath(path, args.slice(0, names))
      return filled === undefined ? Promise.reject('请求参数有误') : transport(method, filled, args[names], options)
    }
  return Object.assign(sendBy(request) as unknown as Endpoint<F>, { answer: sendBy(answerTo), method, path })
}

/**
 * Identifiers come from links and clipboards too, so "../sell_all" must never become another path: in the path only
 * letters, digits, "-" and "_" may stand. In a query behind it any value may, encoded.
 */
function fillPath(path: string, values: unknown[]): string | undefined {
  const query = path.indexOf('?')
  let refused = false
  const filled = path.replace(/:\w+/g, (_, at: number) => {
    const value = String(values.shift() ?? '')
    if (query >= 0 && at > query) return encodeURIComponent(value)
    refused ||= !/^[\w-]+$/.test(value)
    return value
  })
  return refused ? undefined : filled
}
