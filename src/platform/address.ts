/** What callers hand over and pages receive: raw values. Only this module encodes and decodes them. */
export type QueryValue = string | number | boolean | null | undefined
export type Query = Record<string, QueryValue>

/** `/pages/order/list?status=1` from a route and raw values; missing values are left out. */
export function pageUrl(route: string, query: Query = {}): string {
  const text = queryText(query)
  return `/${route.replace(/^\//, '')}${text && `?${text}`}`
}

export const queryText = (query: Query): string =>
  Object.entries(query)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
    .join('&')

/** The way back. Servers and clipboards send addresses too: a malformed "%" stays as it is. */
export function parsePageUrl(address: string): { route: string; query: Record<string, string> } {
  const [path = '', ...rest] = address.split('?')
  return { route: path.replace(/^\/+/, ''), query: parseQuery(rest.join('?')) }
}

export function parseQuery(text: string): Record<string, string> {
  const query: Record<string, string> = {}
  for (const pair of text.split('&')) {
    const [key = '', ...value] = pair.split('=')
    if (key) query[decode(key)] = decode(value.join('='))
  }
  return query
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** An address with everything told apart, or nothing; `URL.canParse` isn't on older phones. */
export function parseUrl(address: string, base?: string): URL | undefined {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}
