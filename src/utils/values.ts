/** The server writes switches and identifiers as numbers or as digit texts, as it pleases. */
export const isOn = (value: unknown): boolean => Number(value) === 1

/** Nothing comes as 0, "0" or an empty text as well. */
export const isGiven = (value: unknown): boolean => Boolean(value) && value !== '0'

export const sameId = (a: unknown, b: unknown): boolean => a !== undefined && a !== null && String(a) === String(b)

/** JSON from a link or from the storage: what can't be read counts as missing. */
export function parseJson<T>(text: unknown): T | undefined {
  if (typeof text !== 'string') return undefined
  try {
    return JSON.parse(text) as T
  } catch {
    return undefined
  }
}

/** Puts whatever a request was rejected with into words for the user. */
export function failureText(error: unknown, fallback = '请求失败，请稍后重试'): string {
  if (typeof error === 'string') return error || fallback
  const { message, msg } = (error ?? {}) as { message?: unknown; msg?: unknown }
  if (error instanceof Error) return fallback
  return [message, msg].find((text): text is string => typeof text === 'string' && text !== '') ?? fallback
}
