/** Capitals don't matter, nor the dot between the parts of a foreign name. */
const plain = (text: string) => text.toLowerCase().replaceAll('·', '')

/** Whether a text has every word of a question, in any order; an empty question fits all. */
export function hasWords(text: string, question: unknown): boolean {
  const known = plain(text)
  const words = plain(String(question ?? '')).split(/\s+/)
  return words.every((word) => known.includes(word))
}

/** The rows of one page, as lists ask for them: `page` counts from 1. */
export function paged<T>(
  rows: T[],
  { page, limit }: { page?: number | string; limit?: number | string } = {},
  usual = 10,
): T[] {
  const size = Math.min(100, Math.max(1, Number(limit) || usual))
  const start = (Math.max(1, Number(page) || 1) - 1) * size
  return rows.slice(start, start + size)
}

/** The address at which `pictures.ts` draws something of that kind from its name. */
export const picture = (kind: string, name: string) => `/img/${kind}/${encodeURIComponent(name)}.svg`
