import { PACK_CONFIG } from '@/config/app'
import { http } from '@/platform/http'
import { tellFailure } from '@/services/notices'

/** The operator's list: a pattern a line. A line that is no pattern must not stop the others, and an empty one fits every text. */
export function readPatterns(text: string): RegExp[] {
  return text.split(/\r?\n/).flatMap((line) => {
    if (!line.trim()) return []
    try {
      return [new RegExp(line, 'i')]
    } catch {
      return []
    }
  })
}

export async function loadSensitiveWords(): Promise<(text: string) => boolean> {
  try {
    const { status, body } = await http({ method: 'GET', url: `${PACK_CONFIG.textPrefix}sensitive_words_all.txt` })
    const patterns = status === 200 ? readPatterns(String(body)) : []
    return (text) => patterns.some((pattern) => pattern.test(text))
  } catch (error) {
    tellFailure(error)
    return () => false
  }
}
