import { openCardShop } from '@/api/shops'

/** What the user has followed, or left, since a shop's record was last asked for. */
const changed = new Map<string, 0 | 1>()
export const keepFollow = (mer_id: unknown, status: 0 | 1) => void changed.set(String(mer_id), status)

/** A slow reply doesn't undo what the user has done meanwhile. */
export async function shopRecord(mer_id: string) {
  changed.delete(mer_id)
  const { data } = await openCardShop(mer_id)
  const attention_status = changed.get(mer_id) ?? data.mer_info.attention_status
  return { ...data, mer_info: { ...data.mer_info, attention_status } }
}
