/** "%u5361%20a" for "卡 a", as the price service wants it beside the word itself. */
export function oldEscape(text: string): string {
  return text.replace(/[^A-Za-z0-9@*_+\-./]/g, (unit) => unitOf(unit.charCodeAt(0)))
}
const unitOf = (code: number) => (code < 256 ? `%${hex(code).padStart(2, '0')}` : `%u${hex(code).padStart(4, '0')}`)
const hex = (code: number) => code.toString(16).toUpperCase()
