const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

/** A text of `length` letters and digits, each as likely as the others. */
export function generateRandomString(length: number): string {
  let text = ''
  while (text.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length))) {
      // Bytes from 248 on would favour the first letters.
      if (byte < 248 && text.length < length) text += LETTERS[byte % LETTERS.length]
    }
  }
  return text
}

/** A name for the public: first character, asterisk, last character. */
export function maskedName(name = '', stars = '*'): string {
  const letters = [...name]
  return letters.length ? letters[0] + stars + (letters.length > 2 ? letters.at(-1) : '') : ''
}

/** The same in the logs of draws, where names of two letters are shown as they are. */
export function drawerName(name = ''): string {
  const letters = [...name]
  return letters.length > 2 ? `${letters[0]}***${letters.at(-1)}` : name
}

/** A buyer's, who may have hidden it already. */
export const substrCut = (name = '', stars?: string): string => (name === '匿名购买' ? name : maskedName(name, stars))

/** A long text's beginning. */
export const cut = (text = '', most: number): string => (text.length > most ? `${text.slice(0, most)}...` : text)

const LINE_ENDS = /\r\n|[\n\v\f\r\u0085\u2028\u2029]/
/** What somebody else has written takes a bounded room: from the last line on, all stands in one. */
export function inLines(text: string | null | undefined, most: number): string {
  const lines = (text ?? '').trim().split(LINE_ENDS)
  return [...lines.slice(0, most - 1), lines.slice(most - 1).join(' ')].join('\n').trim()
}

/** A mainland mobile number. */
export const checkPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text)

/** The digits of a typed or pasted mobile number, which may come with blanks, dashes and the country's code. */
export const phoneDigits = (text: string): string =>
  text
    .replace(/\D/g, '')
    .replace(/^(?:00)?86(?=1\d{10})/, '')
    .slice(0, 11)

/** What remains of typed text as an amount with at most two decimals. */
export function typedAmount(text: string): string {
  const plain = text
    .replace(/[^\d.]/g, '')
    .replace(/\.{2,}/g, '.')
    .replace(/^0*\./, '0.')
    .replace(/^0+(?=[1-9])/, '')
  return /^\d+(?:\.\d{0,2})?/.exec(plain)?.[0] ?? ''
}

/** An 11-digit phone without its middle. */
export const maskedPhone = (phone = '') => phone.replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')

export const isEmailAvailable = (text: string): boolean =>
  /^[A-Za-z0-9]+(?:[_|.][A-Za-z0-9]+)*@[A-Za-z0-9]+(?:[_|.][A-Za-z0-9]+)*\.[A-Za-z]{2,3}$/.test(text)

/** The server sends checkout addresses in Base64, whole or only URI-encoded; the caller URI-decodes the result. */
export function baseDecode(text: string): string {
  if (/^https?(?::|%3A)/i.test(text)) return text
  try {
    return atob(text.replaceAll('-', '+').replaceAll('_', '/'))
  } catch {
    return ''
  }
}

/** As the operator's server sees it: what it refuses in a remark. */
export function hasEmoji(text = ''): boolean {
  if (text.length === 1) return /[\u2100-\u27ff\u2b05-\u2b07\u2934\u2935\u3297-\u3299©®〽〰⭕⬜⬛⭐]/.test(text)
  return /[\u{1d000}-\u{1f77f}]|.\u20e3/su.test(text)
}
