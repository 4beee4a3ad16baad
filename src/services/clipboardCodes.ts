import { analyzesPassphrase } from '@/api/breaks'
import type { ProductCard } from '@/api/shared'
import { readClipboard, writeClipboard } from '@/platform/clipboard'
import { hasNoReply } from '@/platform/http'
import { globalData } from '@/store/global'

export type Code = 'coupon' | 'coupon_code' | 'passphrase'

/** What a copied text is: a coupon's code, a gift package's, or another user's passphrase for a product. */
export function classify(text: string, marker: string): Code | undefined {
  if (text.length === 16 && text.includes('YHQ')) return 'coupon'
  if (text.length === 16 && text.includes('YHLB')) return 'coupon_code'
  return marker && text.includes(marker) ? 'passphrase' : undefined
}

/** A passphrase whose question got lost, when the clipboard was blank already: the next look finds it here. */
let unanswered = ''
function takeUnanswered() {
  const text = unanswered
  unanswered = ''
  return text ? { code: 'passphrase' as const, text } : undefined
}

let taking = ''
/** Takes a code off the clipboard, so that it is offered once, also when two ask for it at the same moment. */
export async function takeClipboardCode(): Promise<{ code: Code; text: string } | undefined> {
  const text = await readClipboard()
  const code = classify(text, globalData.JTFXKLM)
  if (!code) return takeUnanswered()
  if (text === taking) return undefined
  taking = text
  await writeClipboard(' ').catch(() => {})
  taking = ''
  return { code, text }
}

export async function productOfPassphrase(wordValue: string): Promise<ProductCard | undefined> {
  const reply = await analyzesPassphrase({ wordValue }).catch((error) => {
    if (hasNoReply(error)) unanswered = wordValue
  })
  return Array.isArray(reply?.data) ? reply.data[0] : (reply?.data ?? undefined)
}
