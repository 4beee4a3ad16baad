import type { CardKey } from '@/api/breaks'
import type { KeyResult, PublishedKey } from '@/api/console'
import type { Id } from '@/api/endpoint'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { isOn, sameId } from '@/utils/values'

/**
 * What one broadcaster enters alone lies on his device until it is published: one working copy, which ends with the key
 * list, and a draft for each break, which he saves himself.
 */
const CHOSEN = 'kami_list'
const ENTERED = 'kami_key'
const draft = (id: Id) => ({
  isThere: `kami_is_storage_${id}`,
  chosen: `kami_list_${id}`,
  entered: `kami_key_${id}`,
  about: `kami_infos_${id}`,
})

/** The break, as the head of each page shows it. */
export interface BreakHead {
  product_id: Id
  upload_time?: string
  image?: string
  store_name?: string
}
export const breakHead = (id: Id) => getStorage<BreakHead>(draft(id).about)
export const keepBreakHead = (head: BreakHead) => setStorage(draft(head.product_id).about, head)

const listAt = <T>(place: string): T[] => {
  const list = getStorage<T[]>(place)
  return Array.isArray(list) ? list : []
}

/** A key in the list of winners; there `is_good_card` only says that it was chosen. */
const KEPT = ['player_chinese_name', 'player_english_name', 'kazhongbianhao', 'xianbian', 'kazhong'] as const
export type ChosenKey = Pick<CardKey, 'secret_id' | 'secret_name' | (typeof KEPT)[number]> & { is_good_card: true }

export const chosenKeys = () => listAt<ChosenKey>(CHOSEN)
export const keepChosen = (keys: ChosenKey[]) => setStorage(CHOSEN, keys)

export function chosenKey(key: CardKey, isLuckyBox: boolean): ChosenKey {
  const { secret_id, secret_name } = key
  const more = isLuckyBox ? {} : Object.fromEntries(KEPT.map((name) => [name, key[name] ?? '']))
  return { secret_id, secret_name, ...more, is_good_card: true }
}

/** The winners with their photos, or, when a report is about to be changed, as they were published. */
export const enteredKeys = () => listAt<KeyResult & Partial<PublishedKey>>(ENTERED)
export const keepEntered = (rows: (KeyResult | PublishedKey)[]) => setStorage(ENTERED, rows)

/** One row for each chosen key, with what was entered for it before. Then the latest choice comes first. */
export function resultRows(): KeyResult[] {
  const entered = enteredKeys()
  const rows = chosenKeys().map(({ secret_id, secret_name }): KeyResult => {
    const known = entered.find((row) => sameId(row.secret_id, secret_id))
    return {
      secret_id,
      store_name: secret_name,
      image: known?.image ?? [],
      is_good_card: isOn(known?.is_good_card) ? 1 : 0,
    }
  })
  return entered.length ? rows.reverse() : rows
}

export function forgetWork(): void {
  removeStorage(CHOSEN)
  removeStorage(ENTERED)
}

export const hasDraft = (id: Id) => Boolean(getStorage(draft(id).isThere))

export function saveDraft(id: Id): void {
  const place = draft(id)
  setStorage(place.isThere, true)
  setStorage(place.chosen, chosenKeys())
  setStorage(place.entered, enteredKeys())
}

export function resumeDraft(id: Id): void {
  if (!hasDraft(id)) return
  setStorage(CHOSEN, listAt(draft(id).chosen))
  setStorage(ENTERED, listAt(draft(id).entered))
}

/** After the publication nothing of it is left. */
export function forgetDraft(id: Id): void {
  forgetWork()
  for (const place of Object.values(draft(id))) removeStorage(place)
}
